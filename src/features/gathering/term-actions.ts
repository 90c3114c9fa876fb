import { api, type ApiResponse } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { useOnce } from '@/components/use-once'
import { ask, choose, toast } from '@/platform/overlay'
import { type Page, usePage } from '@/platform/screen'
import { gathering, isSolitaire, listKinds, type TermRow } from './records'

interface Ending {
  /** Answers go with it, or can't come any more: one slip must not do that. */
  question: string
  send(id: Id): Promise<ApiResponse>
  done: string
  failed?: string
}

const direct = (operation: string) => (id: Id) =>
  directRequest('post', `api-infoGather/term/${operation}`, { id })
const solitaireStatus = (status: 3 | 4) => (id: Id) =>
  api.EditStatusChains({ data: { id, status }, message: '处理中' })
const stopping = '停止后不能恢复，确定停止吗？'
const deletion = '确定删除吗？已提交的内容会一起删除'
const stopped = { question: stopping, done: '该任务已停止！', failed: '停止失败' }

const endings = {
  stop: { send: direct('stopTerm'), ...stopped },
  delete: {
    send: (id: Id) => api.delterm({ data: { id }, method: 'delete', message: '处理中' }),
    question: deletion,
    done: '删除成功！',
  },
  stopMaster: { send: direct('stopModuleTerm'), ...stopped },
  deleteMaster: {
    send: direct('deleteModuleTerm'),
    question: '确定删除吗？',
    done: '该任务已删除！',
    failed: '删除失败',
  },
  stopSolitaire: { send: solitaireStatus(4), question: stopping, done: '该任务已停止', failed: '停止失败' },
  deleteSolitaire: { send: solitaireStatus(3), question: deletion, done: '该任务已删除', failed: '删除失败' },
} satisfies Record<string, Ending>

const toastTime = 1500

/** What a publisher does with a task of the list; the list then begins anew. */
export function useTermActions(reload: () => unknown) {
  const page = usePage()

  const end = useOnce(async ({ send, done, failed }: Ending, { id }: TermRow) => {
    await sent(send(id), why => toast(failed ?? why))
    toast(done, { milliseconds: toastTime, mask: true })
    await page.pause(toastTime)
    await reload()
  })

  return async function more(row: TermRow, kind: number | undefined): Promise<void> {
    const actions = actionsOf(page, row, kind)
    const at = await choose(Object.keys(actions))
    const [title, chosen] = Object.entries(actions)[at] ?? []
    if (typeof chosen === 'function') chosen()
    else if (chosen && (await ask({ title, content: chosen.question, grave: true })))
      await end.run(chosen, row)
  }
}

function actionsOf(page: Page, { id, type }: TermRow, kind?: number): Record<string, Ending | (() => void)> {
  const write = (how: object) => () =>
    void page.open(`${gathering}/creation/Createfeedback`, { termId: id, ...how, type })
  if (kind === listKinds.masters) {
    const edit = write({ edit: true, isCirculation: true })
    return { 编辑: edit, 停止: endings.stopMaster, 删除: endings.deleteMaster }
  }
  const others = {
    复制: write({ copy: true }),
    删除: isSolitaire(type) ? endings.deleteSolitaire : endings.delete,
    批量删除: () => void page.open(`${gathering}/collection/deleteBatches`),
  }
  if (isSolitaire(type)) return { 停止: endings.stopSolitaire, ...others }
  return { 编辑: write({ edit: true }), 停止: endings.stop, ...others }
}
