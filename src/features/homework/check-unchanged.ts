import { Missing } from '@/common/utils/answers'

/**
 * Nobody is overruled unseen: a write goes out only for what the page shows. Rejects where the part that it is
 * about has changed meanwhile.
 *
 *     await checkUnchanged(record.data, loadWork(id, '批改中'), ({ homeworkStatus }) => homeworkStatus)
 */
export async function checkUnchanged<T>(
  seen: T,
  now: Promise<T>,
  part: (whole: T) => unknown,
): Promise<void> {
  if (JSON.stringify(part(await now)) !== JSON.stringify(part(seen)))
    throw new Missing('作业状态已变化，请核对后再操作')
}
