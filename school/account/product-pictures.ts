/*
 * Draws pictures as SVG text when they are asked for by path. A table maps each name to a
 * function, so nothing is drawn, and no portrait read, before its picture is wanted. Three kinds
 * of drawing lie behind it: tiles with one sign, scenes for the sister products, and outlines of
 * the app's screens within the frame of a phone. All place their parts by fixed coordinates, and
 * what is written later covers what came before, so the order within a template matters.
 */
import { readFileSync } from 'node:fs'
import { colours, glyphOf, gradient, svg, tile, type Colour } from '../office/drawings'

/** The pictures of the pages that introduce the app, its makers and its sister products. */
const pictures: Record<string, () => string> = {
  'about_us/web': () => small('blue', 'globe-simple'),
  'about_us/phone': () => small('green', 'phone'),
  'about_us/wechat': () => small('green', 'chats-circle'),
  'about_us/address': () => small('orange', 'map-pin'),
  'about_us/wechat1': () => adviser('woman', 'green'),
  'about_us/wechat2': () => adviser('man', 'blue'),
  'about_us/map': map,
  'about_us/app1': () => phone('首页', home()),
  'about_us/app2': () => phone('请假申请', leave()),
  'about_us/app3': () => phone('班级通知', notices()),
  'about_us/app4': () => phone('考勤统计', attendance()),

  'relevant/start': () => svg(96, 96, place(0, 0, 96, 'star-fill', '#ffb400')),
  ...product('classroom', 'orange', 'chalkboard-teacher', 'star', 'hand-palm'),
  ...product('homework', 'violet', 'notebook', 'pencil-line', 'check-circle'),
  ...product('gate', 'green', 'shield-check', 'identification-card', 'bell-ringing'),
  ...product('canteen', 'rose', 'bowl-food', 'carrot', 'fork-knife'),
  ...product('library', 'blue', 'books', 'bookmark-simple', 'magnifying-glass'),
  ...product('screen', 'cyan', 'monitor-play', 'megaphone', 'calendar-dots'),
}

/**
 * The names without an ending, as `productPicture` looks them up.
 */
export const productPictures = Object.keys(pictures)

export function productPicture(path: string): string | undefined {
  // The ending makes no difference: `about_us/map.png` and `about_us/map.svg` both give the same
  // SVG text.
  const name = path.replace(/\.(png|svg)$/, '')
  // Asks for own keys only, or a path such as `constructor` would find what every object inherits.
  return Object.hasOwn(pictures, name) ? pictures[name]() : undefined
}

/**
 * Two entries for each product: `gate` gives `relevant/gate`, the tile, and
 * `relevant/gate_content`, the scene with the same main sign between two others.
 */
function product(key: string, colour: Colour, main: string, left: string, right: string) {
  return {
    [`relevant/${key}`]: () => small(colour, main),
    [`relevant/${key}_content`]: () => scene(colour, main, left, right),
  }
}

const small = (colour: Colour, glyph: string) => tile(colour, glyphOf(`${glyph}-fill`) ?? '')

/**
 * Glyphs are drawn in a square of 256, which the inner `viewBox` scales to the size wanted; x and
 * y are its upper left corner, not its middle.
 */
function place(x: number, y: number, size: number, glyph: string, colour: string): string {
  return `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 256 256" color="${colour}">${glyphOf(glyph)}</svg>`
}

/** One picture within another, whose gradients and masks keep to themselves. */
function embed(x: number, y: number, size: number, picture: string): string {
  // Ids count for the whole document, so two tiles that both call a gradient `g` would share one.
  // The place makes them differ: at 186, 180 both `id="g"` and `url(#g` become `at186-180-g`. Two
  // pictures at the same place would still clash.
  const own = picture.replace(/(id="|url\(#)/g, `$1at${x}-${y}-`)
  // Swaps the outer tag for one with place and size and keeps just the `viewBox`, which must be
  // the last attribute there; otherwise nothing is replaced and the picture keeps its own size.
  return own.replace(
    /^<svg [^>]*?(viewBox="[^"]*")>/,
    `<svg x="${x}" y="${y}" width="${size}" height="${size}" $1>`,
  )
}

/** A big sign on a screen, with two small ones that float beside it. */
function scene(colour: Colour, main: string, left: string, right: string): string {
  const { pale, soft, deep, light } = colours[colour]
  // The sign of 52 starts 26 to the left of and above the given point, so x and y are the middle
  // of the badge.
  const badge = (x: number, y: number, glyph: string) =>
    `<circle cx="${x}" cy="${y}" r="44" fill="#fff"/>${place(x - 26, y - 26, 52, `${glyph}-fill`, light)}`
  // All is centred on x 300: the screen reaches from 160 to 440, the main sign from 230 to 370.
  // The badges come last, to lie over the edges of the screen.
  return svg(
    600,
    360,
    `${gradient(pale, soft)}
    <rect width="600" height="360" fill="url(#g)"/>
    <circle cx="300" cy="190" r="210" fill="#fff" opacity=".28"/>
    <rect x="160" y="66" width="280" height="196" rx="20" fill="#fff"/>
    <path d="M272 262h56l12 38h-80z" fill="#fff" opacity=".8"/><rect x="216" y="296" width="168" height="14" rx="7" fill="#fff"/>
    ${place(230, 94, 140, `${main}-duotone`, deep)}
    ${badge(122, 226, left)}${badge(482, 112, right)}`,
  )
}

function adviser(who: 'woman' | 'man', colour: Colour): string {
  // Found relative to this module, wherever the process was started, and read anew for each
  // picture.
  const portrait = readFileSync(new URL(`../pictures/people/${who}.svg`, import.meta.url), 'utf8')
  const { pale, soft, deep } = colours[colour]
  // The portrait of 140 starts at 50, 32, so its middle is 120, 102, that of the round cut with
  // radius 70. The white disc behind has radius 78 and leaves a rim of 8.
  return svg(
    240,
    200,
    `${gradient(pale, soft)}
    <clipPath id="c"><circle cx="120" cy="102" r="70"/></clipPath>
    <rect width="240" height="200" fill="url(#g)"/>
    <circle cx="120" cy="102" r="78" fill="#fff"/>
    <g clip-path="url(#c)">${portrait.replace('<svg ', '<svg x="50" y="32" width="140" height="140" ')}</g>
    <circle cx="182" cy="152" r="26" fill="#fff"/>${place(164, 134, 36, 'chat-circle-dots-fill', deep)}`,
  )
}

function map(): string {
  const { pale, deep, light } = colours.green
  // Streets are just broad white lines, laid over park, houses and water; hence they come after
  // these and before the names.
  const street = (path: string, width: number) =>
    `<path d="${path}" fill="none" stroke="#fff" stroke-width="${width}" stroke-linecap="round"/>`
  // The pin stands on the main street: it is 80 wide from x 254, so its middle is 294, that of the
  // pale circle beneath it.
  return svg(
    690,
    320,
    `<rect width="690" height="320" fill="#eef1ee"/>
    <path d="M0 236c130-50 214 26 344-4s214-70 346-34v122H0z" fill="#bfe3f5"/>
    <path d="M30 24h178v92H30zM486 30h150v84H486z" fill="${pale}"/><path d="M520 44h82v56h-82z" fill="#bdeedd"/>
    <g fill="#e1e4e1"><path d="M250 22h84v44h-84zM250 82h60v34h-60zM386 30h60v86h-60zM40 158h84v42H40zM392 158h72v34h-72z"/></g>
    ${street('M0 136h690', 22)}${street('M228 0v226', 16)}${street('M360 0v222', 22)}${street('M470 0v200', 14)}
    <g fill="#8a949c" font-family="sans-serif" font-size="17"><text x="52" y="142">书院路</text><text x="548" y="142">书院路</text><text x="70" y="76">文澜公园</text></g>
    <text x="482" y="262" fill="#5b93b4" font-family="sans-serif" font-size="20">镜湖</text>
    <circle cx="294" cy="136" r="30" fill="${light}" opacity=".25"/>
    ${place(254, 62, 80, 'map-pin-fill', deep)}`,
  )
}

// Screens of the app, in outline

const text = (x: number, y: number, size: number, colour: string, words: string, more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${colour}" ${more}>${words}</text>`
const middle = 'text-anchor="middle"'
const paper = (x: number, y: number, width: number, height: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="10" fill="#fff"/>`

/**
 * Contents are placed on the whole canvas, not within the screen: that reaches from x 150 to 450,
 * and its title bar ends at y 96. The phone is taller than the canvas, so its lower end is cut
 * off.
 */
function phone(title: string, content: string): string {
  return svg(
    600,
    520,
    `${gradient('#e3f9f2', '#bdeedd')}
    <clipPath id="screen"><rect x="150" y="40" width="300" height="520" rx="26"/></clipPath>
    <rect width="600" height="520" fill="url(#g)"/><circle cx="300" cy="330" r="250" fill="#fff" opacity=".3"/>
    <rect x="140" y="30" width="320" height="540" rx="36" fill="#24463d"/>
    <g clip-path="url(#screen)" font-family="sans-serif">
      <rect x="150" y="40" width="300" height="480" fill="#f5f6f8"/><rect x="150" y="40" width="300" height="56" fill="#0bc99d"/>
      ${text(300, 75, 18, '#fff', title, `${middle} font-weight="600"`)}
      ${content}
    </g>`,
  )
}

function home(): string {
  const entries: [Colour, string, string][] = [
    ['blue', 'megaphone', '班级通知'],
    ['orange', 'calendar-plus', '请假'],
    ['green', 'map-pin-line', '在校情况'],
    ['rose', 'star', '课堂表现'],
    ['violet', 'notebook', '同步训练'],
    ['cyan', 'target', '习惯打卡'],
  ]
  const icons = entries.map(([colour, glyph, name], index) => {
    // Three to a row: the fifth entry, index 4, stands in column 1 of row 1, at 276, 276. Its name
    // is centred under the tile, at 300, 344.
    const [x, y] = [186 + (index % 3) * 90, 180 + Math.floor(index / 3) * 96]
    return embed(x, y, 48, small(colour, glyph)) + text(x + 24, y + 68, 13, '#333', name, middle)
  })
  // The green band continues the title bar, and the white card comes after it, to cover its last 4
  // units.
  return `<rect x="150" y="90" width="300" height="80" fill="#0bc99d"/>${text(170, 128, 20, '#fff', '林知夏', 'font-weight="600"')}
    ${text(170, 150, 13, '#e3f9f2', '三年级1班')}${paper(164, 166, 272, 198)}${icons.join('')}
    ${paper(164, 378, 272, 90)}${text(180, 412, 16, '#0c5a47', '校园公告', 'font-weight="600"')}${text(180, 438, 13, '#999', '学校的重要消息')}
    ${place(366, 392, 60, 'newspaper-duotone', '#08b48a')}`
}

function leave(): string {
  const rows = [
    ['请假类型', '病假'],
    ['开始时间', '周一 08:00'],
    ['结束时间', '周一 12:00'],
  ]
  // Rows are 46 apart: text at 142, 188 and 234, lines at 160, 206 and 252. The last line falls on
  // the lower edge of the card, so a fourth row needs a higher card and everything below moved.
  const lines = rows.map(
    ([label, value], index) =>
      text(180, 142 + index * 46, 15, '#333', label) +
      text(420, 142 + index * 46, 15, '#666', value, 'text-anchor="end"') +
      `<path d="M180 ${160 + index * 46}h240" stroke="#ebedf0"/>`,
  )
  return `${paper(164, 110, 272, 142)}${lines.join('')}
    ${paper(164, 266, 272, 104)}${text(180, 296, 15, '#333', '请假原因')}${text(180, 326, 14, '#999', '孩子发烧，上午去医院')}
    <rect x="164" y="392" width="272" height="46" rx="23" fill="#0bc99d"/>${text(300, 421, 16, '#fff', '提交', middle)}`
}

function notices(): string {
  const rows: [string, string, string, string][] = [
    ['周五春游通知', '请为孩子准备水和午餐', '待签名', '#f9a54d'],
    ['家长会安排', '周三 18:30，三年级1班教室', '已签名', '#0bc99d'],
    ['本周作息调整', '周四下午提前一小时放学', '已阅读', '#999'],
  ]
  return rows
    .map(([title, body, state, colour], index) => {
      // Cards begin at 110, 228 and 346; each is 106 high, which leaves 12 between them.
      const y = 110 + index * 118
      return `${paper(164, y, 272, 106)}${text(180, y + 32, 16, '#333', title, 'font-weight="600"')}
        ${text(180, y + 58, 13, '#999', body)}${text(420, y + 88, 14, colour, state, 'text-anchor="end"')}
        ${text(180, y + 88, 12, '#999', '陈老师')}`
    })
    .join('')
}

function attendance(): string {
  // The figures belong together and with the ring below: 34 present, 1 on leave and 1 late make
  // 36, and 34 of 36 is 94%.
  const figures = [
    ['36', '应到', '#333'],
    ['34', '实到', '#0bc99d'],
    ['1', '请假', '#f9a54d'],
    ['1', '迟到', '#ff4d4f'],
  ]
  const columns = figures.map(([count, label, colour], index) => {
    // Four columns, at 202, 267, 332 and 397, about the middle of the card.
    const x = 202 + index * 65
    return (
      text(x, 396, 24, colour, count, `${middle} font-weight="700"`) + text(x, 420, 13, '#999', label, middle)
    )
  })
  // A circle of radius 76 is about 478 round; a dash of 451 covers 94% of it. Strokes start at the
  // right, so the group is turned back by a quarter to begin at the top. Whoever changes the
  // percentage must change the dash too.
  return `${paper(164, 110, 272, 230)}
    <g fill="none" stroke-width="16" transform="rotate(-90 300 225)"><circle cx="300" cy="225" r="76" stroke="#e3f9f2"/>
    <circle cx="300" cy="225" r="76" stroke="#0bc99d" stroke-linecap="round" stroke-dasharray="451 478"/></g>
    ${text(300, 232, 34, '#333', '94%', `${middle} font-weight="700"`)}${text(300, 256, 13, '#999', '今日出勤率', middle)}
    ${paper(164, 354, 272, 84)}${columns.join('')}`
}
