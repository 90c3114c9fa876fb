/*
 * Draws shop goods as SVG from nothing but their address. goodsPictures writes the two addresses
 * of a thing, and goodsPicture takes one apart, looks up drawing and colour, and sets the drawing
 * on a 480 × 480 picture. The keys of the drawings serve as the words in the address and as the
 * Thing type, so a new drawing needs only a new key made of word characters. Within a drawing,
 * later shapes cover earlier ones, so their order matters.
 */
import { colours, gradient, svg, type Colour } from './drawings'

/**
 * Things that a shop sells, as they stand in its window: thing and colour give the address, as in
 * `/schoolApp/images/goods/bag-blue.svg`; `bag-blue-near` shows it closer.
 */
const address = /^goods\/(\w+)-(\w+)(-near)?\.(?:svg|png|jpg)$/

/**
 * The shades a drawing may use. Each drawing picks those it needs, and fixed colours in the paths
 * stay the same whatever colour is asked for.
 */
interface Ink {
  light: string
  deep: string
  button: string
  pale: string
}

/** On a ground of 200 × 200. */
const things = {
  // The sleeves retrace the corners of the white body, such as 72,34 and 18,92, so a change to the
  // outline has to be made in both paths.
  shirt: ({ light, deep }: Ink) =>
    `<path d="M72 34L34 52 18 92l26 12 8-14v76h96V90l8 14 26-12-16-40-38-18z" fill="#fff" stroke="${light}" stroke-width="2.5" stroke-linejoin="round"/>
    <path d="M72 34L34 52 18 92l26 12 12-30zM128 34l38 18 16 40-26 12-12-30z" fill="${light}"/>
    <path d="M72 34c8 20 48 20 56 0l10 5-30 31-8-8-8 8-30-31z" fill="${deep}"/>
    <path d="M100 66v44" stroke="${deep}" stroke-width="3"/><circle cx="128" cy="92" r="8" fill="${deep}"/>`,
  // The white band runs from x 52 to 148, exactly the width of the body, and so leaves the arms
  // alone.
  jacket: ({ light, deep, button }: Ink) =>
    `<path d="M70 30L38 46 18 136l24 8 10-42v68h96v-68l10 42 24-8-20-90-32-16z" fill="${deep}"/>
    <path d="M52 86h96v26H52z" fill="#fff"/><path d="M70 30c10 16 50 16 60 0l8 4-14 26H76L62 34z" fill="${button}"/>
    <path d="M100 56v114" stroke="#fff" stroke-width="4" stroke-dasharray="5 3"/>
    <path d="M62 134h24M114 134h24" stroke="${light}" stroke-width="5" stroke-linecap="round"/>`,
  // The legs part at 100,80. The side stripes and the middle seam start at y 42, where the
  // waistband ends.
  trousers: ({ light, deep, button }: Ink) =>
    `<path d="M58 26h84l14 146h-40l-16-92-16 92H44z" fill="${deep}"/><path d="M56 26h88l2 16H54z" fill="${button}"/>
    <path d="M62 42L50 172M138 42l12 130" stroke="#fff" stroke-width="7"/><path d="M100 42v34" stroke="${light}" stroke-width="3"/>`,
  // Handle and side pockets come first so that the body hides their inner ends: the left pocket
  // reaches x 52, while the body begins at 42.
  bag: ({ light, deep, button }: Ink) =>
    `<path d="M78 44c0-34 44-34 44 0" fill="none" stroke="${button}" stroke-width="9"/>
    <rect x="26" y="100" width="26" height="54" rx="12" fill="${button}"/><rect x="148" y="100" width="26" height="54" rx="12" fill="${button}"/>
    <path d="M42 92c0-70 116-70 116 0v68a14 14 0 0 1-14 14H56a14 14 0 0 1-14-14z" fill="${deep}"/>
    <rect x="58" y="104" width="84" height="56" rx="12" fill="${light}"/><path d="M66 122h68" stroke="#fff" stroke-width="4"/>
    <circle cx="100" cy="72" r="15" fill="#fff"/><path d="M100 61l3 8h8l-6 5 2 8-7-5-7 5 2-8-6-5h8z" fill="#ffb43c"/>`,
  // The front cover ends at y 148 and the back at 172, which leaves the strip of pages from 150 to
  // 166 in sight.
  book: ({ light, deep, button }: Ink) =>
    `<path d="M52 28h96a8 8 0 0 1 8 8v136H60a16 16 0 0 1-16-16V36a8 8 0 0 1 8-8z" fill="${button}"/>
    <path d="M58 150h98v16H60a8 8 0 0 1-2-16z" fill="#fffdf5"/><path d="M60 28h88a8 8 0 0 1 8 8v112H60z" fill="${deep}"/>
    <rect x="76" y="46" width="64" height="26" rx="4" fill="#fff"/><path d="M84 56h48M90 64h36" stroke="${deep}" stroke-width="4"/>
    <path d="M60 148l36-42 22 24 16-16 22 22v12z" fill="${light}"/><circle cx="130" cy="94" r="10" fill="#ffe08a"/>`,
  // Only the back cover is inside the turned group; it shows behind the upright front because it
  // is tilted by 8 degrees.
  notebook: ({ light, deep, button }: Ink) =>
    `<g transform="rotate(-8 100 100)"><rect x="56" y="26" width="102" height="144" rx="8" fill="${button}"/></g>
    <rect x="48" y="30" width="104" height="142" rx="8" fill="${light}"/><path d="M48 38a8 8 0 0 1 8-8h14v142H56a8 8 0 0 1-8-8z" fill="${deep}"/>
    <rect x="84" y="56" width="54" height="36" rx="4" fill="#fff"/><path d="M90 68h42M90 80h42" stroke="#c8ccd2" stroke-width="3"/>`,
  // One pencil shape is turned about 100,200 in steps of 12 degrees to make a fan, and the upright
  // one takes the asked colour. The cup follows last to cover the lower ends. Without join('') the
  // array would put commas into the markup.
  pencils: ({ light, deep, button }: Ink) =>
    `${[
      [-24, '#ef625c'],
      [-12, '#ffb43c'],
      [0, deep],
      [12, '#4b95f3'],
      [24, '#7867ee'],
    ]
      .map(
        ([turn, colour]) =>
          `<g transform="rotate(${turn} 100 200)"><path d="M92 60h16v80H92z" fill="${colour}"/><path d="M92 60l8-26 8 26z" fill="#f7d3b5"/><path d="M97 43l3-9 3 9z" fill="${colour}"/></g>`,
      )
      .join('')}
    <path d="M54 104h92l-8 62a8 8 0 0 1-8 7H70a8 8 0 0 1-8-7z" fill="${light}"/><path d="M52 100h96v14H52z" fill="${button}"/>`,
  // Both pencils end below y 72, where the case starts, so drawing the case after them makes them
  // stick out of it.
  case: ({ light, deep, button }: Ink) =>
    `<path d="M64 74l52-48 12 12-40 42z" fill="#ffb43c"/><path d="M112 84l34-50 12 8-30 46z" fill="#ef625c"/>
    <rect x="20" y="72" width="160" height="84" rx="26" fill="${deep}"/><path d="M34 94h132" stroke="#fff" stroke-width="5" stroke-dasharray="7 4"/>
    <path d="M160 94v22" stroke="${button}" stroke-width="7" stroke-linecap="round"/><circle cx="76" cy="126" r="12" fill="${light}"/><circle cx="110" cy="126" r="12" fill="#fff"/>`,
  // The half-transparent shine comes after the band so that it runs over bottle and band alike.
  bottle: ({ light, deep, button }: Ink) =>
    `<path d="M82 22h36v22H82z" fill="${button}"/><path d="M116 30h22a8 8 0 0 1 8 8v18" fill="none" stroke="${button}" stroke-width="7"/>
    <path d="M74 44h52l8 20v102a12 12 0 0 1-12 12H78a12 12 0 0 1-12-12V64z" fill="${light}"/><path d="M66 84h68v62H66z" fill="${deep}"/>
    <path d="M80 56v110" stroke="#fff" stroke-width="6" opacity=".5" stroke-linecap="round"/><circle cx="106" cy="114" r="14" fill="#fff"/>`,
  // The canopy covers the top of the stick. The light panel repeats the middle scallop between x
  // 64 and 136, so the two edges coincide.
  umbrella: ({ light, deep, button }: Ink) =>
    `<path d="M100 30v122c0 26 32 24 32 4" fill="none" stroke="#8a5a3c" stroke-width="8" stroke-linecap="round"/>
    <path d="M18 104C24 10 176 10 182 104c-14-14-36-14-46 0-12-14-60-14-72 0-10-14-32-14-46 0z" fill="${deep}"/>
    <path d="M64 104c2-40 18-66 36-74 18 8 34 34 36 74-12-14-60-14-72 0z" fill="${light}"/><path d="M100 18v14" stroke="${button}" stroke-width="7" stroke-linecap="round"/>`,
  // The straight seams end on the circle: its centre 100,102 and radius 70 give x 30 to 170 and y
  // 32 to 172.
  ball: ({ light, deep, button }: Ink) =>
    `<circle cx="100" cy="102" r="70" fill="${deep}"/><path d="M54 49a70 70 0 0 1 76-10c-50 2-82 44-84 106a70 70 0 0 1 8-96z" fill="${light}" opacity=".6"/>
    <path d="M30 102h140M100 32v140M52 52c34 24 34 76 0 100M148 52c-34 24-34 76 0 100" fill="none" stroke="${button}" stroke-width="5"/>`,
  // The rope ends at y 96 and the grips reach down to 100, so they cover both ends.
  rope: ({ light, deep, button }: Ink) =>
    `<path d="M56 96C20 200 120 190 100 120S180 200 146 96" fill="none" stroke="${light}" stroke-width="8"/>
    <rect x="44" y="30" width="24" height="70" rx="11" fill="${deep}"/><rect x="134" y="30" width="24" height="70" rx="11" fill="${deep}"/>
    <path d="M44 50h24M44 62h24M134 50h24M134 62h24" stroke="${button}" stroke-width="4"/>`,
  cap: ({ light, deep, button }: Ink) =>
    `<path d="M34 118c0-96 120-96 124 0z" fill="${deep}"/><path d="M96 46c-24 18-30 44-30 72h52c2-30-4-56-22-72z" fill="${light}"/>
    <path d="M26 118h134c18 4 30 14 32 26-50-12-112-12-166-8z" fill="${button}"/><circle cx="96" cy="46" r="7" fill="${button}"/>`,
  // The lid overlaps the top of the box by 8 units, and the latch comes last because it lies
  // across both.
  lunch: ({ light, deep, button }: Ink) =>
    `<path d="M26 84h148v66a16 16 0 0 1-16 16H42a16 16 0 0 1-16-16z" fill="${deep}"/><rect x="18" y="66" width="164" height="26" rx="10" fill="${light}"/>
    <path d="M62 66c0-40 76-40 76 0" fill="none" stroke="${button}" stroke-width="8"/><rect x="84" y="82" width="32" height="26" rx="6" fill="${button}"/>
    <path d="M48 134c12-16 26-16 38 0M114 134c12-16 26-16 38 0" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/>`,
  // The beam starts at 86,86, inside the shade, which is drawn later and hides that point.
  lamp: ({ light, deep, button }: Ink) =>
    `<path d="M86 86l-30 76h110z" fill="#fff3c4" opacity=".9"/><path d="M144 164V92L92 50" fill="none" stroke="${button}" stroke-width="9" stroke-linejoin="round"/>
    <path d="M50 92l28-56 44 24-22 42z" fill="${deep}"/><path d="M50 92l50 10" stroke="#ffe08a" stroke-width="8" stroke-linecap="round"/><rect x="108" y="160" width="72" height="14" rx="7" fill="${light}"/>`,
  // Leaves stay green in every colour; only the pot changes. Its rim starts at y 106 and hides the
  // foot of the stem at 116.
  plant: ({ light, deep, button }: Ink) =>
    `<path d="M100 116V64m0 30c-34 2-46-18-46-36 30 0 46 14 46 36zm0-20c2-30 20-42 44-42 0 24-16 42-44 42z" fill="#3fb865" stroke="#2f9e52" stroke-width="4"/>
    <path d="M56 116h88l-10 52a8 8 0 0 1-8 6H74a8 8 0 0 1-8-6z" fill="${deep}"/><rect x="48" y="106" width="104" height="20" rx="6" fill="${light}"/><circle cx="100" cy="148" r="9" fill="${button}"/>`,
  // Only the third dab of paint takes the asked colour, so the palette looks mixed in each one.
  paints: ({ light, deep, button }: Ink) =>
    `<path d="M104 30c50 0 80 32 80 68 0 30-26 32-44 30-16-2-22 10-14 20 10 14-2 24-22 24-50 0-88-30-88-72s38-70 88-70z" fill="#e5c195"/>
    <g><circle cx="62" cy="84" r="14" fill="#ef625c"/><circle cx="98" cy="60" r="14" fill="#ffb43c"/><circle cx="138" cy="72" r="14" fill="${deep}"/><circle cx="56" cy="122" r="14" fill="#7867ee"/></g>
    <path d="M176 24l-64 92" stroke="${button}" stroke-width="9" stroke-linecap="round"/><path d="M116 108l-16 28 26-20z" fill="${light}"/>`,
  // The sea is always blue, and the land carries the asked colour.
  globe: ({ light, deep, button }: Ink) =>
    `<path d="M138 26a72 72 0 0 1-86 110" fill="none" stroke="${button}" stroke-width="8" stroke-linecap="round"/><path d="M96 146v20" stroke="${button}" stroke-width="9"/>
    <circle cx="98" cy="82" r="54" fill="#6ab6ff"/><path d="M62 60c16-20 34-18 40-4s-14 14-12 26-22 18-30 4zM112 82c16-12 32-4 36 8-4 20-18 34-32 38-8-12-14-34-4-46z" fill="${deep}"/>
    <rect x="58" y="162" width="78" height="13" rx="6" fill="${light}"/>`,
} as const

export type Thing = keyof typeof things

/** A thing from afar and near. */
export const goodsPictures = (thing: Thing, colour: Colour) =>
  ['', '-near'].map(end => `/schoolApp/images/goods/${thing}-${colour}${end}.svg`)

export function goodsPicture(path: string): string | undefined {
  // An address that does not match leaves both words empty, and the next check turns them away. A
  // word cannot contain a hyphen, so "bag-blue-near" splits into bag, blue and -near.
  const [, thing = '', colour = '', near] = address.exec(path) ?? []
  // Own keys only: "constructor" fits the pattern too, and a plain lookup would find the inherited
  // function.
  if (!Object.hasOwn(things, thing) || !Object.hasOwn(colours, colour)) return undefined
  const ink = colours[colour as Colour]
  const drawn = things[thing as Thing](ink)
  // Transforms apply from right to left. From afar, the middle 100,100 is doubled to 200,200 and
  // moved to 240,218. Near, the middle first goes to the origin so that scaling and turning happen
  // around it, then to 240,248; the ground is then 500 units wide and runs over the edge of the
  // 480 picture.
  const place = near
    ? 'translate(240 248) rotate(-9) scale(2.5) translate(-100 -100)'
    : 'translate(40 18) scale(2)'
  return svg(
    480,
    480,
    `${gradient('#fff', ink.pale)}<rect width="480" height="480" fill="url(#g)"/>
    <circle cx="240" cy="220" r="190" fill="#fff" opacity=".7"/>${near ? '' : `<ellipse cx="240" cy="376" rx="150" ry="16" fill="${ink.ink}" opacity=".12"/>`}
    <g transform="${place}">${drawn}</g>`,
  )
}
