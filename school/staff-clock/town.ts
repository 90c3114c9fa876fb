/*
 * Turns longitude and latitude into places in an invented town, and draws that town as SVG
 * pictures. Everything between works in blocks on a Web Mercator grid: the whole part of a
 * coordinate picks the block, the fraction a place inside it. Addresses and pictures share the
 * schools and the street names, so both tell of the same town. No streets are stored; they follow
 * from block numbers on each call.
 */
import { dice } from '../records/gate'
import type { Point } from './range'

/**
 * The streets around the school, and around everybody who looks: a town that goes on wherever one
 * stands. A block is as wide as a picture of the map at its 17th enlargement.
 */
const blocks = 2 ** 17

const names =
  '梧桐 银杏 香樟 明德 文澜 青石 春晖 和风 松涛 竹影 桂雨 兰溪 晓月 清泉 博学 笃行 书香 朝阳 映山 听雨 采薇 长亭 白鹭 远帆'.split(
    ' ',
  )
const nameOf = (street: string) => names[dice(street)(names.length)]!
const roadOf = (row: number) => `${nameOf(`road ${row}`)}路`
const laneOf = (column: number) => `${nameOf(`lane ${column}`)}街`

interface Spot {
  x: number
  y: number
}

/**
 * Longitude 0, latitude 0 gives x and y of 65536; y shrinks northwards. Latitude must stay short
 * of the poles, where the logarithm is infinite.
 */
function spotOf({ longitude, latitude }: Point): Spot {
  const sine = Math.sin((latitude * Math.PI) / 180)
  return {
    x: (longitude / 360 + 0.5) * blocks,
    y: (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * blocks,
  }
}

/**
 * Undoes `spotOf`. Six decimals are fine enough: a block spans about 0.002747 degrees of
 * longitude.
 */
function pointAt({ x, y }: Spot): Point {
  const north = Math.PI * (1 - (2 * y) / blocks)
  const degrees = (value: number) => Number(value.toFixed(6))
  return {
    longitude: degrees((x / blocks - 0.5) * 360),
    latitude: degrees((Math.atan(Math.sinh(north)) * 180) / Math.PI),
  }
}

/**
 * Whole block numbers, because `addressAt` and `ground` compare them with `===`.
 */
const primary: Spot = { x: 109_257, y: 53_987 }
const kindergarten: Spot = { x: 109_259, y: 53_986 }
const schools = [
  { ...primary, name: '澄翊实验小学' },
  { ...kindergarten, name: '澄翊幼儿园' },
]

/**
 * Offsets below 1 keep a gate within its school's block, so `addressAt` names the school there.
 */
const gate = ({ x, y }: Spot, across: number, name: string) => ({
  location: name,
  ...pointAt({ x: x + across, y: y + 0.6 }),
})

export const gates = {
  east: gate(primary, 0.95, '澄翊实验小学东门'),
  west: gate(primary, 0.25, '澄翊实验小学西门'),
  kindergarten: gate(kindergarten, 0.6, '澄翊幼儿园正门'),
}

/** What stands at a point. */
export function addressAt(point: Point): string {
  const { x, y } = spotOf(point)
  const [column, row] = [Math.floor(x), Math.floor(y)]
  // Elsewhere the house number grows by one each tenth of a block and starts again after 40
  // blocks: x 109260.5 gives 1092605 % 400 + 1 = 206.
  const school = schools.find(one => one.x === column && one.y === row)
  return school?.name ?? `澄翊市${roadOf(row)}${1 + (Math.floor(x * 10) % 400)}号`
}

/** One picture of the map, `map/17/109257/53987.svg`. */
export function mapPicture(path: string): string | undefined {
  const [, zoom, column, row] = (/^map\/(\d+)\/(\d+)\/(\d+)\.svg$/.exec(path) ?? []).map(Number)
  if (zoom === undefined || column === undefined || row === undefined) return undefined
  // Blocks along one side of the picture: 1 at zoom 17, 8 at zoom 14, where a step of 2 still
  // leaves 16 to draw. At zoom 18 it is 0.5, and the block starts at its whole number, partly
  // outside the view.
  const size = 2 ** (17 - zoom)
  const [left, top] = [column * size, row * size]
  // From far away only some of the streets can be told apart.
  const step = Math.max(1, size / 4)
  const drawn: string[] = []
  for (let y = Math.floor(top); y < top + size; y += step) {
    for (let x = Math.floor(left); x < left + size; x += step) {
      const place = `translate(${(x - left) * 100} ${(y - top) * 100}) scale(${step})`
      drawn.push(`<g transform="${place}">${block(x, y, step === 1)}</g>`)
    }
  }
  const edge = size * 100
  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 ${edge} ${edge}" font-family="sans-serif" text-anchor="middle"><path fill="#f3f1ec" d="M0 0h${edge}v${edge}H0z"/>${drawn.join('')}</svg>`
}

/** A street along its upper edge, another along its left, and between them what people built or planted. */
function block(x: number, y: number, near: boolean): string {
  const streets = '<path d="M0 12h100M12 0v100" stroke="#fff" stroke-width="8"/>'
  if (!near) return streets
  return `${ground(x, y)}${streets}<g font-size="5" fill="#8b8578"><text x="58" y="13.8">${roadOf(y)}</text><text transform="translate(13.8 60) rotate(-90)">${laneOf(x)}</text></g>`
}

function ground(x: number, y: number): string {
  const school = schools.find(one => one.x === x && one.y === y)
  if (school) {
    return `<rect x="18" y="18" width="78" height="78" rx="4" fill="#c9efe3"/><rect x="26" y="26" width="40" height="14" rx="1" fill="#5cc7a6"/><rect x="26" y="46" width="14" height="34" rx="1" fill="#5cc7a6"/><ellipse cx="70" cy="66" rx="20" ry="13" fill="#f2a684"/><ellipse cx="70" cy="66" rx="13" ry="7" fill="#a8dfae"/><text x="57" y="90" font-size="7" font-weight="bold" fill="#0c5a47">${school.name}</text>`
  }
  // Seeded by the block alone, so zoom and picture edges have no say in what stands here.
  const some = dice(`block ${x} ${y}`)
  const kind = some(8)
  if (kind === 0) return '<rect x="18" y="18" width="78" height="78" rx="8" fill="#d3ebc5"/>'
  if (kind === 1)
    return '<rect x="18" y="18" width="78" height="78" rx="8" fill="#d3ebc5"/><ellipse cx="58" cy="60" rx="26" ry="18" fill="#b4d8ee"/>'
  const houses = [0, 1, 2, 3, 4, 5, 6, 7, 8].map(place => {
    const [across, down] = [20 + 26 * (place % 3), 20 + 26 * Math.floor(place / 3)]
    // Plots lie 26 units apart in three rows of three; a draw of 0 leaves one empty.
    return some(5) ? `M${across} ${down}h${12 + some(11)}v${12 + some(11)}H${across}z` : ''
  })
  return `<path fill="#e2ddd2" d="${houses.join('')}"/>`
}
