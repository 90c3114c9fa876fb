export interface TextQuestion {
  title?: string
  /** What stands in the field at first. */
  value?: string
  placeholder?: string
  /** For longer texts: the height of the field. */
  lines?: number
  confirm?: string
  /** Without it the dimmed area is the only way out. */
  cancel?: string
  /**
   * What the confirming button does; the dialog waits for it. `false` keeps the dialog open: an empty
   * text, a refusal by the service.
   */
  send(text: string): unknown
}
