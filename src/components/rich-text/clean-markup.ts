import createPurifier from 'dompurify'

const elements = [
  ...['p', 'div', 'span', 'br', 'hr', 'blockquote', 'pre', 'section', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6'],
  ...['b', 'strong', 'i', 'em', 'u', 's', 'del', 'sub', 'sup', 'small', 'font', 'a', 'img'],
  ...['ul', 'ol', 'li', 'table', 'caption', 'colgroup', 'col', 'thead', 'tbody', 'tfoot', 'tr', 'th', 'td'],
]
const plain = ['style', 'alt', 'align', 'color', 'size', 'width', 'height', 'colspan', 'rowspan']
const addresses = ['href', 'src']

/** How text and pictures look, not where they lie: markup must not cover the page or fetch anything. */
const looks =
  /^(color|background-color|font(-.+)?|text-(align|decoration|indent)(-.+)?|line-height|letter-spacing|white-space|vertical-align|(min-|max-)?(width|height)|(margin|padding|border)(-.+)?)$/

const purifier = createPurifier(window)
purifier.addHook('afterSanitizeAttributes', element => {
  if (element instanceof HTMLElement) keepLooks(element)
  if (element instanceof HTMLAnchorElement) {
    element.target = '_blank'
    element.rel = 'noopener noreferrer'
  }
})

function keepLooks({ style }: HTMLElement): void {
  for (const name of [...style]) {
    const value = style.getPropertyValue(name)
    if (!looks.test(name) || /url\(|^-/i.test(value)) style.removeProperty(name)
  }
}

/** Leaves of the service's markup what a text is made of. */
export function cleanMarkup(markup: string): string {
  return purifier.sanitize(markup, {
    ALLOWED_TAGS: elements,
    ALLOWED_ATTR: [...plain, ...addresses],
    ADD_URI_SAFE_ATTR: plain,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    ALLOWED_URI_REGEXP: /^(https?:|tel:|mailto:|\/|data:image\/(png|jpe?g|gif|webp);)/i,
  })
}
