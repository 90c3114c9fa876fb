import { rateOf } from '../../src/features/attendance/counts'
import { factsOf, type RollRow, sortRoll } from '../../src/features/attendance/roll'
import { sortSignIns, stateLabel } from '../../src/features/attendance/staff'
import { expect, test } from '../fixtures'

test('each child stands in the tabs of the roll that are true of it', () => {
  const cases: [what: string, row: Partial<RollRow>, tabs: string, time: string | undefined][] = [
    ['signed in', { morningStartTime: '07:40' }, '全部 已到校', '07:40'],
    ['arrived by hand', { state1: '1' }, '全部 已到校', '手动校准'],
    ['late by hand', { state1: 2 }, '全部 已到校 迟到', '手动校准'],
    ['on leave', { state1: 4 }, '全部', undefined],
    ['on leave, but seen', { state1: 4, morningStartTime: '07:40' }, '全部 已到校', '07:40'],
    ['missing', { state1: null }, '全部 未签到', undefined],
    ['seen only in the afternoon', { afternoonStartTime: '13:50' }, '全部 未签到', undefined],
  ]
  const names = ['全部', '已到校', '未签到', '迟到', '请假']
  for (const [what, given, tabs, time] of cases) {
    const row = { studentId: 1, ...given }
    const lists = sortRoll({ SigInData: [row] }, 1)
    expect(names.filter((_, at) => lists[at]!.length).join(' '), what).toBe(tabs)
    expect(factsOf(row, 1)[0], what).toBe(time)
  }
})

test('a rate is cut to whole percent without losing one', () => {
  for (const [arrivePeopleNum, shouldPeopleNum, rate] of [
    [29, 50, 58],
    [1, 3, 33],
    [45, 50, 90],
    [0, 0, 0],
  ]) {
    expect(rateOf({ arrivePeopleNum, shouldPeopleNum })).toBe(rate)
  }
})

test('the staff are sorted and named by their state', () => {
  const cases = [
    [0, '缺勤', '未签到'],
    ['1', '正常', '已签到'],
    [2, '迟到', '已签到'],
    [3, '早退', ''],
    ['4', '请假', '未签到'],
    [undefined, '缺勤', '未签到'],
    ['', '缺勤', '未签到'],
    [9, '请假', '未签到'],
  ] as const
  for (const [state1, label, tab] of cases) {
    const [all, signedIn, missing] = sortSignIns([{ state1 }])
    expect(stateLabel(state1), String(state1)).toBe(label)
    expect(all).toHaveLength(1)
    expect([signedIn!.length && '已签到', missing!.length && '未签到'].find(Boolean) ?? '').toBe(tab)
  }
})
