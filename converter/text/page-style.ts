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

/** The declarations of a `style` attribute, in lower case. */
export function readStyle(text = ''): ReadonlyMap<string, string> {
  const css = new Map<string, string>()
  for (const declaration of text.split(';')) {
    const colon = declaration.indexOf(':')
    if (colon < 0) continue
    css.set(
      declaration.slice(0, colon).trim().toLowerCase(),
      declaration
        .slice(colon + 1)
        .trim()
        .toLowerCase(),
    )
  }
  return css
}
