import type { AnyCall, ApiResponse } from '@/common/api/api'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import type { PaymentOrder, PaymentResult } from '@/components/payment/payment'
import { returnTo } from '@/components/return-to'
import type { Page } from '@/platform/screen'

/** A child of the signed-in parent. Each call wants one of its two ids as `studentId`. */
export interface CareChild {
  userId: Id
  studentId: Id
  userName: string
  schoolId: Id
  gradeNum: Id
}

export interface CareCourse {
  id: Id
  trusteeshipName: string
  trusteeshipType: Id
  /** For the child that was asked about: see `courseState`. */
  status: Id
  /** 1 is paid at registration, by WeChat Pay. */
  typeFlag: Id
  /** In yuan, a lesson. */
  money?: number | null
  image?: string | null
  startTime: string
  endTime: string
  attendTime: string
  suitGrade?: string | null
  classNum?: number | null
  allNum?: number | null
  limitNum?: number | null
  addr?: string | null
  weekDate?: string | null
  weekTime?: string | null
  startClass?: string | null
  introduce?: string | null
  notice?: string | null
  trusteeshipDetailList?: { courseName: string; courseTime: string }[] | null
  /** 1: the child is registered. */
  isStatus: Id
  isDel?: Id
}

export interface CareOrder {
  id: Id
  orderStatus: Id
  createTime: string
  outTradeNo?: string | null
  studentId: Id
  userName: string
}

/** An order in the list, with what its course looks like. */
export type CareOrderRow = CareOrder &
  Pick<CareCourse, 'trusteeshipName' | 'trusteeshipType' | 'status' | 'money' | 'image'>

/** An order, or without `orderData` what a registration would be. */
export interface CareOrderDetail {
  trusteeship: CareCourse
  orderData?: CareOrder | null
  date?: string | null
  day?: number | null
  payMoney?: number | null
  isStatus: Id
}

interface CareTable {
  trusteeshipType: Id
  /** By "周一" to "周五". */
  weekData: Record<string, { trusteeshipName: string; weekTime: string } | undefined>
}

export interface CareTimetable {
  JCresult?: CareTable | null
  SZresult?: CareTable | null
}

export interface CareCounts {
  baseNum?: number
  qualityNum?: number
  leaveNum?: number
  lackNum?: number
}

interface CareCountRow {
  signTime: string
  trusteeshipName: string
}

export type CareCountDetail = Partial<Record<'base' | 'quality' | 'leave' | 'lack', CareCountRow[] | null>>

export interface CareRefundCourse {
  id: Id
  trusteeshipName: string
  typeFlag: Id
}

export interface CareRefundRecord {
  trusteeshipType: Id
  typeFlag: Id
  refundStatus?: string | null
  createTime: string
  trusteeshipName?: string | null
  outTradeNo?: string | null
  outRefundNo?: string | null
  money?: number | null
  successTime?: string | null
}

type Fields = Record<string, unknown>

const ask =
  <T>(call: AnyCall, message?: string) =>
  (data?: Fields): Promise<ApiResponse<T>> =>
    call({ data, message }) as Promise<ApiResponse<T>>

/** The calls of families about after-school care, and what covers the page meanwhile. */
export const trusteeshipApi = {
  getStu: ask<CareChild[]>(api.truGetStu, '获取孩子信息'),
  trusteeshipList: ask<CareCourse[]>(api.trusteeshipList),
  truMyCourse: ask<CareCounts | null>(api.truMyCourse),
  truRegistered: ask<CareTimetable | null>(api.truRegistered),
  truRegister: ask<CareOrderDetail | null>(api.truRegister, '获取中'),
  truRegister2: ask(api.truRegister2, '获取中'),
  trusteeshipCourseDetail: ask<CareCourse | null>(api.trusteeshipCourseDetail, '获取中'),
  truCountDetail: ask<CareCountDetail | null>(api.truCountDetail, '获取中'),
  truMyOrder: ask<CareOrderRow[]>(api.truMyOrder, '获取中'),
  truOrderDetail: ask<CareOrderDetail | null>(api.truOrderDetail, '获取中'),
  truWxPreOrder: ask<PaymentOrder & { orderNo: string }>(api.truWxPreOrder, '创建支付信息中'),
  truQueryOrder: ask<PaymentResult>(api.truQueryOrder, '查询支付信息中'),
  truCancelOrder: ask(api.truCancelOrder, '操作中'),
  truRefundCourse: ask<CareRefundCourse[]>(api.truRefundCourse),
  truRefundAmount: ask<number | string>(api.truRefundAmount, '获取中'),
  truRefund: ask<{ outRefundNo: string }>(api.truRefund, '提交中'),
  /** The payment service's own answer, as JSON text. */
  truQueryRefund: ask<string>(api.truQueryRefund, '查询退款结果'),
  truRefundRecord: ask<CareRefundRecord[]>(api.truRefundRecord, '查询退款结果'),
  truRefund2: ask(api.truRefund2, '操作中'),
}

/** What the families' home offers to the pages above it. */
export interface CareHome {
  bottomMenuClick(tab: number): unknown
  getTruRegistered(): unknown
}

const home = 'pages_study/trusteeship/apply/index'

/** After a payment, whatever became of it: the order says. */
export function payDone(page: Page): Promise<void> {
  return returnTo<CareHome>(page, home, { call: care => care.bottomMenuClick?.(2) })
}

export function registerDone(page: Page): Promise<void> {
  return returnTo<CareHome>(page, home, {
    call(care) {
      void care.bottomMenuClick?.(0)
      void care.getTruRegistered?.()
    },
  })
}

/** Codes come as numbers or as digit texts. */
export const is = (code: unknown, wanted: number) => Number(code) === wanted

export const typeName = (type: unknown) => (is(type, 1) ? '基础托管' : '素质托管')

const states = [
  { text: '报名中', colour: 'rgb(56 213 118)' },
  { text: '已报名', colour: 'rgb(93 165 255)' },
  { text: '已报满', colour: 'rgb(253 160 50)' },
]
const closed = { text: '已截止', colour: 'rgb(193 193 193)' }
export const courseState = (status: unknown) => states[Number(status) - 1] ?? closed

export const gradesOf = (suitGrade?: string | null) =>
  (suitGrade ?? '')
    .split(',')
    .filter(Boolean)
    .map(grade => `${grade}年级`)
