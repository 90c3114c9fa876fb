import { reactive, ref, shallowRef } from 'vue'
import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useOnce } from '@/components/use-once'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { type CommentedStudent, type CommentType, givenKinds } from './comments'
import { useGiving } from './given-today'
import { tellDone } from './tell'

interface CommentingOptions<T> {
  classId: Id | undefined
  question(whom: T): string
  namesOf(whom: T): string[]
  send(whom: T, type: CommentType, kind: 0 | 1): Promise<ApiResponse>
  done(whom: T): unknown
}

/** Somebody is told something: the panel with the comments, the question, and the sending. */
export function useCommenting<T>({ classId, question, namesOf, send, done }: CommentingOptions<T>) {
  const page = usePage()
  const giving = useGiving(() => classId)
  const open = ref(false)
  const whom = shallowRef<T>()

  const sending = useOnce(async (chosen: T, type: CommentType, kind: 0 | 1) => {
    const given = { whom: chosen, names: namesOf(chosen), types: [type] }
    await sent(
      giving.give(given, () => send(chosen, type, kind)),
      tip.error,
      toast,
    )
    tellDone('点评成功')
    open.value = false
    done(chosen)
  })

  function start(next: T) {
    whom.value = next
    open.value = true
  }

  async function give(type: CommentType, kind: 0 | 1) {
    const chosen = whom.value!
    giving.look()
    if (await ask({ title: '提示', content: question(chosen) })) await sending.run(chosen, type, kind)
  }

  /** Several comments at once have a page of their own. */
  function giveSeveral(
    students: CommentedStudent[],
    { kind, ...given }: { kind: 0 | 1; subjectId?: Id; studentName?: string },
  ) {
    void page.open('/pages_class/teacherClass/remarkStudent', {
      ...given,
      selectStudentList: JSON.stringify(students),
      bottomIndex: givenKinds.findIndex(({ num }) => num === kind),
    })
    open.value = false
  }

  return reactive({ open, whom, start, give, giveSeveral })
}
