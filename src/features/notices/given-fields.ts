/** Without the fields that say nothing; the service also writes "null" for them. */
export function givenFields(fields: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => isGiven(value)))
}

function isGiven(value: unknown): boolean {
  return Boolean(value) && value !== 'null' && value !== 'undefined'
}
