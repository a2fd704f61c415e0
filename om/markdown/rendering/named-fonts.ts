/** Lists of fonts that a piece may name. Browsers look through all fonts of the device for each name. */
const mostFonts = 20
/** characters of one list */
const longestNames = 200

/** The fonts that a piece of a text names. */
export class NamedFonts {
  readonly #names = new Set<string>()

  /** Leaves an element in the text's own font where the piece has named too many others. */
  bound(element: Element): void {
    if (element instanceof HTMLFontElement && !this.#admit(element.face)) element.face = ''
    if (!(element instanceof HTMLElement) || !element.hasAttribute('style')) return
    if (!this.#admit(element.style.fontFamily)) element.style.fontFamily = ''
  }

  /** Counts the names, if they are new. False for those that are too many. */
  #admit(names: string): boolean {
    if (!names || this.#names.has(names)) return true
    if (this.#names.size >= mostFonts || names.length > longestNames) return false
    this.#names.add(names)
    return true
  }
}
