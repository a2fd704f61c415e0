import { firstOwnFormat } from '../../xlsx/styles/first-own-format.ts'
import { makeOwnFormat } from '../../xlsx/styles/make-own-format.ts'
import { reservedFills } from '../../xlsx/styles/reserved-fills.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { CellFonts, usualCellStyle } from './cell-fonts.ts'
import { makeAlignment, makeCellBorders, makeFill } from './cell-look.ts'
import { writeFormatCode } from './format-code.ts'

interface CellLook {
  /** of its style */
  readonly name: string
  readonly formatCode: string
}

/** Numbers the looks of cells, in the order in which they are met, and writes the part that describes them. */
export class CellFormats {
  readonly #styles: OdfStyles
  readonly #looks: CellLook[] = []
  /** by the usual format and the style's name */
  readonly #numbers = new Map<string, number>()
  /** the numbers of styles that conditional formats put over cells, by name */
  readonly #overlays = new Map<string, number>()
  /** what `isSeen` found, by style */
  readonly #seen = new Map<string, boolean>()
  readonly fonts: CellFonts

  constructor(styles: OdfStyles) {
    this.#styles = styles
    this.fonts = new CellFonts(styles)
    // Cells that name no style have the first look.
    this.numberOf(undefined)
  }

  /**
   * `usualFormat` is for values whose style has no number format. A style that has one gets the same number with any
   * usual format.
   */
  numberOf(style: string | undefined, usualFormat = ''): number {
    const name = style ?? usualCellStyle
    const key = `${usualFormat} ${name}`
    const known = this.#numbers.get(key)
    if (known !== undefined) return known
    const own = this.#writeFormatCode(name)
    const hasOwn = !/^(?:General)?$/.test(own)
    const number =
      hasOwn && usualFormat !== ''
        ? this.numberOf(style)
        : this.#looks.push({ name, formatCode: hasOwn ? own : usualFormat || own }) - 1
    this.#numbers.set(key, number)
    return number
  }

  /**
   * Whether an empty cell of the style has to be written to be seen. Without a style it hasn't: what that looks like is the
   * first look, which is also that of cells that aren't written.
   */
  isSeen(style: string | undefined): boolean {
    if (style === undefined) return false
    let isSeen = this.#seen.get(style)
    if (isSeen === undefined) {
      const properties = this.#styles.propertiesOf('table-cell', style)
      isSeen = [...properties].some(
        ([name, value]) =>
          (/^(?:fo:border|style:diagonal)(?:-|$)/.test(name) && value !== 'none') ||
          (name === 'fo:background-color' && value !== 'transparent'),
      )
      this.#seen.set(style, isSeen)
    }
    return isSeen
  }

  #writeFormatCode(name: string): string {
    return writeFormatCode(
      this.#styles.attributeOf('table-cell', name, 'style:data-style-name'),
      this.#styles,
    )
  }

  /** The number of a style among those that conditional formats put over cells. A new one joins them. */
  overlayOf(style: string): number {
    const known = this.#overlays.get(style)
    if (known !== undefined) return known
    this.#overlays.set(style, this.#overlays.size)
    return this.#overlays.size - 1
  }

  /** For all looks that were numbered so far. */
  makePart(): XmlElement {
    const looks = this.#looks.map(({ name, formatCode }) => ({
      formatCode,
      properties: this.#styles.propertiesOf('table-cell', name),
    }))
    const list = (name: string, parts: readonly XmlElement[]) => makeElement(name, {}, parts)
    const makeAll = (make: (properties: Properties) => XmlElement) =>
      looks.map(({ properties }) => make(properties))
    return makeElement('s:styleSheet', {}, [
      list(
        's:numFmts',
        looks.map(({ formatCode }, index) =>
          makeElement('s:numFmt', { numFmtId: firstOwnFormat + index, formatCode }),
        ),
      ),
      list(
        's:fonts',
        this.#looks.map(({ name }) => this.fonts.write(name)),
      ),
      list('s:fills', [...reservedFills, ...makeAll(makeFill)]),
      list('s:borders', makeAll(makeCellBorders)),
      list(
        's:cellXfs',
        looks.map(({ properties }, index) => makeOwnFormat(index, makeAlignment(properties))),
      ),
      list(
        's:dxfs',
        Array.from(this.#overlays.keys(), name => this.#makeOverlay(name)),
      ),
    ])
  }

  /** Only what the style and its parents change: the rest is the cell's. */
  #makeOverlay(name: string): XmlElement {
    const changes = this.#styles.changesOf('table-cell', name)
    const fill = changes.has('fo:background-color') ? makeFill(changes) : undefined
    return makeElement('s:dxf', {}, [this.fonts.writeChanges(changes), fill])
  }
}
