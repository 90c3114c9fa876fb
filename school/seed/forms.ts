/*
 * Publishes three forms for one class through the shared term book and answers the first of them
 * for some of its recipients. The due dates are counted from the school's clock, so the forms are
 * still open whenever this runs.
 */
import dayjs from 'dayjs'
import { numbered, question } from '../gathering/questions'
import { questionTypes, solitaire } from '../gathering/term'
import type { School } from '../school'

const { text, number, single, multiple, pictures } = questionTypes

/** A form, a list and a daily form wait for the families of a class; some have answered already. */
export function leaveForms(school: School): void {
  const { people, classes, terms, formAnswers } = school
  const [publisher] = people.classTeacher.identities()
  const day = (from: number) => dayjs(school.now()).add(from, 'day').format('YYYY-MM-DD')
  // Spread into all three forms, so they have the same publisher and the same class.
  const ofClass = { publisher: publisher!, toClassIds: [classes.grade3class1.classId] }

  // The order of these five questions is a contract with `handIn` below, which gives its answers
  // by position. A question added or moved here needs the same change there.
  const museum = terms.publish({
    ...ofClass,
    name: '科技馆参观回执',
    description: '周五 8:30 在校门口集合，16:00 回校。请按时填写。',
    endDateTime: `${day(2)} 22:00:00`,
    contents: numbered([
      question('孩子是否参加', { type: single, options: ['参加', '不参加'] }),
      question('同行的家长', { type: text, required: 0, isAdd: 1, description: '每位家长一项' }),
      question('紧急联系电话', { type: number }),
      question('需要学校准备的', { type: multiple, options: ['午餐', '雨衣', '晕车药'], required: 0 }),
      question('已签字的告知书', { type: pictures, required: 0, description: '拍照上传' }),
    ]),
  })
  // Those who sign in to look around come first in their class.
  museum.recipients.slice(4, 16).forEach((one, index) => {
    // Stays at eleven digits: the largest index is 11, and 20,000,000 + 11 × 613,579 = 26,749,369
    // still has eight digits after the 138.
    const phone = `138${20_000_000 + index * 613_579}`
    // One entry for each question, in order. Indexes 0 and 6 answer the first with 1, the others
    // with 0; even indexes leave the second null, which its `required: 0` allows. `index % 3`
    // stays within the three options, and the pictures are left out.
    formAnswers.handIn(museum, one, [index % 6 ? 0 : 1, index % 2 ? '外婆' : null, phone, index % 3, null])
  })
  terms.publish({
    ...ofClass,
    type: solitaire,
    name: '周六植树报名',
    description: '愿意一起去种树的家庭请接龙，工具由学校准备。',
    endDateTime: `${day(3)} 20:00:00`,
  })
  terms.publish({
    ...ofClass,
    name: '每日健康登记',
    description: '每天早上出门前填写。',
    loop: 1,
    startTime: '00:00:00',
    endTime: `${day(0)} 23:59:00`,
    endDateTime: `${day(30)} 23:59:00`,
    contents: numbered([question('今天身体怎么样', { type: single, options: ['很好', '有点不舒服'] })]),
  })
}
