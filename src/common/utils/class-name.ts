/** "三年级1班"; either part may be missing. */
export const classNameOf = (place: { gradeName?: string | null; className?: string | null }) =>
  [place.gradeName, place.className].join('')
