import { computed, ref } from 'vue'
import { store } from '@/App/store'
import { api, succeeded } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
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
export function useFormReview(older = false) {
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
    const entry = people[index]!
    const [term, items, answers, status] = await Promise.all([
      readTerm(termId, entry.identityId),
      readQuestions(termId),
      readAnswers(entry.commitId),
      older ? 0 : readStatus(entry.commitId),
    ])
    markRead(entry.commitId)
    const questions = decodeAnswers(items, answers, older ? olderJoiner : settings.answerSeparator)
    // They belong together: nobody is sent back for what another has written.
    return { index, entry, term, questions, isRejected: status !== 0 }
  })
  const studentIndex = computed(() => record.data?.index ?? asked.value)

  async function readStatus(commitId: Id): Promise<number> {
    const answer = await api
      .commitInfo<{ status?: Id } | null>({ data: { commitId }, method: 'get' })
      .catch(() => undefined)
    return answer && succeeded(answer) ? Number(answer.data?.status ?? 0) : 0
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
    const answer = await directRequest('post', 'api-infoGather/commit/reject', fields)
    if (!succeeded(answer)) return tip.showNoneMessage(answer.msg)
    toast(older ? '已驳回' : answer.msg)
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
