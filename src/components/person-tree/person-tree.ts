/**
 * Trees of people: groups that open, and in them whoever can be chosen. Ticks and open groups are sets
 * of keys: a search result, a class that is loaded later and the next visit of a page agree on them.
 * `<PersonPicker>` draws a tree.
 */
export interface Person {
  /** Tells it from all others in the tree. */
  key: string
  name: string
  /** What came from the service, for those who hand it on with its marks. */
  record?: Marks
}

export interface Group extends Person {
  /** Absent until it is known who stands below. */
  below: TreeNode[] | undefined
  /**
   * Asked when the group opens and nobody knows who stands below. Rejects with the text to show; what
   * gives nothing is asked again at the next tap.
   */
  load?(): Promise<TreeNode[] | undefined>
  /** Can't be ticked as a whole. */
  untickable?: boolean
}

export type TreeNode = Person | Group
export type Keys = ReadonlySet<string>

/** As the service's records and the pages that pass them on know ticks and open groups. */
export interface Marks {
  select?: boolean
  fold?: boolean
}

export function isGroup(node: TreeNode): node is Group {
  return 'below' in node
}

/** Whoever bears a node's tick: the people in it, and groups of which nobody is known. */
export function bearers(node: TreeNode): TreeNode[] {
  return isGroup(node) && node.below?.length ? node.below.flatMap(bearers) : [node]
}

/** A group is ticked exactly when all below it are. */
export function tickOf(node: TreeNode, ticked: Keys): boolean | 'mixed' {
  if (!isGroup(node) || !node.below?.length) return ticked.has(node.key)
  const [first, ...others] = new Set(node.below.map(one => tickOf(one, ticked)))
  return others.length ? 'mixed' : first!
}

/** Ticks or unticks all that is known below; where only some are ticked, it ticks the others. */
export function toggle(node: TreeNode, ticked: Keys): Keys {
  const next = new Set(ticked)
  const wanted = tickOf(node, ticked) !== true
  for (const { key } of bearers(node)) {
    if (wanted) next.add(key)
    else next.delete(key)
  }
  return next
}

/** Those who have just been loaded take their group's tick; whoever was ticked before stays so. */
export function handDown(group: Group, ticked: Keys): Keys {
  if (!group.below?.length || !ticked.has(group.key)) return ticked
  const next = new Set([...ticked, ...bearers(group).map(({ key }) => key)])
  next.delete(group.key)
  return next
}

/** The groups with somebody who fits, and only these people in them. */
export function narrowed(nodes: TreeNode[], fits: (person: Person) => boolean): TreeNode[] {
  return nodes.flatMap<TreeNode>(node => {
    if (!isGroup(node)) return fits(node) ? node : []
    const below = narrowed(node.below ?? [], fits)
    return below.length ? { ...node, below } : []
  })
}

export function readMarks(nodes: TreeNode[]): { ticked: Keys; open: Keys } {
  const keysOf = (found: TreeNode[]) => new Set(found.map(({ key }) => key))
  return {
    ticked: keysOf(nodes.flatMap(bearers).filter(({ record }) => record?.select)),
    open: keysOf(groupsIn(nodes).filter(({ record }) => record?.fold)),
  }
}

export function writeMarks(nodes: TreeNode[], ticked: Keys, open: Keys): void {
  for (const node of nodes) {
    if (node.record) node.record.select = tickOf(node, ticked) === true
    if (!isGroup(node)) continue
    if (node.record) node.record.fold = open.has(node.key)
    writeMarks(node.below ?? [], ticked, open)
  }
}

export function groupsIn(nodes: TreeNode[]): Group[] {
  return nodes.filter(isGroup).flatMap(group => [group, ...groupsIn(group.below ?? [])])
}
