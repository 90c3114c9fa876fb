import { slotAt } from '../../school/staff-clock/slots'
import {
  countersOf,
  endsOf,
  marksOf,
  punchLines,
  shiftLines,
  shortShiftLines,
} from '../../src/features/staff-clock/clock-days'
import {
  choosePattern,
  missingIn,
  newGroup,
  readGroup,
  writeGroup,
} from '../../src/features/staff-clock/group'
import { isInside, metresBetween } from '../../src/features/staff-clock/range'
import { slotsOf } from '../../src/features/staff-clock/shifts'
import { expect, test } from '../fixtures'

const hours = {
  morningStartTime: '08:00',
  morningEndTime: '11:40',
  afternoonStartTime: '13:40',
  afternoonEndTime: '17:00',
}
const place = { location: '东门', latitude: 30, longitude: 120 }

test('a punch belongs to the slot that is nearest, whatever the pattern', () => {
  const cases: [numberType: number, time: string, slot: string][] = [
    [1, '06:10', 'morningStart'],
    [1, '12:29', 'morningStart'],
    [1, '12:30', 'afternoonEnd'],
    [1, '23:59', 'afternoonEnd'],
    [2, '09:49', 'morningStart'],
    [2, '09:50', 'morningEnd'],
    [2, '12:40', 'afternoonStart'],
    [2, '15:20', 'afternoonEnd'],
    [3, '10:50', 'afternoonStart'],
    [4, '14:20', 'afternoonEnd'],
    [5, '17:30', 'afternoonStart'],
  ]
  for (const [numberType, time, slot] of cases) {
    expect(slotAt({ numberType, ...hours }, time), `${numberType} at ${time}`).toBe(slot)
  }
})

test('distances count in whole hundreds of metres, from any of the places', () => {
  const degree = 111_319.49
  const cases: [metres: number, counted: number][] = [
    [0, 0],
    [99.9, 0],
    [100.1, 100],
    [1099.9, 1000],
    [1100.1, 1100],
    [12_000.02, 12_000],
  ]
  for (const [metres, counted] of cases) {
    const point = { longitude: 120, latitude: 30 + metres / degree }
    expect(metresBetween(place, point), `${metres} m`).toBe(counted)
  }
  const far = { ...place, latitude: 31 }
  const range = { locationList: [far, place], deviation: '100' }
  expect(isInside({ longitude: '120', latitude: '30.0005' }, range)).toBe(true)
  expect(isInside({ longitude: 120, latitude: 30.5 }, range)).toBe(false)
  expect(isInside(undefined, range)).toBe(false)
  expect(isInside(place, { deviation: 1000 })).toBe(false)
})

test('a day is told by the pattern that held then', () => {
  const full = ['当日班次：固定上下班，默认班次', '08:00-11:40', '13:40-17:00', '出勤统计：4次']
  expect(shiftLines({ numberType: '2', ...hours })).toEqual(full)
  expect(shiftLines({ numberType: 3, ...hours }).slice(1)).toEqual(['08:00', '13:40-17:00', '出勤统计：3次'])
  expect(shiftLines({ numberType: 5, ...hours }).slice(1)).toEqual(['08:00', '13:40', '出勤统计：2次'])
  expect(shiftLines(hours)).toEqual([])
  expect(shortShiftLines({ numberType: 2, ...hours })[1]).toMatch(/^08:00-11:40\s\s13:40-17:00$/)
  expect(shortShiftLines({ numberType: 4, ...hours }).slice(1)).toEqual(['08:00-17:00', '出勤统计：打卡2次'])

  const labels = (numberType: number, slots: typeof slotsOf) =>
    punchLines({ numberType }, slots({ numberType }), {}).map(({ label }) => label)
  expect(labels(2, slotsOf)).toEqual(['上午上班时间', '上午下班时间', '下午上班时间', '下午下班时间'])
  expect(labels(5, slotsOf)).toEqual(['上班时间', '下午上班时间'])
  expect(labels(5, endsOf)).toEqual(['上班时间', '下班时间'])

  const marks = marksOf([{ day: 'a', type: 0 }, { day: 'b' }, { day: 'c', type: '1' }, { day: 'd', type: 9 }])
  expect(marks.map(({ date, info }) => `${date} ${info}`)).toEqual(['a 缺勤', 'c 正常', 'd 异常'])
  expect(countersOf({ beLateCount: 3 }, '出勤天数').map(({ figure }) => figure ?? 0)).toEqual([0, 3, 0, 0])
})

test('a group is sent with the times of its pattern alone, and comes back as it was', () => {
  const stored = {
    ...hours,
    title: '教学组',
    weeks: '3',
    weeksFilterate: '1',
    storeType: 4,
    numberType: 5,
    deviation: 1000,
    teacherIds: [],
    userVisibleList: [7, 8],
    locationList: [{ ...place, location: '“东门”，1号', id: 5 }],
  }
  const sent = writeGroup(readGroup(stored))
  expect(sent).toEqual({
    title: '教学组',
    weeks: '3',
    weeksFilterate: 1,
    storeType: 4,
    numberType: 5,
    deviation: 1000,
    teacherIds: [],
    userVisible: [7, 8],
    morningStartTime: '08:00',
    afternoonStartTime: '13:40',
    locationList: '[{"location":"“东门”，1号","latitude":30,"longitude":120}]',
  })
  expect(writeGroup(readGroup({ ...stored, deviation: 1250 })).deviation).toBe(1200)
  expect(writeGroup(newGroup())).toMatchObject({ teacherIds: undefined, userVisible: undefined })
})

test('what is missing in a group is said in order', () => {
  const form = newGroup()
  const said = [missingIn(form)]
  form.title = ' '
  said.push(missingIn(form))
  form.weeks = '1'
  said.push(missingIn(form))
  form.morningStartTime = '08:00'
  said.push(missingIn(form))
  form.afternoonEndTime = '07:00'
  said.push(missingIn(form))
  form.locationList.push(place)
  expect(said).toEqual([
    '考勤组名称不能为空',
    '请选择考勤组时间',
    '请选择上午上班时间',
    '请选择下午下班时间',
    '请添加打卡地址',
  ])
  expect(missingIn(form)).toBeUndefined()
  choosePattern(form, 0)
  expect(missingIn(form)).toBeUndefined()
  choosePattern(form, 3)
  expect(missingIn(form)).toBe('请选择上午上班时间')
})
