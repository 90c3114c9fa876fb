/*
 * Fills the notice book with a past to look at: fixed and weekly texts are recorded for each
 * school and class as already sent, with receipts written by hand, so no phone rings and no to-do
 * item arises. Only the last notice goes through `publish`, where it waits for its time.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import type { Place } from '../records/types'
import type { NoticeBook } from './book'
import { noticeTexts, weeklyTexts } from './first-texts'
import { audiences, type NoticeFamily } from './notice'

const weeks = 12

/** A term's notices, answered by nearly all, and one that waits for tomorrow morning. */
export function seedNotices(notices: NoticeBook, office: Office): void {
  const { classes, directory, people } = office
  const guests = new Set(Object.values(people).flatMap(account => account.identities().map(({ id }) => id)))
  const now = dayjs(office.now())

  function seed(family: NoticeFamily, place: Place): void {
    const publisher = notices.leaderOf(place)
    const to = notices.everybodyIn(place, audiences[family]).filter(({ id }) => id !== publisher.id)
    const texts = [
      ...noticeTexts[family].map((text, index) => ({ text, days: 2 + 5 * index })),
      ...Array.from({ length: weeks }, (_, index) => ({
        text: weeklyTexts[family](weeks - index),
        days: 3 + 7 * index,
      })),
    ]
    // Notices of 20 days and more that ask for reading only share these receipt objects; just the
    // array is copied for each.
    const readByAll = to.map(one => ({ ...one, given: true }))
    for (const { text, days } of texts) {
      const [title, content, receipt] = text
      const sendTime = now.subtract(days, 'day').format('YYYY-MM-DD 16:10:00')
      const { notice } = notices.record({ family, publisher, to, title, content, receipt, sendTime })
      // `record` leaves a notice unsent and without receipts, so both are set here.
      notice.sent = true
      // Whoever signs in to look around owes nothing yet.
      const late = (id: number) => (id + days) % 9 === 0 && days < 20 && !guests.has(id)
      // Id 7 is late for the notice of 2 days ago, as (7 + 2) % 9 is 0, unless it belongs to a
      // guest.
      notice.receipts =
        receipt || days < 20 ? to.map(one => ({ ...one, given: !late(one.id) })) : [...readByAll]
    }
  }

  for (const { schoolId } of directory.schools) {
    seed('school', { schoolId })
    seed('campus', { schoolId })
  }
  for (const { classId } of directory.classes) seed('class', { classId })

  notices.publish({
    to: classes.grade3class1,
    title: '明早升旗请穿校服',
    content: '明天轮到我们班升旗，请孩子穿校服、系红领巾，7:40 到操场。',
    sendTime: now.add(1, 'day').format('YYYY-MM-DD 07:00:00'),
  })
}
