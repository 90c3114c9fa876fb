import type { GotoPageRecord } from '@/common/api/base-request'
import { gathering, type MyTermEntry } from './records'

type Given = Partial<Record<'isShare' | 'termId' | 'listType', string>>

/** Leads back to the page of a task after the next sign-in. */
export function trackingRecord({ isShare, termId, listType }: Given, asPublisher: boolean): GotoPageRecord {
  return {
    path: `${gathering}/collection/submitCase`,
    data: { isShare, termId, listType, isteacher: asPublisher ? 1 : 0 },
  }
}

/** Where one of the viewer's own answers; 1 marks a list that everybody joins. */
export function entryPage(termId: string | undefined, { id, userId }: MyTermEntry, isList = false) {
  const ofList = isList ? { listType: 1, userId } : {}
  const given = { isListJump: 1, identityId: id, termId, ...ofList }
  return [`${gathering}/collection/statisticalResult`, given] as const
}
