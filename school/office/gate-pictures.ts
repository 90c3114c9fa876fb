/*
 * Builds the addresses of gate pictures and draws the picture for such an address. Nothing is
 * stored: child, adult, direction and time are all read back out of the address, so gatePictureOf
 * and the pattern must change together. The result is drawn markup, although the address ends in
 * .jpg.
 */
import { readFileSync } from 'node:fs'
import { gradient, svg } from './drawings'

/** What a gate camera saw, drawn when somebody looks at it: `gate/girl-woman-in-20260901074210.jpg`. */
const address = /^gate\/(girl|boy)(?:-(man|woman))?-(in|out)-(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)\.jpg$/

type Child = 'girl' | 'boy'
type Adult = 'man' | 'woman'

/**
 * The time must hold 14 digits once the rest is dropped, as "2026-09-01 07:42:10" becomes
 * 20260901074210; the pattern refuses a shorter one. gatePicture expects the address from "gate/"
 * on, without the part before it.
 */
export const gatePictureOf = (child: Child | `${Child}-${Adult}`, way: 'in' | 'out', time: string) =>
  `/schoolApp/images/gate/${child}-${way}-${time.replace(/\D/g, '')}.jpg`

export function gatePicture(path: string): string | undefined {
  const found = address.exec(path)
  if (!found) return undefined
  // Without an adult that group is undefined, and the child is then drawn larger and further to
  // the left.
  const [, child, adult, way, year, month, day, hour, minute, second] = found
  const arrives = way === 'in'
  const [sky, horizon] = arrives ? ['#a9dcf5', '#fdf0d5'] : ['#8fc6ee', '#ffdcb5']
  return svg(
    640,
    480,
    `${gradient(sky, horizon)}
    <rect width="640" height="480" fill="url(#g)"/>
    <circle cx="${arrives ? 108 : 540}" cy="120" r="38" fill="#fff3c4"/>
    <path d="M0 250h640v230H0z" fill="#d9e5dc"/>
    <path d="M0 236c90-44 180-40 260-16s250 18 380-20v90H0z" fill="#8fcfae"/>
    <path d="M196 150h248v150H196z" fill="#fffaf0"/><path d="M178 154l142-62 142 62z" fill="#ff9a76"/>
    <g fill="#9ad7f5"><rect x="222" y="180" width="40" height="38" rx="5"/><rect x="378" y="180" width="40" height="38" rx="5"/></g>
    <path d="M250 300h140l90 180H160z" fill="#eef0ee"/>
    <g fill="#0bb58e"><rect x="70" y="190" width="58" height="230" rx="8"/><rect x="512" y="190" width="58" height="230" rx="8"/></g>
    <g fill="#078f6e"><rect x="60" y="176" width="78" height="26" rx="8"/><rect x="502" y="176" width="78" height="26" rx="8"/></g>
    ${adult ? `<svg x="120" y="110" width="370" height="370" viewBox="0 0 120 120">${figure(adult as Adult)}</svg>` : ''}
    <svg ${adult ? 'x="310" y="240" width="240" height="240"' : 'x="155" y="150" width="330" height="330"'} viewBox="0 0 120 120">${figure(child as Child)}</svg>
    <g fill="#fff" stroke="#1c2b33" stroke-opacity=".55" stroke-width="4" paint-order="stroke" font-family="monospace" font-size="24" font-weight="700">
      <text x="20" y="38">${year}-${month}-${day} ${hour}:${minute}:${second}</text>
      <text x="620" y="460" text-anchor="end">${arrives ? 'IN' : 'OUT'} 01</text>
    </g>`,
  )
}

/** Somebody out of the portraits, without the photographer's backdrop. */
function figure(person: Child | Adult): string {
  // The name comes from the pattern's groups, so it is one of girl, boy, man and woman.
  const portrait = readFileSync(new URL(`../pictures/people/${person}.svg`, import.meta.url), 'utf8')
  // Takes off the outer svg tags and the full-size rect, leaving shapes that fit the caller's own
  // 120 × 120 viewBox. The g flag is needed to remove all three rather than the first alone.
  return portrait.replace(/^<svg[^>]*>|<rect width="120" height="120"[^>]*>|<\/svg>\s*$/g, '')
}
