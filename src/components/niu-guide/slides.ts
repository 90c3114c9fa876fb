/*
 * Describes the four slides of a guide as plain data for `NiuGuide`. Every element carries its
 * final place in `cStyle` and its starting point in `beforeStyle`, which `entering` works out from
 * a direction. `slides` puts them together anew on each call, so callers don't share element
 * objects.
 */
import type { StyleValue } from 'vue'
import { urlSettings } from '@/common/api/url-settings'
import type { GuideElement } from '@/components/niu-guide/NiuGuide.vue'

/** From where an element comes, in 750ths of the window: to the right and down. */
type From = [right: number, down: number]

const above: From = [0, -300]
const below: From = [0, 300]
/**
 * 800 is more than the window's 750, so an element that starts there is wholly beyond the side
 * edge.
 */
const topLeft: From = [-800, -800]
const topRight: From = [800, -800]
const bottomLeft: From = [-800, 800]
const bottomRight: From = [800, 800]

/**
 * A shift by transform leaves `top` and `left` to the final place. `topRight` becomes 800 and -800
 * times `--rpx`, which therefore has to be a length.
 */
const entering = ([right, down]: From): StyleValue => ({
  opacity: 0,
  transform: `translate(calc(${right} * var(--rpx)), calc(${down} * var(--rpx)))`,
})

function picture(file: string, from: From, place: StyleValue): GuideElement {
  return {
    type: 'image',
    anim: true,
    props: { src: `${urlSettings.imageUrl}/images/${file}.png` },
    cStyle: [{ position: 'absolute' }, place],
    beforeStyle: entering(from),
  }
}

/** Two pictures of this size lie over each other: a landscape, and what stands in it. */
const scene: StyleValue = { top: '6%', left: 0, width: '100%', height: '50%' }

/**
 * Left and right at 0 stretch the line over the full width; without that `textAlign` would have
 * nothing to centre it in.
 */
function line(text: string, from: From, style: StyleValue): GuideElement {
  const place: StyleValue = { position: 'absolute', right: 0, left: 0, textAlign: 'center' }
  return { type: 'block', anim: true, text, cStyle: [place, style], beforeStyle: entering(from) }
}

const words = (title: string, subtitle: string) => [
  line(title, topLeft, { top: '62%', fontSize: '24px', fontWeight: 500 }),
  line(subtitle, bottomLeft, { top: '71%', color: '#999', fontSize: '15px' }),
]

/**
 * With a width of 22%, faces at 4%, 39% and 74% leave gaps of 13% and a margin of 4% on both
 * sides.
 */
const face = (left: string, from: From) => picture('face', from, { top: '4%', left, width: '22%' })

/**
 * The last slide has a button in place of the words: a picture that also gets a text and, in
 * `click`, the name of an action rather than a function.
 */
export const slides = (): GuideElement[][] => [
  [
    picture('bar', above, scene),
    picture('left', topLeft, { top: '36%', left: '-4%', width: '22%' }),
    picture('right', topRight, { top: '4%', right: '-4%', width: '22%' }),
    ...words('海量习题 大升级', '详细解析 急速提升'),
  ],
  [
    picture('allbar', above, scene),
    picture('benzi', below, scene),
    ...words('每日记录 日日成长', '记录孩子的成长轨迹'),
  ],
  [
    picture('allbar', above, scene),
    face('4%', topLeft),
    face('39%', [0, -800]),
    face('74%', topRight),
    picture('gate', below, scene),
    ...words('在校情况 出入安全', '实时更新 孩子是否出入校'),
  ],
  [
    picture('allbar', above, scene),
    picture('greenstar', topLeft, { top: '5%', left: 0, width: '14%' }),
    picture('star', bottomRight, { top: '50%', right: '2%', width: '14%' }),
    picture('earth', below, scene),
    {
      ...picture('button', [0, 800], { top: '66%', left: '25%', width: '50%' }),
      text: '立即体验',
      click: 'checkToWhere',
    },
  ],
]
