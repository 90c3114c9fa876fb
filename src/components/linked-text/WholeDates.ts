import { type FunctionalComponent, h } from 'vue'

/** Plain text whose dates stay in one line: browsers break behind each hyphen. */
const WholeDates: FunctionalComponent<{ text: string }> = ({ text }) =>
  text
    .split(/(\d{4}-\d\d-\d\d)/)
    .map((part, index) => (index % 2 ? h('span', { style: 'white-space: nowrap' }, part) : part))
WholeDates.props = ['text']

export default WholeDates
