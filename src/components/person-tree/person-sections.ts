import type { Group, Marks } from './person-tree'

/** A person, or whatever else is picked; ids and the like stand beside these fields. */
export interface PersonEntry extends Marks {
  /** The first letters of the name's pinyin, for the search. */
  englishName?: string
  [field: string]: unknown
}

/** `select`: every entry is ticked; `fold`: its entries show. */
export interface PersonSection extends Marks {
  [field: string]: unknown
}

/** Which fields hold a section's title, an entry's name and a section's entries. */
interface PersonFields {
  sectionKey: string
  itemKey: string
  itemListKey: string
}

/** What the user ticked, in the order of the list. */
export function tickedEntries<T>(sections: PersonSection[], itemListKey = 'list'): T[] {
  const entries = sections.flatMap(section => (section[itemListKey] as PersonEntry[] | undefined) ?? [])
  return entries.filter(entry => entry?.select) as T[]
}

/**
 * The tree of a list of sections. Entries bring no id that all of them have: their place is their key.
 * An empty place in the service's list is nobody.
 */
export function sectionTree(sections: PersonSection[], fields: PersonFields): Group[] {
  const { sectionKey, itemKey, itemListKey } = fields
  return sections.map((section, index) => ({
    key: String(index),
    name: String(section[sectionKey] ?? ''),
    record: section,
    below: (section[itemListKey] as (PersonEntry | null)[] | undefined)?.flatMap((entry, position) =>
      entry ? { key: `${index}.${position}`, name: String(entry[itemKey] ?? ''), record: entry } : [],
    ),
  }))
}
