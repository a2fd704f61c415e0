/** What moves, blurs or mixes: browsers work on it with every frame, and a text can be read without. */
const effect =
  /^(?:-webkit-)?(?:animation|transition|(?:backdrop-)?filter|(?:text|box)-shadow|mask|(?:mix|background)-blend-mode|will-change|perspective|box-reflect|column-|offset-)/

/** Of a piece. Browsers look through all fonts of the device for each that it names. */
const mostFonts = 20
const longestNames = 200
const fonts = new Set<string>()

/** To be called before the elements of a piece. */
export function forgetFonts(): void {
  fonts.clear()
}

export function dropEffects(element: Element): void {
  if (element instanceof HTMLFontElement && !isFontLeft(element.face)) element.face = ''
  if (!(element instanceof HTMLElement) || !element.hasAttribute('style')) return
  const { style } = element
  for (const property of [...style]) if (effect.test(property)) style.removeProperty(property)
  if (!isFontLeft(style.fontFamily)) style.fontFamily = ''
}

function isFontLeft(names: string): boolean {
  if (!names || fonts.has(names)) return true
  if (fonts.size >= mostFonts || names.length > longestNames) return false
  fonts.add(names)
  return true
}
