/** Opens the phone's dialler with this number; the user places the call. */
export function call(number: string): void {
  // Codes with "#" would be carried out by some phones, not dialled.
  location.href = `tel:${number.replace(/[^\d+*,;]/g, '')}`
}
