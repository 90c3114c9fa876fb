/*
 * Checks the logic of ticks and recipients directly, without opening a page. A fresh tree from
 * school becomes nodes, pick applies taps to a set of ticked keys, and the marks are written back
 * into the tree, from which chosenRecipients works out what is sent. The table of cases runs
 * through this path one by one; the last test starts from recipients already published.
 */
import { expect, test } from '@playwright/test'
import {
  type Group,
  handDown,
  isGroup,
  type Keys,
  readMarks,
  tickOf,
  toggle,
  type TreeNode,
  writeMarks,
} from '@/components/person-tree/person-tree'
import {
  chosenRecipients,
  recipientNodes,
  type RecipientTree,
  type TreeStudent,
  tickRecipients,
} from '@/components/recipient-tree/recipient-tree'

/**
 * The name doubles as the id, so expected results can be read as names.
 */
const student = (name: string): TreeStudent => ({ studentStr: name, userName: name })
/**
 * Without a studentList the class counts as not loaded yet, which differs from a class known to be
 * empty.
 */
const schoolClass = (id: number, gradeName: string, studentList?: TreeStudent[]) => ({
  id,
  gradeName,
  className: `${id}班`,
  studentList,
})

/** The user leads grade 1. Of class 3 the students are known already, class 4 has 陈 and 丁. */
const school = (): RecipientTree => ({
  teachers: ['王老师', '李老师'].map(name => ({ teacherStr: name, userName: name })),
  students: [
    {
      gradeNum: 1,
      gradeName: '一年级',
      isGradeLeader: 1,
      classList: [schoolClass(1, '一年级'), schoolClass(2, '一年级')],
    },
    {
      gradeNum: 2,
      gradeName: '二年级',
      classList: [schoolClass(3, '二年级', ['安', '白'].map(student)), schoolClass(4, '二年级')],
    },
  ],
})

/**
 * A group that is not loaded has nothing below it and yields just itself, so its students can be
 * tapped only after a "+" tap.
 */
const everyNode = (nodes: TreeNode[]): TreeNode[] =>
  nodes.flatMap(node => [node, ...everyNode((isGroup(node) && node.below) || [])])

/** Taps on ticks by name, as on the picker; "+4班" opens the class for the first time. */
async function pick(tree: RecipientTree, taps: string[], named: string[] = []) {
  const nodes = recipientNodes(tree, '全部教师', () => Promise.resolve(['陈', '丁'].map(student)))
  const marks = readMarks(nodes)
  // The named keys may belong to students who have no node yet; they wait in the set until their
  // class is opened.
  let ticked: Keys = new Set([...marks.ticked, ...named])
  for (const tap of taps) {
    const node = everyNode(nodes).find(({ name }) => name === tap.replace('+', ''))!
    if (tap.startsWith('+')) {
      const group = node as Group
      // The students must hang below the group before its tick can be handed down to them.
      group.below = await group.load!()
      ticked = handDown(group, ticked)
    } else ticked = toggle(node, ticked)
  }
  // chosenRecipients reads the tree and not the set, so the marks have to be written back first.
  writeMarks(nodes, ticked, marks.open)
  const tickFor = (wanted: string) =>
    tickOf(
      everyNode(nodes).find(({ name }) => name === wanted)!,
      ticked,
    )
  return { chosen: chosenRecipients(tree), tickFor }
}

/**
 * Taps run from left to right. With 二年级 and then 安, classes 3 and 4 are ticked first; taking 安 out
 * dissolves class 3 and leaves 白, so class 4 and 白 are sent. Null means that nothing of that kind
 * is sent.
 */
const cases: [
  why: string,
  taps: string[],
  grades: number[] | null,
  classes: number[] | null,
  people: string[] | null,
][] = [
  ['a grade that the user leads goes out as a whole', ['一年级'], [1], null, null],
  ['any other grade as its classes', ['二年级'], null, [3, 4], null],
  ['a grade and the class of another one both travel', ['一年级', '4班'], [1], [4], null],
  ['one missing student dissolves the class', ['3班', '安'], null, null, ['白']],
  ['and the grade above it', ['二年级', '安'], null, [4], ['白']],
  ['all students one by one are the class', ['安', '白'], null, [3], null],
  ['all classes of a grade one by one are the grade', ['1班', '2班'], [1], null, null],
  ['a tick that is taken back reaches every student who is known', ['3班', '3班'], null, null, null],
  ['a half-ticked group is filled first', ['安', '二年级'], null, [3, 4], null],
  ['teachers and students travel together', ['全部教师', '王老师', '安'], null, null, ['李老师', '安']],
  ['students who come later take the tick of their class', ['4班', '+4班', '陈'], null, null, ['丁']],
  ['and have none where it has none', ['+4班', '陈'], null, null, ['陈']],
]

for (const [why, taps, toGradeNums, toClassIds, toStudentIds] of cases) {
  test(`${why}: ${taps.join(', ')}`, async () => {
    const { chosen } = await pick(school(), taps)
    // When nobody is left the result is undefined, not an object with three nulls.
    const nobody = !toGradeNums && !toClassIds && !toStudentIds
    if (nobody) expect(chosen).toBeUndefined()
    else expect(chosen).toMatchObject({ toGradeNums, toClassIds, toStudentIds })
  })
}

test('the recipients of a published task are ticked again, also those of a class that opens later', async () => {
  const tree = school()
  // The grade comes as the text '2' while the tree holds the number 2. The user does not lead that
  // grade, so it returns as classes 3 and 4 beside class 1. 陈 is not in the tree yet and has to be
  // passed on by name.
  tickRecipients(tree, { toGradeNums: ['2'], toClassIds: [1], toStudentIds: ['李老师', '陈'] })
  expect(chosenRecipients(tree, ['陈'])).toEqual({
    toGradeNums: null,
    toClassIds: [1, 3, 4],
    toStudentIds: ['李老师', '陈'],
    gradeNames: [],
    classNames: ['一年级1班', '二年级3班', '二年级4班'],
    teacherNumber: 1,
    studentNumber: 1,
  })

  // The first tap takes the tick from class 4, but 陈 was named singly and keeps hers when the
  // class opens; 丁 has none. That leaves class 4 and its grade mixed.
  const { chosen, tickFor } = await pick(tree, ['4班', '+4班'], ['陈'])
  expect(chosen).toMatchObject({ toClassIds: [1, 3], toStudentIds: ['李老师', '陈'] })
  expect(['一年级', '二年级', '3班', '4班', '丁'].map(tickFor)).toEqual([
    'mixed',
    'mixed',
    true,
    'mixed',
    false,
  ])
})
