/*
 * Draws exercise book pages as SVG from a kind and a page number. Every text, offset and tilt is
 * computed from the page and the line, without random numbers, so a path leads to the same page
 * each time. One function builds the addresses that posts store, and another turns such a path
 * back into a drawing.
 */
import { svg } from '../office/drawings'

/** What children photograph when they hand in: a page of the exercise book, in a hand of its own. */

const inks = ['#2f4a7a', '#33363d', '#3c5c94', '#1f3f73']
const count = 6

const sums = (page: number) =>
  Array.from({ length: 14 }, (_, at) => {
    // a stays within 13 to 92 and b within 2 to 9, and the division starts from the product, so it
    // comes out even. On page 0 the first two are 26÷2=13 and 42×9=378.
    const [a, b] = [13 + ((at * 29 + page * 17) % 80), 2 + ((at * 7 + page * 5) % 8)]
    return at % 2 ? `${a}×${b}=${a * b}` : `${a * b}÷${b}=${a}`
  })

const lines = [
  ['远上寒山石径斜', '白云生处有人家', '停车坐爱枫林晚', '霜叶红于二月花'],
  ['荷尽已无擎雨盖', '菊残犹有傲霜枝', '一年好景君须记', '最是橙黄橘绿时'],
  ['秋天的雨', '是一把钥匙', '它带着清凉和温柔', '轻轻地把秋天', '的大门打开了'],
]

const texts = { sums, writing: (page: number) => lines[page % lines.length]! }

type Kind = keyof typeof texts

/**
 * The page is a single digit here, so count may not grow beyond 10 without changing this pattern.
 */
const address = /^homework\/(sums|writing)-(\d)\.(?:jpg|svg)$/

export const exercisePageOf = (kind: Kind, number: number) =>
  `/schoolApp/images/homework/${kind}-${number % count}.jpg`

export const exercisePages = (Object.keys(texts) as Kind[]).flatMap(kind =>
  Array.from({ length: count }, (_, number) => `homework/${kind}-${number}`),
)

/** The page with this path below the pictures' root, if it is one of these. */
export function exercisePage(path: string): string | undefined {
  const [, kind, number] = address.exec(path) ?? []
  return kind && draw(kind as Kind, Number(number))
}

function draw(kind: Kind, page: number): string {
  const written = texts[kind](page)
  const columns = kind === 'sums' ? 2 : 1
  const ruled = Array.from({ length: 9 }, (_, at) => `M40 ${150 + at * 70}h520`).join('')
  // Sums fill two columns row by row, so 14 of them take seven rows; writing takes one line each.
  // The remainders shift a text by up to 8 across and 5 down and tilt it by -2 to 2 degrees.
  const words = written.map((text, at) => {
    const x = 70 + (at % columns) * 260 + ((at * 7 + page * 3) % 9)
    const y = 138 + Math.floor(at / columns) * 70 + ((at * 5 + page) % 6)
    return `<text x="${x}" y="${y}" transform="rotate(${((at + page) % 5) - 2} ${x} ${y})">${text}</text>`
  })
  return svg(
    600,
    800,
    `<rect width="600" height="800" fill="#b98d62"/>
    <g transform="rotate(${(page % 3) - 1} 300 400)">
      <rect x="18" y="20" width="564" height="760" rx="4" fill="#fffdf6"/>
      <path d="${ruled}" stroke="#b9d3ea" stroke-width="2"/><path d="M40 60v680" stroke="#f0b5ae" stroke-width="2"/>
      <g fill="${inks[page % inks.length]}" font-family="KaiTi, STKaiti, 'Noto Sans CJK SC', sans-serif" font-size="${kind === 'sums' ? 36 : 46}">${words.join('')}</g>
    </g>`,
  )
}
