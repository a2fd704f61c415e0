import { attempt } from '../attempt.ts'
import { type BinaryView, nothing } from '../container/binary-view.ts'
import { elements, type XmlElement } from '../xml/xml-element.ts'
import { readCharacterFormat } from './character-format.ts'
import type { DocumentHead } from './document-head.ts'
import { fontIn } from './font-names.ts'
import { directionIn, readParagraphProperties } from './paragraph-format.ts'
import { readStoredStyles, type StoredStyle } from './stored-styles.ts'

/** Where the head of the styles has the numbers of the fonts for text without any, by script */
export const generalFonts = { latin: 12, eastAsian: 14, others: 16 } as const

/**
 * The styles of a document, by number. Each builds on another one, so what holds for it may be said there. Chains that
 * lead back to themselves end where they began.
 */
export class Styles {
  readonly stored: readonly (StoredStyle | undefined)[]
  /** what holds for text without any style, see `generalFonts` */
  readonly #general: BinaryView
  /** the names of all fonts, by number */
  readonly fonts: readonly string[]
  readonly #toggles = new Map<number, ReadonlySet<string>>()
  readonly #directions = new Map<number, boolean>()

  constructor(head: DocumentHead, fonts: readonly string[]) {
    const table = head.table('styles')
    const general = attempt('The styles', () => table.part(2, table.u16(0))) ?? nothing
    this.#general = general
    this.stored = general.length >= 4 ? readStoredStyles(table, general, head) : []
    this.fonts = fonts
  }

  /** What the style itself says of characters (`w:rPr`). */
  charactersOf(style: StoredStyle): XmlElement {
    // It may say of a toggle only that it is the opposite of what the style has that it builds on.
    const isOn = (toggle: string) => this.isOn(style.base, toggle)
    return readCharacterFormat(characterLists(style), { fonts: this.fonts, isOn }).properties
  }

  /** What the style itself says of paragraphs: the children of `w:pPr`. */
  paragraphsOf(style: StoredStyle): XmlElement[] {
    return paragraphProperties(style, this.runsLeft(style.base))
  }

  /** Whether text in the style has this on, such as `w:b`. */
  isOn(style: number, toggle: string): boolean {
    return this.#togglesOf(style).has(toggle)
  }

  #togglesOf(index: number): ReadonlySet<string> {
    const known = this.#toggles.get(index)
    if (known) return known
    const on = new Set<string>()
    this.#toggles.set(index, on)
    const style = this.stored[index]
    if (!style) return on
    for (const toggle of this.#togglesOf(style.base)) on.add(toggle)
    for (const { name, attributes } of elements(this.charactersOf(style))) {
      if (attributes['w:val'] === '1') on.add(name)
      else on.delete(name)
    }
    return on
  }

  /** Whether paragraphs in the style are written from right to left. */
  runsLeft(index: number): boolean {
    const known = this.#directions.get(index)
    if (known !== undefined) return known
    this.#directions.set(index, false)
    const style = this.stored[index]
    if (!style) return false
    const runsLeft = directionIn(paragraphProperties(style, false)) ?? this.runsLeft(style.base)
    this.#directions.set(index, runsLeft)
    return runsLeft
  }

  /** The number of the font that text in the style has, if the file says one. */
  fontOf(index: number): number | undefined {
    const chain = new Set<StoredStyle>()
    let style = this.stored[index]
    while (style && !chain.has(style)) {
      const [font] = characterLists(style).map(fontIn)
      if (font !== undefined) return font
      chain.add(style)
      style = this.stored[style.base]
    }
    return this.generalFont(generalFonts.latin)
  }

  /** The number of the font at this place of `generalFonts`. Older files end before it. */
  generalFont(place: number): number | undefined {
    return place + 2 <= this.#general.length ? this.#general.u16(place) : undefined
  }
}

function characterLists({ kind, formats }: StoredStyle): BinaryView[] {
  const list = kind === 'paragraph' ? formats[1] : kind === 'character' ? formats[0] : undefined
  return list ? [list] : []
}

/** `runsLeft` holds for the style that it builds on. */
function paragraphProperties({ kind, formats }: StoredStyle, runsLeft: boolean): XmlElement[] {
  const list = kind === 'paragraph' || kind === 'numbering' ? formats[0] : undefined
  // Before the modifiers stands the style's own number.
  return list && list.length > 2 ? readParagraphProperties(list.from(2), runsLeft) : []
}
