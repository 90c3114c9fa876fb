import { computed, reactive, ref } from 'vue'
import { api, type ApiResponse } from '@/common/api/api'
import { answerTo, Missing } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { isReversed, newRange, rangeFields } from '@/components/RangeChips.vue'
import { toast } from '@/platform/overlay'
import type { CommentType } from './comments'
import type { GroupMember, Grouping, ScoredGroup } from './groups'
import type { ScoredStudent } from './students'
import { useSubjects } from './use-subjects'

/** The service orders the children by the place in this list. */
export const sortOrders = ['名字首字母', '总分', '表扬分数', '待改进分数', '学生学号'] as const
export const byInitial = 0
const byTotal = 1
const byNumber = 4

/** The children and the groups of a class, with their points in one subject and one period. */
export function useClassScores(classId: string | undefined) {
  const subjects = useSubjects(classId)
  const range = ref(newRange('本周'))
  const wanted = ref<number>(byNumber)
  const numbered = ref(true)
  /** Where some have no number, there is no order by numbers. */
  const sort = computed({
    get: () => (wanted.value === byNumber && !numbered.value ? byTotal : wanted.value),
    set: order => (wanted.value = order),
  })

  const lesson = () => ({ classId, subjectId: subjects.chosen?.subjectId })

  /** Days that stand the wrong way round wait in their fields: what is in sight is still that of the former ones. */
  let counted = range.value
  const period = () => (counted = isReversed(range.value) ? counted : range.value)

  function daysAsked() {
    if (isReversed(range.value)) throw new Missing('开始时间不能大于结束时间')
    return rangeFields(range.value)
  }

  const coverOf = (refreshing: boolean) => (refreshing ? undefined : '查询中')

  async function askStudents(_: number, refreshing: boolean): Promise<ApiResponse<ScoredStudent[]>> {
    const message = coverOf(refreshing)
    await answerTo(api.getSumByClassId({ data: lesson(), message }))
    const data = { ...lesson(), type: sort.value, ...daysAsked() }
    return api.getStuList<ScoredStudent[]>({ data, message })
  }

  const students = useWholeList<ScoredStudent, ScoredStudent[]>(askStudents, {
    key: ({ identityId }) => identityId,
    of: () => [subjects.chosen?.subjectId, period(), wanted.value],
    take(rows) {
      numbered.value = rows.every(({ stuNo }) => stuNo)
      return rows
    },
  })

  async function askGroups(_: number, refreshing: boolean): Promise<ApiResponse<ScoredGroup[]>> {
    const message = coverOf(refreshing)
    const answer = await answerTo(api.getGroupPull<Grouping[]>({ data: lesson(), message }))
    const groupId = answer.data?.[0]?.id
    if (groupId === undefined) return { ...answer, data: [] }
    const data = { groupId, ...daysAsked() }
    const found = await answerTo(api.getGroupDetail<ScoredGroup[]>({ data, message }))
    return { ...found, data: found.data?.map(group => ({ ...group, groupId })) }
  }

  const groups = useWholeList(askGroups, {
    of: () => [subjects.chosen?.subjectId, period()],
    emptyFirst: () => tip.error('暂无数据'),
    failed: toast,
  })

  async function askMembers({
    id,
  }: ScoredGroup): Promise<ApiResponse<{ groupStudent?: GroupMember[] | null }>> {
    const data = { id, subjectId: subjects.chosen?.subjectId, ...daysAsked() }
    return api.selIsGroupDetailToStudent({ data, message: '查询中' })
  }

  function commentGroup({ id, groupId }: ScoredGroup, type: CommentType, kind: 0 | 1) {
    const data = {
      ...lesson(),
      groupId,
      groupDetailId: id,
      assessmentId: type.id,
      assessmentType: kind,
      score: type.assessmentScore,
    }
    return api.addGroupScore({ data, message: '点评中' })
  }

  return reactive({ subjects, range, sort, students, groups, askMembers, commentGroup })
}
