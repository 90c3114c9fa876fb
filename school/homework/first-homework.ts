import dayjs from 'dayjs'
import type { Office } from '../office/office'
import type { HomeworkRecords, ReleaseType, Work } from '../records/homework'
import type { Identity, SchoolClass } from '../records/types'
import type { HomeworkBook } from './book'
import { exercisePageOf } from './exercise-pages'

type Text = [course: string, taskName: string, content: string, releaseType: ReleaseType]

/** Newest first, a few days apart. */
const texts: Text[] = [
  ['数学', '口算练习第12页', '完成口算练习第12页，写好用时，拍照上传。', 1],
  ['语文', '背诵《山行》', '请家长听孩子背诵一遍。', 0],
  ['语文', '本周日记', '写一件这周最开心的事，不少于五句话。', 3],
  ['数学', '两位数乘一位数', '完成课本第38页第2、3题，列竖式。', 1],
  ['英语', '单词抄写 Unit 3', '每个单词抄写三遍。', 1],
  ['语文', '看拼音写词语', '完成第三单元看拼音写词语。', 1],
  ['数学', '认识分数', '用一张纸折出四分之一，说说你的想法。', 3],
  ['英语', '熟读课文', '大声读课文三遍。', 0],
  ['语文', '古诗抄写', '工整地抄写《赠刘景文》。', 1],
  ['数学', '单元整理', '画一张思维导图，整理本单元的知识。', 1],
  ['语文', '预习新课', '读课文，圈出不认识的字词。', 0],
  ['数学', '口算练习第8页', '完成口算练习第8页，拍照上传。', 1],
  ['英语', '单词抄写 Unit 2', '每个单词抄写三遍。', 1],
  ['语文', '观察日记', '观察一种植物，写下它的样子。', 3],
]

const comments = ['书写工整，继续保持！', '思路清楚。', '注意进位，再仔细一点就更好了。', '很认真！']
const diaries = [
  '今天放学后，我和爸爸一起去公园踢球。风很大，球总是自己跑，我们追得满头大汗。',
  '我种的绿豆发芽了！小小的芽弯着腰，好像在和我打招呼。',
  '妈妈教我包饺子。我包的第一个站不起来，第五个就像样了。',
]

/** A term's homework, handed in by nearly all: whoever signs in to look around owes nothing yet. */
export function seedHomework(book: HomeworkBook, records: HomeworkRecords, office: Office): void {
  const { classes, directory, people } = office
  const guests = new Set(Object.values(people).flatMap(account => account.identities().map(({ id }) => id)))
  const now = dayjs(office.now())

  // The books hold the newest first.
  for (let index = texts.length - 1; index >= 0; index--) {
    const [course, taskName, content, releaseType] = texts[index]!
    const day = now.subtract(2 + 3 * index, 'day')
    for (const one of [classes.grade1class1, classes.grade3class2, classes.grade3class1]) {
      const homework = book.record({
        to: [one],
        author: teacherOf(course, one),
        course,
        taskName,
        content,
        releaseType,
        releaseTime: day.format('YYYY-MM-DD 16:20'),
        endTime: day.add(1, 'day').format('YYYY-MM-DD 21:00:00'),
      })
      records.worksOf(homework).forEach((work, at) => {
        const missed = !guests.has(work.student.studentId) && (at * 5 + index) % 17 === 3
        if (missed) work.status = 5
        else fill(work, at, index)
      })
    }
  }

  function teacherOf(course: string, { classId }: SchoolClass): Identity {
    const subject = directory.subjects.find(({ subjectName }) => subjectName === course)
    const member = directory.staff.find(({ posts }) =>
      posts.some(post => post.classId === classId && post.subjectId === subject?.subjectId),
    )
    return member ? directory.teacher(member) : directory.holders('classTeacher', { classId })[0]!
  }

  function fill(work: Work, at: number, index: number): void {
    const { releaseType, course, endTime } = work.homework
    const minute = String((at * 7) % 60).padStart(2, '0')
    work.submitTime = `${endTime.slice(0, 10)} ${17 + (at % 3)}:${minute}:00`
    // The newest still wait for the teacher.
    const isNew = index < 2 && at % 3 > 0
    work.status = !releaseType || isNew ? 1 : (at + index) % 11 === 0 ? 4 : 2
    if (releaseType === 3) work.text = diaries[(at + index) % diaries.length]!
    if (releaseType === 1) {
      const kind = course === '数学' ? 'sums' : 'writing'
      work.files = Array.from({ length: 1 + ((at + index) % 3) }, (_, page) => ({
        id: office.nextId(),
        fileName: `第${page + 1}页.jpg`,
        fileUrl: exercisePageOf(kind, at + page),
      }))
    }
    if (work.status < 2) return
    work.level = work.status === 4 ? 5 : 3 + (at % 3)
    work.comment = comments[(at + index) % comments.length]!
  }
}
