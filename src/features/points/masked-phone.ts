/** The first three and the last four digits; what is too short for that stays as it is. */
export function maskedPhone(telephone: string | null | undefined): string {
  return (telephone ?? '').replace(/^(.{3}).*(.{4})$/, '$1****$2')
}
