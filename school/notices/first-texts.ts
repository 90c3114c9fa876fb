/*
 * Holds the wording of the seeded notices and of the templates, sorted by notice family.
 * `seedNotices` turns a position in `noticeTexts` into an age: the first entry is 2 days old and
 * each further one 5 days older, so an entry put in between moves all later ones back. The weekly
 * texts are functions because the number of the week goes into the wording.
 */
import type { NoticeFamily, ReceiptKind } from './notice'

/**
 * Without the third element a notice asks for reading only, since `record` falls back to
 * 'reading'.
 */
type Text = [title: string, content: string, receipt?: ReceiptKind]

/** What a school writes within a term, newest first. */
export const noticeTexts: Record<NoticeFamily, Text[]> = {
  school: [
    [
      '本周五下午教研活动安排',
      '各位老师：\n本周五 14:30 在三楼会议室开展教研活动，请带上本月听课记录。语文组先分享，数学组随后。',
      'confirmation',
    ],
    [
      '消防演练分工',
      '周三第二节课后全校消防演练。班主任带队，任课老师协助清点人数，体育组在操场引导。',
      'confirmation',
    ],
    [
      '期中监考安排已公布',
      '监考表贴在教务处门口，请核对自己的考场和时间。需要调换的，周四下班前告诉教务处。',
      'confirmation',
    ],
    ['教师体检通知', '本年度教师体检定在下周六上午，空腹，带身份证。名单和时段见附表。', 'signature'],
    ['图书室新书到馆', '新到绘本和科普读物两百余册，欢迎各班预约借阅课。'],
    ['食堂菜单征求意见', '下月菜单请大家提提意见，尤其是低年级孩子爱吃什么。'],
    ['校车路线微调', '东门施工期间，校车改停南门。值班老师请提前十分钟到岗。', 'confirmation'],
    ['安全责任书签订', '请各位老师阅读并签订本学期安全责任书。', 'signature'],
    ['公开课报名', '本学期公开课开始报名，每个学科组至少两节。'],
    ['办公用品申领', '需要申领办公用品的老师，请在本周内登记。'],
    ['校园网维护', '周六上午 8:00 至 12:00 校园网维护，期间无法使用备课系统。'],
    ['师德学习材料', '学习材料已发至各年级组，请在月底前完成学习。', 'confirmation'],
  ],
  campus: [
    [
      '周五下午召开家长会',
      '各位家长：\n本周五 15:00 召开家长会，请准时到孩子所在班级。停车位有限，建议步行或乘公交。',
      'confirmation',
    ],
    ['秋季运动会邀请', '运动会下周四开幕，欢迎家长到场加油。入场请走南门，出示澄翊智慧校园即可。'],
    ['流感季节健康提示', '近期早晚温差大，请为孩子备好外套。出现发热请在家休息，并及时请假。'],
    ['东门施工改道', '东门施工两周，上学放学请走南门。接送车辆请停在体育馆一侧。', 'confirmation'],
    ['防溺水承诺书', '请家长与孩子一起阅读防溺水要求，并签名确认。', 'signature'],
    ['校服尺码登记', '冬季校服开始登记尺码，试穿样衣在一楼大厅。'],
    ['图书漂流活动', '每人带一本读过的好书来交换，让故事继续旅行。'],
    ['课后托管开放报名', '下月托管课程开放报名，名额有限。'],
    ['食堂开放日', '本月食堂开放日定在周二，欢迎家长来尝一尝孩子的午餐。'],
    ['开学致家长的一封信', '新学期好！愿我们一起陪孩子认真生活、快乐成长。'],
  ],
  class: [
    ['明天带彩笔和卡纸', '明天美术课做秋天的树，请带彩笔、卡纸和安全剪刀。'],
    [
      '秋游安全告知书',
      '周四去植物园秋游，8:00 在校门口集合，16:00 返校。\n请穿校服和运动鞋，带水和简单午餐。阅读后请签名。',
      'signature',
    ],
    ['数学单元练习已下发', '第三单元练习已带回家，请家长看过后签名，明天带回学校。', 'confirmation'],
    ['本周读书分享', '周三班会读书分享，请孩子准备两分钟，说说最喜欢的一个人物。'],
    ['视力检查结果', '视力检查结果已放进联系本。需要复查的，请在两周内带孩子去医院。', 'confirmation'],
    ['疫苗接种知情同意', '校医室下周三接种流感疫苗，自愿参加。请阅读后签名。', 'signature'],
    ['运动会班级方阵', '方阵同学统一白色运动鞋，周二下午彩排。'],
    ['家长志愿者招募', '运动会需要四位家长帮忙拍照和分水，愿意来的请回复老师。'],
    ['古诗背诵打卡', '这周背《山行》和《赠刘景文》，周五抽查。'],
    ['作息调整', '从下周一起，早读提前到 8:00，请提前十分钟到校。', 'confirmation'],
    ['班级图书角', '图书角缺几本科普书，家里有闲置的可以带来。'],
    ['兴趣小组名单', '兴趣小组名单贴在教室后墙，周四第一次活动。'],
  ],
}

/** What returns every week. */
export const weeklyTexts: Record<NoticeFamily, (week: number) => Text> = {
  // `seedNotices` passes 12 for the text of 3 days ago and 1 for that of 80 days ago, so the
  // numbers rise towards today.
  school: week => [
    `第${week}周值班表`,
    `第${week}周值班表已排好，请按时到岗。早班 7:30，晚班到最后一位学生离校。`,
  ],
  campus: week => [`第${week}周食谱`, `第${week}周食谱已公布，每天两荤一素一汤，水果照常。`],
  // Only the title carries the number; the content is the same for each week.
  class: week => [
    `第${week}周学习小结`,
    `这一周孩子们进步不小：书写更工整，举手更积极。周末请陪孩子读书半小时。`,
  ],
}

/**
 * Family and ownership are fields of the entry here, where the texts above have the family as a
 * key around them. There is no receipt kind, so a template settles nothing about the answer.
 */
interface TemplateText {
  family: NoticeFamily
  /** The class teacher's own; others are public. */
  own: boolean
  title: string
  /**
   * Keeps its line breaks, and leaves gaps after the colons or at the dots for details to be
   * filled in.
   */
  content: string
}

export const templateTexts: TemplateText[] = [
  { family: 'class', own: true, title: '带学具提醒', content: '明天上课请带好：\n1. \n2. ' },
  { family: 'class', own: true, title: '每周小结', content: '这一周孩子们……\n周末请……' },
  { family: 'class', own: false, title: '外出活动告知书', content: '时间：\n地点：\n集合：\n请阅读后签名。' },
  {
    family: 'class',
    own: false,
    title: '家长会邀请',
    content: '各位家长：\n诚邀您参加家长会。\n时间：\n地点：',
  },
  { family: 'campus', own: false, title: '放假通知', content: '根据安排，放假时间为……\n请注意假期安全。' },
  { family: 'campus', own: true, title: '停电停水通知', content: '因检修，……请提前准备。' },
  { family: 'school', own: false, title: '会议通知', content: '会议内容：\n时间：\n地点：\n请准时参加。' },
  { family: 'school', own: true, title: '调课说明', content: '因……，以下课程调整：' },
]
