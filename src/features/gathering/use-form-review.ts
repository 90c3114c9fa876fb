import { computed, ref } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { quietly, sent } from '@/common/utils/answers'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { settings } from '@/settings'
import { decodeAnswers, olderJoiner } from './answers'
import { markRead, readAnswers, readQuestions, readTerm } from './reading'
import { isRunning } from './records'

interface Entry {
  identityId: Id
  commitId: Id
}

/** The publisher reads one person's answers after the other, and may send them back. */
export function useFormReview(older: boolean) {
  const page = usePage<Record<'termId' | 'id' | 'commitId', string>>()
  const { termId, id, commitId = '', comList, comIndex, stuList, stuIndex } = page.parameters
  const given = readJson<Entry[]>(older ? stuList : comList)
  const only: Entry = { identityId: id ?? store.userInfo?.id ?? '', commitId }
  const people = Array.isArray(given) && given.length ? given : [only]
  const begin = Number(older ? stuIndex : comIndex)
  const asked = ref(begin in people ? begin : 0)
  const reason = ref('')
  const walk = useToDoWalk()

  const record = useRecord(async () => {
    const index = asked.value
    const { identityId, commitId: listed } = people[index]!
    const [term, items] = await Promise.all([readTerm(termId, identityId), readQuestions(termId)])
    // Answers that were corrected meanwhile have another id than the list knows.
    const commitId = term.commit?.id ?? listed
    const [answers, isRejected] = await Promise.all([readAnswers(commitId), readRejection(commitId)])
    markRead(commitId)
    const questions = decodeAnswers(items, answers, older ? olderJoiner : settings.answerSeparator)
    // They belong together: nobody is sent back for what another has written.
    return { index, entry: { identityId, commitId }, term, questions, isRejected }
  })
  useUnsent(() => (record.data?.isRejected ? '' : reason.value))
  const studentIndex = computed(() => record.data?.index ?? asked.value)

  async function readRejection(commitId: Id): Promise<boolean> {
    if (older) return false
    const call = api.commitInfo<{ status?: Id } | null>({ data: { commitId }, method: 'get' })
    return Number((await quietly(call))?.data?.status ?? 0) !== 0
  }

  async function step(by: 1 | -1): Promise<void> {
    asked.value = studentIndex.value + by
    await record.load()
    if (studentIndex.value === asked.value) reason.value = ''
    asked.value = studentIndex.value
  }

  const reject = useOnce(async () => {
    if (!record.data) return
    const { entry } = record.data
    if (!older && !reason.value.trim()) return toast('请输入驳回原因')
    const fields = older
      ? { commitId: entry.commitId }
      : { commitId: entry.commitId, identityId: entry.identityId, reason: reason.value, termId }
    const call = directRequest('post', 'api-infoGather/commit/reject', fields)
    const { msg } = await sent(call, tip.showNoneMessage)
    toast(older ? '已驳回' : msg)
    if (older) {
      await page.pause(500)
      return page.back()
    }
    await record.load()
    if (walk.bar) return walk.finished()
  })

  void record.load()

  return {
    record,
    reason,
    reject,
    step,
    isFirst: computed(() => studentIndex.value === 0),
    isLast: computed(() => studentIndex.value === people.length - 1),
    running: computed(() => isRunning(record.data?.term.status)),
  }
}
