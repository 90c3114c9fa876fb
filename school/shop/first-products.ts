/*
 * Turns a compact table of goods into the products with which the shop opens. Each row gives what
 * is particular to a product; stock, sales and listing date are otherwise worked out from its
 * position, so the same table and clock give the same shelf. Ids for products and their values
 * come from the office while the list is built.
 */
import dayjs from 'dayjs'
import type { Colour } from '../office/drawings'
import type { Office } from '../office/office'
import type { Group, Price, Product } from './goods'
import { goodsPictures, type Thing } from '../office/goods-pictures'

/**
 * The first tab is found by its position and shows products of every shelf, so it must stay first.
 * The keys of the table below are the ids of the other tabs.
 */
export const tabs = [
  { id: 1, tabName: '推荐' },
  { id: 2, tabName: '校服' },
  { id: 3, tabName: '图书' },
  { id: 4, tabName: '文具' },
  { id: 5, tabName: '生活运动' },
]

/**
 * Two units meet here: money is in fen, while elsewhere is in yuan and goes out unconverted as the
 * reference price. 6890 with elsewhere 89 reads as 68.9 against 89.
 */
type Row = [
  name: string,
  remarks: string,
  picture: [Thing, Colour],
  points: number,
  money: number,
  more?: Partial<Pick<Product, 'stock' | 'limit' | 'groups'>> & { elsewhere?: number },
]

/** Ids are given when the products are put on the shelf. */
const group = (name: string, ...values: (string | [name: string, more: Price])[]): Group => ({
  name,
  values: values.map(value =>
    typeof value === 'string' ? { id: 0, name: value } : { id: 0, name: value[0], more: value[1] },
  ),
})

const larger = (money: number): Price => ({ points: 0, money })
/**
 * One object shared by several products. That works because firstProducts copies the values and
 * gives each copy its own id; a cart or an order could not tell them apart by the 0 they have
 * here. The extra is in fen, so a shirt of 6890 costs 7390 in size 150.
 */
const sizes = group('尺码', '110', '120', '130', '140', ['150', larger(500)], ['160', larger(800)])

const rows: Record<number, Row[]> = {
  2: [
    [
      '夏季校服短袖',
      '新疆长绒棉，吸汗透气，机洗不变形',
      ['shirt', 'green'],
      0,
      6890,
      { groups: [group('颜色', '薄荷绿', '天空蓝'), sizes], elsewhere: 89 },
    ],
    [
      '春秋校服外套',
      '反光条设计，夜里走路更安全',
      ['jacket', 'blue'],
      20,
      12900,
      { groups: [sizes], elsewhere: 168 },
    ],
    ['校服长裤', '加宽松紧腰，跑跳不勒', ['trousers', 'blue'], 0, 7500, { groups: [sizes] }],
    [
      '冬季校服棉衣',
      '可拆内胆，零下十度也暖和',
      ['jacket', 'rose'],
      30,
      23800,
      { groups: [group('颜色', '正红', '藏青'), sizes], elsewhere: 299 },
    ],
    ['小黄帽', '老远就看得见，过马路更安心', ['cap', 'orange'], 30, 0, { stock: 120 }],
    ['运动短裤', '速干面料，体育课专用', ['trousers', 'green'], 0, 3990, { groups: [sizes] }],
    [
      '合唱团白衬衫',
      '免烫面料，演出当天拿出来就能穿',
      ['shirt', 'violet'],
      0,
      5900,
      { groups: [sizes], stock: 0 },
    ],
    ['遮阳空顶帽', '春游、运动会都用得上', ['cap', 'cyan'], 15, 990, { stock: 60 }],
  ],
  3: [
    ['昆虫观察手册', '一百种身边的昆虫，配放大镜', ['book', 'green'], 20, 1580, { elsewhere: 32 }],
    ['小学生古诗七十五首', '注音、插图、朗读二维码', ['book', 'orange'], 0, 2250, { elsewhere: 28.8 }],
    ['数学绘本：分披萨', '看着看着就懂了分数', ['book', 'rose'], 10, 1800],
    ['第一本世界地图', '翻翻页里藏着各国的早餐', ['book', 'blue'], 0, 5800, { elsewhere: 78 }],
    ['海底有什么', '立体书，送给爱提问的孩子', ['book', 'cyan'], 0, 6600, { limit: 3 }],
    ['汉字的故事', '从一幅画到一个字', ['book', 'violet'], 40, 1200],
    ['四季自然笔记', '留白给孩子自己画', ['notebook', 'green'], 25, 0],
    ['科学小实验五十个', '厨房里的材料就够了', ['book', 'blue'], 0, 2980],
    ['节气里的孩子', '二十四个节气，二十四个故事', ['book', 'orange'], 0, 3200],
    ['英语自然拼读卡', '一天五张，两个月读完', ['notebook', 'rose'], 15, 1990],
    ['我的情绪小怪兽', '陪孩子认识生气和难过', ['book', 'violet'], 0, 2600],
    ['桌面地球仪', '通电会亮，星座也看得见', ['globe', 'green'], 60, 4900, { elsewhere: 99, limit: 2 }],
  ],
  4: [
    [
      '减负护脊书包',
      '空包不到七百克，肩带会呼吸',
      ['bag', 'blue'],
      50,
      15900,
      { groups: [group('颜色', '海军蓝', '珊瑚粉', '森林绿')], elsewhere: 239, limit: 2 },
    ],
    [
      '大容量笔袋',
      '能立起来当笔筒',
      ['case', 'violet'],
      0,
      2490,
      { groups: [group('颜色', '葡萄紫', '天蓝')] },
    ],
    ['三十六色彩铅', '笔芯不易断，颜色叠得上', ['pencils', 'green'], 0, 3650, { elsewhere: 45 }],
    ['无毒水彩颜料', '十二色，水一冲就干净', ['paints', 'blue'], 30, 1250],
    ['田字格本十本装', '纸厚不透，护眼米黄', ['notebook', 'orange'], 0, 1200, { limit: 20 }],
    ['英语练习本十本装', '四线三格，二年级起用', ['notebook', 'blue'], 0, 1200, { limit: 20 }],
    ['洞洞铅笔一桶', '三十支，握姿自然就对了', ['pencils', 'orange'], 0, 1880],
    ['护眼小台灯', '光线匀，不刺眼，可充电', ['lamp', 'orange'], 100, 6900, { limit: 2, elsewhere: 129 }],
    ['错题本', '左边抄题，右边想明白', ['notebook', 'violet'], 20, 0, { stock: 300, limit: 10 }],
    ['练字套装', '字帖、垫板和两支笔', ['pencils', 'rose'], 0, 2750],
    ['手账贴纸本', '攒够二十积分就能换', ['notebook', 'cyan'], 20, 0],
    ['美术课工具箱', '画笔、调色盘、围裙都在里面', ['paints', 'rose'], 0, 5980, { elsewhere: 76 }],
    ['软抄本五本装', '课堂笔记够用一学期', ['notebook', 'rose'], 0, 990, { limit: 20 }],
  ],
  5: [
    [
      '保温水杯',
      '一键开盖，倒过来也不漏',
      ['bottle', 'cyan'],
      40,
      4590,
      { groups: [group('容量', '350毫升', ['500毫升', { points: 10, money: 800 }])], elsewhere: 89 },
    ],
    [
      '儿童雨伞',
      '伞骨带圆头，两面透明看得清路',
      ['umbrella', 'rose'],
      0,
      3280,
      { groups: [group('颜色', '草莓红', '柠檬黄')] },
    ],
    ['五号篮球', '小学生的手刚好抱得住', ['ball', 'orange'], 0, 5990, { elsewhere: 79 }],
    ['计数跳绳', '一分钟跳了几个，手柄告诉你', ['rope', 'green'], 30, 1290],
    ['分格餐盒', '饭菜不串味，可进微波炉', ['lunch', 'blue'], 0, 4200],
    ['小番茄种植盒', '六十天后有得吃', ['plant', 'orange'], 35, 0, { stock: 1, limit: 1 }],
    ['薄荷种植盒', '放在窗台，一周发芽', ['plant', 'green'], 30, 0],
    [
      '便携雨衣',
      '书包也能一起罩住',
      ['jacket', 'cyan'],
      0,
      3600,
      { groups: [group('尺码', 'M', 'L', 'XL')] },
    ],
    ['运动水壶', '吸管可拆洗', ['bottle', 'green'], 0, 2990],
    ['儿童拍拍球', '弹得高，边拍边数数', ['ball', 'green'], 20, 4500],
    ['保温餐盒', '中午打开还是热的', ['lunch', 'rose'], 60, 6800, { limit: 2 }],
    ['竹节跳绳', '花样跳绳入门款', ['rope', 'violet'], 0, 890],
  ],
}

/**
 * How many products count as new. The last of them is listed 1 + 13 * 2 = 27 days back, which
 * keeps it within the 30 days of the window's news; a larger number could push some out.
 */
const news = 14

/** A shelf of things that schools need: for money, for points, and for both. */
export function firstProducts(office: Office): Product[] {
  // Keys of an object are strings, and the window compares tabs with ===, hence Number.
  // Whole-number keys come in ascending order, which settles each row's index. A row put in the
  // middle therefore shifts the default stock, sales and date of those after it.
  const all = Object.entries(rows).flatMap(([tab, products]) =>
    products.map(row => ({ tab: Number(tab), row })),
  )
  return all.map(({ tab, row }, index) => {
    const [name, remarks, [thing, colour], points, money, more = {}] = row
    // Defaults apply to a field left out, not to 0, so stock: 0 stays sold out. The default stock
    // runs from 40 to 89: index 10 gives 40 + 70 % 50 = 60.
    const { elsewhere, groups = [], stock = 40 + ((index * 7) % 50), limit = 5 } = more
    // New ones are from every shelf.
    const place = (index * 17) % all.length
    // With 45 rows, which share no factor with 17, each product gets a place of its own; with 51
    // rows there would be just three different places. Index 8 has place 136 % 45 = 1 and was
    // listed 3 days ago, index 1 has place 17 and was listed 81 days ago. The three newest have
    // sold nothing yet.
    const days = place < news ? 1 + place * 2 : 30 + place * 3
    return {
      id: office.nextId(),
      name,
      remarks,
      price: { points, money },
      stock,
      limit,
      sold: place < 3 ? 0 : (index * 37) % 160,
      pictures: goodsPictures(thing, colour),
      tab,
      listed: dayjs(office.now()).subtract(days, 'day').format('YYYY-MM-DD 09:00:00'),
      references: elsewhere ? [{ shopPlatform: '商场价', referencePrice: elsewhere }] : [],
      delivery: money ? '学校所在城市内，次日送达' : undefined,
      service: groups.length ? '七天内可换一次尺码或颜色' : '七天内无理由退换',
      groups: groups.map(one => ({
        ...one,
        values: one.values.map(value => ({ ...value, id: office.nextId() })),
      })),
    }
  })
}
