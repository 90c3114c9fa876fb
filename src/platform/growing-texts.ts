/**
 * A field that grows with its text collapses for a moment while it is measured. The page, shorter
 * meanwhile, would throw the user back, and the tap that left the field would miss. So its row keeps its
 * height until the field has the new one.
 */
export function steadyGrowingTexts(): void {
  for (const change of ['focus', 'blur', 'input']) addEventListener(change, holdRow, true)
}

function holdRow({ target }: Event): void {
  const row = target instanceof HTMLTextAreaElement && target.parentElement
  if (!row) return
  row.style.minHeight = `${row.offsetHeight}px`
  setTimeout(() => (row.style.minHeight = ''))
}
