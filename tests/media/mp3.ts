/** What the frames of an mp3 file say about it; fails where one does not follow on the other. */
export function readMp3(bytes: Uint8Array) {
  const rates = [22_050, 24_000, 16_000]
  const bitRates = [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160]
  const kinds = new Set<string>()
  let seconds = 0
  for (let at = 0; at < bytes.length;) {
    const [first = 0, second = 0, third = 0, fourth = 0] = bytes.subarray(at, at + 4)
    // Eleven ones, then "version 2, layer III".
    if (first !== 0xff || (second & 0xfe) !== 0xf2) throw new Error(`No frame at ${at} of ${bytes.length}`)
    const bitRate = bitRates[third >> 4]! * 1000
    const rate = rates[(third >> 2) & 3]!
    kinds.add(`${rate} Hz, ${bitRate} bit/s, ${fourth >> 6 === 3 ? 'mono' : 'stereo'}`)
    seconds += 576 / rate
    at += Math.floor((72 * bitRate) / rate) + ((third >> 1) & 1)
  }
  return { kinds: [...kinds], seconds }
}
