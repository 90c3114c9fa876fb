/** What children reach with their points, five levels each. */
const bands = [
  { name: 'moon', above: 4, to: 24 },
  { name: 'sun', above: 24, to: 144 },
  { name: 'crown', above: 144, to: 864 },
]

/** "moon2": what a child has reached with all its points; nothing for less than none. */
export function badgeName(total: number): string | undefined {
  if (total > 864) return 'crown4'
  if (total >= 0 && total <= 4) return `star${Math.trunc(total)}`
  const band = bands.find(({ above, to }) => total >= above + 1 && total <= to)
  return band && `${band.name}${Math.abs(Math.trunc((total - band.above) / band.above - 1))}`
}
