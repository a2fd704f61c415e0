/** Elements of a web page whose text nobody sees. */
export const hiddenElements: ReadonlySet<string> = new Set([
  'head',
  'title',
  'style',
  'script',
  'template',
  'noscript',
  'iframe',
  'object',
  'svg',
  'select',
  'textarea',
])

/** characters; longer values are pictures, and take long to look through */
const longestValue = 1000

/** The declarations of a `style` attribute, in lower case. */
export function readStyle(text = ''): ReadonlyMap<string, string> {
  const css = new Map<string, string>()
  for (const declaration of text.split(';')) {
    const colon = declaration.indexOf(':')
    if (colon < 0) continue
    const value = declaration.slice(colon + 1).trim()
    if (value.length > longestValue) continue
    css.set(declaration.slice(0, colon).trim().toLowerCase(), value.toLowerCase())
  }
  return css
}
