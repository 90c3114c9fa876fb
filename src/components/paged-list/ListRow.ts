import type { FunctionalComponent, VNodeChild } from 'vue'

interface Props {
  row: unknown
  index: number
  draw(given: { row: never; index: number }): VNodeChild
}

/**
 * A row of its own for Vue: one that can't be drawn leaves the others alone, and one that changes is
 * drawn again without them.
 */
const ListRow: FunctionalComponent<Props> = ({ row, index, draw }) => draw({ row: row as never, index })
ListRow.props = ['row', 'index', 'draw']

export default ListRow
