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

/** Quotes may hold semicolons; one without an end is a sign like others. */
const declarations = /(?:[^;"']+|"[^"]*"|'[^']*'|["'])+/g

/** The declarations of a `style` attribute, in lower case but for number formats. */
export function readStyle(text = ''): ReadonlyMap<string, string> {
  const css = new Map<string, string>()
  for (const [declaration] of text.matchAll(declarations)) {
    const colon = declaration.indexOf(':')
    if (colon < 0) continue
    const name = declaration.slice(0, colon).trim().toLowerCase()
    const value = declaration.slice(colon + 1).trim()
    if (value.length > longestValue) continue
    css.set(name, name === 'mso-number-format' ? value : value.toLowerCase())
  }
  return css
}
