import { initials } from '@/platform/text'

/** A person, or whatever else is picked; ids and the like stand beside these fields. */
export interface PersonEntry {
  select?: boolean
  /** The first letters of the name's pinyin, for the search. */
  englishName?: string
  [field: string]: unknown
}

export interface PersonSection {
  /** Every entry is ticked. */
  select?: boolean
  /** Open: its entries show. */
  fold?: boolean
  [field: string]: unknown
}

/** Which fields hold a section's title, an entry's name and a section's entries. */
export interface PersonFields {
  sectionKey: string
  itemKey: string
  itemListKey: string
}

/** What the user ticked, in the order of the list. */
export function tickedEntries<T>(sections: PersonSection[], itemListKey = 'list'): T[] {
  const entries = sections.flatMap(section => (section[itemListKey] as PersonEntry[] | undefined) ?? [])
  return entries.filter(entry => entry.select) as T[]
}

/**
 * The rules of a list of sections: what a tick reaches, what a search finds. It changes the records
 * that it was given, and tells nobody: whoever draws them does that.
 */
export class PersonTree {
  /** Search results are copies of their sections; the entries in them are the entries themselves. */
  readonly #whole = new WeakMap<PersonSection, PersonSection>()

  constructor(
    readonly sections: PersonSection[],
    readonly fields: PersonFields,
  ) {}

  title(section: PersonSection): string {
    return String(section[this.fields.sectionKey] ?? '')
  }

  name(entry: PersonEntry): string {
    return String(entry[this.fields.itemKey] ?? '')
  }

  entries(section: PersonSection): PersonEntry[] | undefined {
    return section[this.fields.itemListKey] as PersonEntry[] | undefined
  }

  /** The section's place in the whole list, also for one of a search result. */
  position(section: PersonSection): number {
    return this.sections.indexOf(this.#whole.get(section) ?? section)
  }

  /** The search needs it. */
  async readNames(): Promise<void> {
    const entries = this.sections.flatMap(section => this.entries(section) ?? [])
    await Promise.all(entries.map(entry => this.#readName(entry)))
  }

  /** The sections with an entry whose initials hold the text, open, with these entries alone. */
  search(text: string): PersonSection[] {
    if (!text) return this.sections
    return this.sections.flatMap(section => {
      const found = this.entries(section)?.filter(entry => entry.englishName?.includes(text))
      if (!found?.length) return []
      const copy = { ...section, fold: true, [this.fields.itemListKey]: found }
      this.#whole.set(copy, section)
      return copy
    })
  }

  tickSection(section: PersonSection): void {
    section.select = !section.select
    for (const entry of this.entries(section) ?? []) entry.select = section.select
    this.#settleWhole(section)
  }

  tickEntry(section: PersonSection, entry: PersonEntry): void {
    entry.select = !entry.select
    section.select = this.#allTicked(section)
    this.#settleWhole(section)
  }

  async #readName(entry: PersonEntry): Promise<void> {
    const name = this.name(entry).trim()
    if (name) entry.englishName = await initials(name)
  }

  #settleWhole(copy: PersonSection): void {
    const whole = this.#whole.get(copy)
    if (whole) whole.select = this.#allTicked(whole)
  }

  #allTicked(section: PersonSection): boolean {
    return Boolean(this.entries(section)?.every(entry => entry.select))
  }
}
