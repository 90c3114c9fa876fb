const address = /((?:https?|ftp):\/\/[a-z\d.-]+\.[a-z]{2,}(?::\d+)?(?:\/[a-z\d@.\-~!#$%^&;*+?:_/=<>]*)?)/i

/** Plain text and web addresses in turn, beginning with text; lines end in "\n", however they were written. */
export function splitAtAddresses(text: string): string[] {
  return text.replace(/\r\n?/g, '\n').split(address)
}
