/*
 * Builds two lists of form models, one for students and one for staff. formMaker binds two
 * builders to a source of ids, and each list is put together with such a pair, so that its forms,
 * rows and options draw on the same numbering. Forms within a form are made first, since the outer
 * row refers to them by id through modelKeyId. The options of one punch row are the exception to
 * fixed contents: they are worked out from the clock at each reading.
 */
import dayjs from 'dayjs'
import { drawingOf, type Colour } from '../office/drawings'
import type { ContentType, FormContent, FormModel } from '../records/leave'

type Numbers = { nextId(): number }
type Flow = Partial<FormModel['flow']>

/**
 * Keyed by the title of a form. A title without an entry, such as 事假, gets the blue clipboard.
 */
const pictures: Record<string, [Colour, string]> = {
  病假: ['orange', 'first-aid-kit'],
  外出: ['green', 'map-pin-line'],
  公出: ['green', 'map-pin-line'],
  忘记打卡: ['cyan', 'fingerprint'],
  外勤补卡: ['cyan', 'clock-user'],
}

/** Puts a form together: `row` its contents, `form` the model. */
export function formMaker(office: Numbers) {
  // Options come in as plain texts and get an id each. The rest is spread last, so a caller's
  // required or groupId replaces the defaults 0 and 1.
  const row = (
    type: ContentType,
    title: string,
    { options = [], ...more }: Partial<Omit<FormContent, 'options'>> & { options?: string[] } = {},
  ): FormContent => ({
    id: office.nextId(),
    title,
    type,
    required: 0,
    groupId: 1,
    options: options.map(text => ({ id: office.nextId(), options: text })),
    ...more,
  })
  // The contents are arguments, so their ids are drawn before the form's own. A level or copy list
  // left out of the flow becomes an empty list.
  const form = (
    kind: FormModel['kind'],
    title: string,
    contents: FormContent[],
    { one = [], two = [], cc = [] }: Flow = {},
    replyType: 0 | 1 = 0,
  ): FormModel => ({
    id: office.nextId(),
    kind,
    title,
    image: drawingOf('tile', ...(pictures[title] ?? ['blue', 'clipboard-text'])),
    contents,
    flow: { one, two, cc },
    replyType,
  })
  return { row, form }
}

type FormMaker = ReturnType<typeof formMaker>

/**
 * The start of a period carries fixedFormwork 2 and the end 3, while groupId 2 keeps both in one
 * group.
 */
const from = { required: 1, fixedFormwork: 2, groupId: 2 } as const
const until = { required: 1, fixedFormwork: 3, groupId: 2 } as const

/** Forms for students: leaves of growing length, the reports that may follow, and the forms within them. */
export function studentForms({ row, form }: FormMaker): FormModel[] {
  // Made before doctor, whose last row needs its id, and doctor in turn before the leaves and
  // reports that nest it.
  const medicine = form('subForm', '用药登记', [
    row(3, '药品名称', { required: 1 }),
    row(1, '服用次数', { required: 1, options: ['每日一次', '每日两次', '每日三次'] }),
    row(4, '处方照片'),
  ])
  const doctor = form('subForm', '就诊情况', [
    row(3, '就诊医院', { required: 1 }),
    row(2, '就诊时间', { required: 1 }),
    row(6, '是否需要复诊', { required: 1, options: ['需要', '不需要'] }),
    row(7, '用药登记', { modelKeyId: medicine.id, groupId: 2 }),
  ])
  // No second level, so one agreement completes the request. The forms below hold these same
  // arrays, and changing one in place would change it for all of them.
  const flow: Flow = { one: ['classTeacher'], cc: ['gradeLeader'] }
  // The order of the reports counts: askForReport falls back to the first report form in its book
  // when the wanted id is not found.
  return [
    form(
      'leave',
      '事假',
      [
        row(3, '请假事由', { required: 1 }),
        row(2, '开始时间', from),
        row(2, '结束时间', until),
        row(4, '附件', { groupId: 3 }),
      ],
      flow,
    ),
    form(
      'leave',
      '病假',
      [
        row(5, '症状', { required: 1, options: ['发热', '咳嗽', '腹泻', '皮疹', '其他'] }),
        row(3, '病情说明', { required: 1 }),
        row(2, '开始时间', from),
        row(2, '结束时间', until),
        row(7, '就诊情况', { modelKeyId: doctor.id, groupId: 3 }),
        row(4, '病历照片', { groupId: 3 }),
      ],
      flow,
      1,
    ),
    form(
      'leave',
      '外出',
      [
        row(1, '外出方式', { required: 1, options: ['家长接送', '自行往返'] }),
        row(1, '陪同人', { options: ['父母', '祖父母', '其他亲属'] }),
        row(6, '是否在外用餐', { options: ['是', '否'] }),
        row(3, '外出事由', { required: 1 }),
        row(2, '开始时间', from),
        row(2, '结束时间', until),
      ],
      flow,
    ),
    form(
      'report',
      '返校报备',
      [
        row(2, '返校时间', { required: 1 }),
        row(6, '身体状况', { required: 1, options: ['良好', '仍有不适'] }),
        row(3, '说明'),
        row(4, '健康证明', { groupId: 2 }),
      ],
      flow,
    ),
    form(
      'report',
      '行程报备',
      [row(3, '去过的地方', { required: 1 }), row(7, '就诊情况', { modelKeyId: doctor.id, groupId: 2 })],
      flow,
    ),
    doctor,
    medicine,
  ]
}

/** Forms for staff: one level or two, with copies and without, and forgotten punches. */
export function staffForms({ row, form }: FormMaker, now: () => Date): FormModel[] {
  const lessons = form('subForm', '调课安排', [
    row(3, '代课教师', { required: 1 }),
    row(5, '代课节次', { required: 1, options: ['上午第一节', '上午第二节', '下午第一节', '下午第二节'] }),
    row(3, '交代事项'),
  ])
  // This one row object must keep its getter: a copy made by spreading it would freeze the options
  // at that moment.
  const punch = row(1, '补卡时间', { required: 1, fixedFormwork: 2 })
  // The punches that can still be made up move with the days.
  Object.defineProperty(punch, 'options', { enumerable: true, get: () => latestPunches(now()) })
  // Where two is given, as in 事假 and 公出, the head is asked only after the first level has agreed.
  return [
    form(
      'leave',
      '事假',
      [
        row(3, '请假事由', { required: 1 }),
        row(2, '开始时间', from),
        row(2, '结束时间', until),
        row(7, '调课安排', { modelKeyId: lessons.id, groupId: 3 }),
        row(4, '附件', { groupId: 3 }),
      ],
      { one: ['gradeLeader'], two: ['head'], cc: ['attendance'] },
    ),
    form(
      'leave',
      '病假',
      [
        row(3, '病情说明', { required: 1 }),
        row(2, '开始时间', from),
        row(2, '结束时间', until),
        row(4, '病历照片', { required: 1, groupId: 3 }),
      ],
      { one: ['gradeLeader'], cc: ['attendance'] },
    ),
    form(
      'leave',
      '公出',
      [
        row(1, '公出类型', { required: 1, options: ['培训', '会议', '带队比赛'] }),
        row(3, '公出地点', { required: 1 }),
        row(2, '开始时间', from),
        row(2, '结束时间', until),
      ],
      { one: ['gradeLeader'], two: ['head'] },
    ),
    form('makeUp', '忘记打卡', [punch, row(3, '补卡理由', { required: 1 }), row(4, '图片')], {
      one: ['attendance'],
      cc: ['head'],
    }),
    form(
      'makeUp',
      '外勤补卡',
      [row(2, '补卡时间', { required: 1, fixedFormwork: 2 }), row(3, '外勤事由', { required: 1 })],
      { one: ['attendance'], cc: ['head'] },
    ),
    lessons,
  ]
}

/** The first is proposed: days on which most of the staff are off come last. */
function latestPunches(now: Date) {
  // Four days with two times each give at most eight punches, and those still to come are dropped.
  // The sort is stable, so within weekdays and within weekends the newest stays first. On a Monday
  // at 10:00 the list begins with Monday 08:00, Friday 17:00 and Friday 08:00, then Sunday and
  // Saturday. The ids are positions in this list, so the same id can mean another time once the
  // clock has moved on.
  return [0, 1, 2, 3]
    .flatMap(days =>
      ['17:00', '08:00'].map(time => `${dayjs(now).subtract(days, 'day').format('YYYY-MM-DD')} ${time}`),
    )
    .filter(time => dayjs(time).isBefore(now))
    .sort((a, b) => Number(isWeekend(a)) - Number(isWeekend(b)))
    .map((options, index) => ({ id: index + 1, options }))
}

/**
 * Sunday is 0 and Saturday 6, the two days that leave no remainder.
 */
const isWeekend = (time: string) => dayjs(time).day() % 6 === 0
