export interface Product {
  /** Name of its pictures. */
  key: string
  name: string
  description: string
  stars: number
}

export const products: Product[] = [
  {
    key: 'classroom',
    name: '澄翊互动课堂',
    description:
      '抢答、随机点名、小组积分，都在教室大屏上完成。课堂表现随手记录，课后自动整理成报告送到家长手机。',
    stars: 5,
  },
  {
    key: 'homework',
    name: '澄翊同步作业',
    description: '按教材章节组织的分层练习。老师一键布置，拍照即可提交，错题自动归集，复习更有方向。',
    stars: 5,
  },
  {
    key: 'gate',
    name: '澄翊平安校门',
    description: '刷脸进出校门，体温同步测量。孩子到校、离校的瞬间，家长立即收到带照片的提醒。',
    stars: 5,
  },
  {
    key: 'canteen',
    name: '澄翊营养食堂',
    description: '每周菜谱提前公布，过敏食材自动提示。报餐、补餐和结算一步到位，食堂备餐不浪费。',
    stars: 5,
  },
  {
    key: 'library',
    name: '澄翊书香校园',
    description: '校园图书自助借还，按年龄推荐书单。阅读打卡记录孩子读过的每一本书。',
    stars: 5,
  },
  {
    key: 'screen',
    name: '澄翊电子班牌',
    description: '教室门口的一块屏：课表、值日、荣誉和通知实时更新，家长的留言也能在这里送到孩子眼前。',
    stars: 5,
  },
]
