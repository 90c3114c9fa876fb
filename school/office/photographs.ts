/*
 * Composes small school scenes as SVG markup and serves them by path. Backdrops are strings on a
 * 640 by 480 canvas, built from a few shape helpers, and a scene is a backdrop with children
 * optionally appended in front. It is all put together once, when the module loads, so helpers
 * held in constants must stand above the backdrops that call them. Positions and colours come from
 * index arithmetic instead of chance, so a name keeps giving the same picture. Lookups then only
 * match a path and wrap the stored markup.
 */
import { gradient, svg } from './drawings'

/** What people photograph at school: a place, and in most the children who are there. */

const shirts = ['#4b95f3', '#f9a54d', '#0bc99d', '#ef625c', '#7867ee', '#22a9c9']
const hair = ['#3a2e2a', '#4a3228', '#2b2b33']

/**
 * Joins the pieces without a separator, since an array put straight into a template would leave
 * commas between them. The index starts at 0.
 */
const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, at) => draw(at)).join('')

/** From the waist up, the feet of the picture at their own. */
function child(x: number, size: number, look: number): string {
  const girl = look % 2 === 0
  // Colours and bunches depend on the look modulo 6, because 6 is a multiple of both 2 and 3. Look
  // 7 therefore wears what look 1 wears: second shirt, second hair colour, no bunches.
  const [shirt, locks] = [shirts[look % shirts.length], hair[look % hair.length]]
  const bunches = girl
    ? `<circle cx="30" cy="62" r="10" fill="${locks}"/><circle cx="90" cy="62" r="10" fill="${locks}"/>`
    : ''
  // The nested svg has its own 120 by 120 coordinates, so the shapes below stay fixed while `size`
  // scales them. With y at 480 - size the figure ends on the canvas's lower edge: size 214 starts
  // at 266. Later shapes cover earlier ones, which puts the bunches behind the head and the hair
  // over the face.
  return `<svg x="${x}" y="${480 - size}" width="${size}" height="${size}" viewBox="0 0 120 120">${bunches}
    <path d="M20 120c2-24 18-34 40-34s38 10 40 34z" fill="${shirt}"/>
    <path d="M46 88l14 12 14-12 3 6-14 13v13h-6v-13L43 94z" fill="#e0403a"/>
    <path d="M50 74h20v14a10 10 0 0 1-20 0z" fill="#edbf9c"/>
    <ellipse cx="60" cy="56" rx="23" ry="26" fill="#f7d3b5"/>
    <path d="M36 56c-4-24 9-35 24-35s28 11 24 35c-3-9-8-14-13-16-9 4-20 4-28 1-4 3-6 8-7 15z" fill="${locks}"/>
    <g fill="#3a2e2a"><circle cx="51" cy="58" r="2.6"/><circle cx="69" cy="58" r="2.6"/></g>
    <g fill="#f29c8b" opacity=".5"><circle cx="46" cy="66" r="4"/><circle cx="74" cy="66" r="4"/></g>
    <path d="M52 67q8 9 16 0z" fill="#fff" stroke="#b4574a" stroke-width="2" stroke-linejoin="round"/></svg>`
}

/**
 * Shares 560 units among the children, then shifts and sizes each by its look so that they don't
 * line up evenly. In group(1, 2, 5) the second child stands at 20 + 560 / 3 + 24, about 231, and
 * is 200 + 2 * 14 = 228 wide. Neighbours may overlap; the later one is in front.
 */
const group = (...looks: number[]) =>
  looks
    .map((look, at) => child(20 + (at * 560) / looks.length + (look % 3) * 12, 200 + (look % 4) * 14, look))
    .join('')

/**
 * The rectangle is filled by the id `g`, which the gradient's markup has to define. Use one sky to
 * a picture, or that id would occur twice.
 */
const sky = (from = '#8fd0f5', to = '#f4fbff') =>
  `${gradient(from, to)}<rect width="640" height="480" fill="url(#g)"/>`
const wall = (colour: string, floor: string) =>
  `<rect width="640" height="480" fill="${colour}"/><path d="M0 330h640v150H0z" fill="${floor}"/>`
const sun = '<circle cx="540" cy="84" r="40" fill="#ffe08a"/>'
const cloud = (x: number, y: number) =>
  `<path transform="translate(${x} ${y})" d="M20 50a20 20 0 0 1 4-39 32 32 0 0 1 60-8 24 24 0 0 1 32 22 18 18 0 0 1-3 25z" fill="#fff" opacity=".85"/>`
/**
 * x is the middle of the trunk and y its top; the trunk ends 110 lower, and the crown reaches
 * above y.
 */
const tree = (x: number, y: number, leaves: string) =>
  `<path d="M${x - 8} ${y}h16l5 110h-26z" fill="#8a5a3c"/><g fill="${leaves}"><circle cx="${x}" cy="${y - 30}" r="58"/><circle cx="${x - 44}" cy="${y}" r="38"/><circle cx="${x + 44}" cy="${y}" r="38"/></g>`

/**
 * Half a sine wave makes the row sag: y is 60 at both ends and 84 at the middle flag, index 5. The
 * fixed 6 here and in later drawings counts on at least six shirt colours; with fewer, `undefined`
 * would end up in a fill.
 */
const bunting = repeat(11, at => {
  const y = 60 + 24 * Math.sin((at / 10) * Math.PI)
  return `<path d="M${at * 60 - 4} ${y}h40l-20 34z" fill="${shirts[at % 6]}"/>`
})

/**
 * The lane lines start 150 apart at the lower edge and end 10 apart at y 290, which gives the
 * depth.
 */
const track = `${sky()}${cloud(70, 130)}<path d="M0 220h640v90H0z" fill="#5cc98a"/><path d="M0 290h640v190H0z" fill="#e2735a"/>
  ${repeat(4, at => `<path d="M${300 - at * 150} 480L${318 - at * 10} 290" stroke="#fff" stroke-width="5"/><path d="M${340 + at * 150} 480L${326 + at * 10} 290" stroke="#fff" stroke-width="5"/>`)}${bunting}`

/**
 * Multiplying and taking the remainder scatters the leaves: leaf 7 lies at 679 % 640 = 39 and 427
 * % 470 = 427.
 */
const autumn = `${sky('#bfe3f4', '#fff3dc')}${sun}<path d="M0 300c160-40 420-30 640 0v180H0z" fill="#e9c07a"/>
  ${tree(110, 210, '#f0913a')}${tree(330, 180, '#f6b73c')}${tree(560, 220, '#e2643f')}
  ${repeat(26, at => `<path transform="translate(${(at * 97) % 640} ${(at * 61) % 470}) rotate(${at * 47})" d="M0 0q12-14 24 0-12 14-24 0z" fill="${['#f6b73c', '#e2643f', '#f0913a'][at % 3]}"/>`)}`

/**
 * Two rows of three. Painting 4 hangs at x 240, y 170. The second colour is two places further on,
 * so it differs from the first.
 */
const paintings = `${wall('#fdf1df', '#d9b48a')}${repeat(6, at => {
  const [x, y] = [50 + (at % 3) * 190, 30 + Math.floor(at / 3) * 140]
  const [one, two] = [shirts[at], shirts[(at + 2) % 6]]
  return `<rect x="${x}" y="${y}" width="160" height="116" fill="#fff" stroke="#c99b6b" stroke-width="6"/><circle cx="${x + 48 + at * 10}" cy="${y + 44}" r="20" fill="${one}"/><path d="M${x + 8} ${y + 106}l50-44 34 26 26-20 34 38z" fill="${two}"/>`
})}`

/**
 * Books stand on the plank because y is counted up from top + 88. Heights run from 56 to 81, so
 * none reaches the shelf above. Book 2 on shelf 1 is 56 + 45 % 26 = 75 high and starts at y 137.
 */
const library = `${wall('#f3e3cc', '#c99b6b')}${repeat(3, shelf => {
  const top = 20 + shelf * 104
  const books = repeat(24, at => {
    const height = 56 + ((at * 17 + shelf * 11) % 26)
    return `<rect x="${22 + at * 25}" y="${top + 88 - height}" width="21" height="${height}" rx="2" fill="${shirts[(at * 5 + shelf) % 6]}"/>`
  })
  return `${books}<path d="M10 ${top + 88}h620v12H10z" fill="#a9774c"/>`
})}`

const garden = `${sky()}${cloud(400, 50)}<path d="M0 210h640v270H0z" fill="#8fcf8a"/><path d="M0 250h640l0 230H0z" fill="#8a5a3c"/>
  ${repeat(21, at => {
    const [x, y] = [40 + (at % 7) * 92, 280 + Math.floor(at / 7) * 62]
    return `<path d="M${x} ${y}v-26m0 6c-20 0-26-12-26-20 16 0 26 6 26 20zm0-6c18 0 24-12 24-20-16 0-24 8-24 20z" fill="#3fb865" stroke="#3fb865" stroke-width="4"/>`
  })}`

/**
 * The bench is drawn last, to cover the foot of the cone, which reaches down to y 330.
 */
const laboratory = `${wall('#e6f1ff', '#c3dcfd')}<rect x="50" y="30" width="540" height="190" rx="8" fill="#2d6a57" stroke="#c99b6b" stroke-width="10"/>
  <g fill="none" stroke="#fff" stroke-width="5" opacity=".85" stroke-linecap="round"><circle cx="130" cy="110" r="34"/><path d="M96 110h68M130 76v68M210 90h120M210 120h80M210 150h100"/></g>
  <path d="M390 330l60-130h50l60 130z" fill="#a9774c"/><path d="M440 216c-20-50 20-70 36-92 14 24 56 40 36 92 10 30 26 60 30 92-20-20-30-50-40-60-10 30-20 60-32 72-2-40-16-60-30-104z" fill="#ff7a5c"/>
  <path d="M0 326h640v30H0z" fill="#e5c195"/>`

/**
 * `food` uses canvas coordinates, not the plate's: whoever moves a plate must move its food too.
 */
const dish = (x: number, y: number, food: string) =>
  `<circle cx="${x}" cy="${y}" r="88" fill="#fff"/><circle cx="${x}" cy="${y}" r="66" fill="#f3f5f7"/>${food}`
const lunch = `<rect width="640" height="480" fill="#f2c48d"/>${repeat(8, at => `<path d="M0 ${at * 62}h640" stroke="#e3ae72" stroke-width="4"/>`)}
  ${dish(
    150,
    140,
    repeat(
      12,
      at =>
        `<circle cx="${120 + (at % 4) * 20}" cy="${118 + Math.floor(at / 4) * 22}" r="15" fill="#fffdf5" stroke="#ece4cf" stroke-width="2"/>`,
    ),
  )}
  ${dish(
    410,
    150,
    repeat(
      9,
      at =>
        `<circle cx="${380 + (at % 3) * 30}" cy="${122 + Math.floor(at / 3) * 28}" r="17" fill="${at % 2 ? '#4fbf63' : '#2f9e52'}"/>`,
    ),
  )}
  ${dish(
    240,
    350,
    repeat(
      7,
      at =>
        `<rect x="${196 + (at % 4) * 24}" y="${322 + Math.floor(at / 4) * 30}" width="26" height="22" rx="8" fill="${at % 2 ? '#e2643f' : '#c9502f'}"/>`,
    ),
  )}
  ${dish(500, 360, '<circle cx="500" cy="360" r="50" fill="#ffb43c"/><path d="M500 310v100M450 360h100M465 325l70 70M535 325l-70 70" stroke="#ffe2a8" stroke-width="5"/>')}`

const stage = `<rect width="640" height="480" fill="#5b2b52"/><path d="M320 0L90 400h460z" fill="#ffe9b0" opacity=".3"/><path d="M0 370h640v110H0z" fill="#c98a52"/>
  ${repeat(5, at => `<path d="M${at * 26} 0h28q10 200-18 380H${at * 20 - 10}z" fill="${at % 2 ? '#d93b4c' : '#b92a3d'}"/><path d="M${640 - at * 26} 0h-28q-10 200 18 380h${30 - at * 2}z" fill="${at % 2 ? '#d93b4c' : '#b92a3d'}"/>`)}
  ${repeat(5, at => `<g transform="translate(${170 + at * 72} ${80 + (at % 2) * 60})" fill="#ffe08a"><ellipse cx="0" cy="40" rx="13" ry="10"/><path d="M8 40V0l22 8v10L14 12v28z"/></g>`)}`

/**
 * The added Math.floor(at / 9) keeps two stones off one point. Both products repeat after nine
 * stones, so stone 10 would otherwise land on stone 1: both are in column 5, but the rows are 8
 * and 7.
 */
const chess = `<rect width="640" height="480" fill="#8a5a3c"/><rect x="80" y="0" width="480" height="480" fill="#efd3a4"/>
  ${repeat(9, at => `<path d="M${104 + at * 54} 24v432M104 ${24 + at * 54}h432" stroke="#8a5a3c" stroke-width="3"/>`)}
  ${repeat(30, at => {
    const [x, y] = [104 + ((at * 5) % 9) * 54, 24 + ((at * 7 + Math.floor(at / 9)) % 9) * 54]
    return `<circle cx="${x + 2}" cy="${y + 4}" r="23" fill="#000" opacity=".2"/><circle cx="${x}" cy="${y}" r="23" fill="${at % 2 ? '#26262c' : '#fdfdfb'}"/>`
  })}`

/**
 * Squaring the index keeps the stars from forming straight slanting lines. Each string is y long,
 * and the lantern's centre is 30 lower with a radius of 30, so the two just meet.
 */
const lanterns = `${sky('#1d2b63', '#5a4a92')}<circle cx="320" cy="130" r="78" fill="#ffedb5"/>
  ${repeat(30, at => `<circle cx="${(at * at * 37) % 640}" cy="${(at * 83) % 260}" r="2.5" fill="#fff"/>`)}
  ${repeat(6, at => {
    const [x, y] = [60 + at * 104, 70 + (at % 3) * 46]
    return `<path d="M${x} 0v${y}" stroke="#ffd27a" stroke-width="3"/><ellipse cx="${x}" cy="${y + 30}" rx="36" ry="30" fill="#ef4a3c"/><path d="M${x - 12} ${y + 2}h24M${x - 12} ${y + 58}h24M${x} ${y + 60}v28" stroke="#ffd27a" stroke-width="6"/>`
  })}<path d="M0 400c200-30 440-30 640 0v80H0z" fill="#2b2350"/>`

const lake = `${sky('#9edbf5', '#fdf6df')}${sun}<path d="M0 220c120-70 200-60 300-10 90-50 230-60 340 10v40H0z" fill="#7ec79a"/><path d="M0 250h640v230H0z" fill="#62bfe0"/>
  ${repeat(8, at => `<path d="M${(at * 170) % 620} ${280 + at * 14}h60" stroke="#fff" stroke-width="4" opacity=".6" stroke-linecap="round"/>`)}
  <path d="M350 300h150l-24 34H374z" fill="#ef625c"/><path d="M424 300V200l58 86z" fill="#fff"/>`

const pitch = `${sky()}${cloud(80, 40)}<path d="M0 190h640v290H0z" fill="#4fb86b"/>${repeat(5, at => `<path d="M${at * 128} 190h64v290h-64z" fill="#5cc97a"/>`)}
  <path d="M190 190V90h260v100" fill="none" stroke="#fff" stroke-width="10"/><path d="M200 110h240M200 134h240M200 158h240M240 96v94M290 96v94M340 96v94M390 96v94" stroke="#fff" stroke-width="2" opacity=".7"/>
  <circle cx="330" cy="250" r="26" fill="#fff" stroke="#333" stroke-width="3"/><path d="M330 236l13 10-5 15h-16l-5-15z" fill="#333"/>`

/**
 * Names may hold only letters, digits, underscores and hyphens, or the pattern in `photograph`
 * will not match them. Children come after the backdrop so that they stand in front of it.
 */
const scenes: Record<string, string> = {
  'sports-1': track + group(1, 2, 5),
  'sports-2': track + group(4, 3),
  'sports-3': track + group(7, 0, 9, 2),
  'football-1': pitch + group(3, 5),
  'football-2': pitch + group(1, 7, 11),
  'autumn-1': autumn + group(2, 4),
  'autumn-2': autumn + group(8),
  'autumn-3': autumn,
  'paintings-1': paintings + group(0, 3),
  'paintings-2': paintings,
  'library-1': library + group(6, 1, 4),
  'library-2': library + group(5),
  'garden-1': garden + group(10, 3),
  'garden-2': garden,
  'laboratory-1': laboratory + group(2, 5, 8),
  'laboratory-2': laboratory + group(9),
  'lunch-1': lunch,
  'stage-1': stage + group(0, 2, 4, 6),
  'stage-2': stage + group(8, 1),
  'chess-1': chess,
  'lanterns-1': lanterns + group(4, 1),
  'lanterns-2': lanterns,
  'lake-1': lake + group(2, 7, 6),
  'lake-2': lake,
}

/**
 * These entries carry the folder but no extension, as in 'circle/sports-1', in the order of the
 * table above.
 */
export const photographs = Object.keys(scenes).map(name => `circle/${name}`)

/**
 * Takes the bare name, such as 'sports-1', and adds folder and extension itself. It does not check
 * that the scene exists.
 */
export const photographOf = (name: string) => `/schoolApp/images/circle/${name}.jpg`

/** The picture with this path below the pictures' root, if it is one of these. */
export function photograph(path: string): string | undefined {
  // A path that doesn't match leaves the name empty, and no scene has an empty name. Both
  // extensions lead to the same SVG markup, so a .jpg path gives no JPEG data.
  const [, name = ''] = /^circle\/([\w-]+)\.(?:jpg|svg)$/.exec(path) ?? []
  // Only the table's own keys count: a plain lookup of 'constructor' would find an inherited
  // member instead of nothing.
  return Object.hasOwn(scenes, name) ? svg(640, 480, scenes[name]) : undefined
}
