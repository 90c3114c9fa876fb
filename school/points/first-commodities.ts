import type { Colour } from '../office/drawings'
import { goodsPictures, type Thing } from '../office/goods-pictures'
import type { Office } from '../office/office'

export interface Commodity {
  id: number
  classId: number
  name: string
  remarks: string
  /** For one piece. */
  points: number
  /** In fen, on top of the points. */
  money: number
  /** What it costs elsewhere, in yuan. */
  reference?: number
  /** Pieces that nobody has redeemed or is paying for. */
  stock: number
  redeemed: number
  pictures: string[]
  /** In one store only: that of the staff (1) or of the children (2). */
  only?: 1 | 2
  promoted: boolean
}

/** Snacks are announced; there are none yet. */
const shelves: [name: string, ids: number][] = [
  ['休闲食品', 1],
  ['学习文具', 2],
  ['图书', 3],
  ['生活日用', 4],
  ['运动户外', 5],
]
export const classes = shelves.map(([className, id]) => ({ id, className }))

type Row = [
  name: string,
  remarks: string,
  picture: [Thing, Colour],
  points: number,
  money: number,
  more?: Partial<Pick<Commodity, 'reference' | 'stock' | 'only' | 'promoted'>>,
]

const rows: Record<number, Row[]> = {
  2: [
    ['洞洞铅笔六支装', '握姿自然就对了', ['pencils', 'orange'], 15, 0, { reference: 9.9 }],
    ['错题本', '左边抄题，右边想明白', ['notebook', 'violet'], 20, 0, { reference: 12 }],
    ['无毒水彩颜料', '十二色，水一冲就干净', ['paints', 'blue'], 40, 0, { reference: 25 }],
    ['大容量笔袋', '能立起来当笔筒', ['case', 'violet'], 30, 250, { reference: 24.9, promoted: true }],
    ['英语练习本五本装', '四线三格，纸厚不透', ['notebook', 'blue'], 18, 0, { only: 2 }],
    [
      '护眼小台灯',
      '光线匀，不刺眼，可充电',
      ['lamp', 'orange'],
      120,
      2990,
      { reference: 129, promoted: true },
    ],
    ['硬面会议本', '开会、备课都用得上', ['notebook', 'green'], 25, 0, { reference: 18, only: 1 }],
  ],
  3: [
    ['昆虫观察手册', '一百种身边的昆虫，配放大镜', ['book', 'green'], 45, 0, { reference: 32 }],
    ['第一本世界地图', '翻翻页里藏着各国的早餐', ['book', 'blue'], 60, 1500, { reference: 78 }],
    ['海底有什么', '立体书，送给爱提问的孩子', ['book', 'cyan'], 80, 990, { reference: 66, stock: 1 }],
    ['古诗七十五首', '注音、插图、朗读二维码', ['book', 'orange'], 35, 0, { only: 2 }],
    ['课堂里的一百个好问题', '老教师们攒下来的提问本', ['book', 'violet'], 50, 0, { reference: 45, only: 1 }],
  ],
  4: [
    ['保温水杯', '一键开盖，倒过来也不漏', ['bottle', 'cyan'], 60, 1990, { reference: 89, promoted: true }],
    ['晴雨伞', '伞骨带圆头，收起来只有一支笔长', ['umbrella', 'rose'], 0, 1990, { reference: 39.9 }],
    ['分格餐盒', '饭菜不串味，可进微波炉', ['lunch', 'blue'], 55, 0, { reference: 42 }],
    ['保温餐盒', '中午打开还是热的', ['lunch', 'rose'], 90, 1200, { reference: 68 }],
    ['薄荷种植盒', '放在窗台，一周发芽', ['plant', 'green'], 25, 0],
    ['小番茄种植盒', '六十天后有得吃', ['plant', 'orange'], 28, 0, { stock: 0 }],
    ['便携雨衣', '书包也能一起罩住', ['jacket', 'cyan'], 35, 0, { reference: 36 }],
  ],
  5: [
    ['计数跳绳', '一分钟跳了几个，手柄告诉你', ['rope', 'green'], 30, 0, { reference: 22.9, promoted: true }],
    ['五号篮球', '弹性好，不打滑', ['ball', 'orange'], 100, 1990, { reference: 79 }],
    ['儿童拍拍球', '弹得高，边拍边数数', ['ball', 'green'], 40, 0, { only: 2 }],
    ['运动水壶', '吸管可拆洗', ['bottle', 'green'], 45, 0, { reference: 29.9 }],
    ['遮阳空顶帽', '春游、运动会都用得上', ['cap', 'cyan'], 32, 0, { reference: 19.9 }],
    ['轻便双肩包', '半日出行刚刚好', ['bag', 'blue'], 150, 3990, { reference: 159 }],
  ],
}

export function firstCommodities(office: Office): Commodity[] {
  return Object.entries(rows).flatMap(([classId, shelf]) =>
    shelf.map(([name, remarks, [thing, colour], points, money, more], index) => ({
      id: office.nextId(),
      classId: Number(classId),
      name,
      remarks,
      points,
      money,
      stock: 12 + ((index * 7) % 30),
      redeemed: 3 + ((index * 13 + Number(classId) * 5) % 60),
      pictures: goodsPictures(thing, colour),
      promoted: false,
      ...more,
    })),
  )
}
