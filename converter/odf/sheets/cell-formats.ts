import { isBoldWeight } from '../../is-bold-weight.ts'
import { measureDigit } from '../../xlsx/sheets/digit-width.ts'
import { firstOwnFormat } from '../../xlsx/styles/first-own-format.ts'
import { reservedFills } from '../../xlsx/styles/reserved-fills.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { automaticColor } from '../automatic-color.ts'
import { fontOf } from '../font-of.ts'
import { readColor, readPt } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'
import { isSlanted } from '../slanted.ts'
import { isStruck } from '../struck.ts'
import { readTextPosition } from '../text-position.ts'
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
  #digitWidth: number | undefined

  constructor(styles: OdfStyles) {
    this.#styles = styles
    // Cells that name no style have the first look.
    this.numberOf(undefined)
  }

  /**
   * `usualFormat` is for values whose style has no number format. A style that has one gets the same number with any
   * usual format.
   */
  numberOf(style: string | undefined, usualFormat = ''): number {
    const name = style ?? 'Default'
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

  /** Whether an empty cell of the style shows anything. Without a style it counts as unseen, whatever `Default` says. */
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

  /** pt of its letters */
  sizeOf(style: string | undefined): number {
    return this.#fontOf(this.#styles.propertiesOf('table-cell', style ?? 'Default')).sz
  }

  /** How much of the length of its texts counts as height: 1 for those that run up or down. */
  steepnessOf(style: string | undefined): number {
    const angle = this.#styles
      .propertiesOf('table-cell', style ?? 'Default')
      .get('style:rotation-angle')
    return Math.abs(Math.sin((Number.parseFloat(angle ?? '0') * Math.PI) / 180)) || 0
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

  /** px of a digit in the font that cells usually have: columns are as wide as so many of them. */
  get digitWidth(): number {
    this.#digitWidth ??= measureDigit(
      this.#fontOf(this.#styles.propertiesOf('table-cell', 'Default')),
    )
    return this.#digitWidth
  }

  /** The font of a part of a cell's text, which has these styles, the inner ones last. */
  fontOfRun(cellStyle: string | undefined, textStyles: readonly string[]): XmlElement {
    const cell = this.#styles.propertiesOf('table-cell', cellStyle ?? 'Default')
    const look = textStyles.reduce<Properties>(
      (below, name) => overlay(below, this.#styles.changesOf('text', name)),
      cell,
    )
    return this.#makeFont(look, readAutomaticColor(cell))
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
        makeAll(properties => this.#makeFont(properties, readAutomaticColor(properties))),
      ),
      list('s:fills', [...reservedFills, ...makeAll(makeFill)]),
      list('s:borders', makeAll(makeCellBorders)),
      list(
        's:cellXfs',
        looks.map(({ properties }, index) => makeFormat(properties, index)),
      ),
      list(
        's:dxfs',
        Array.from(this.#overlays.keys(), name => this.#makeOverlay(name)),
      ),
    ])
  }

  /** Only what the style and its parents change: the rest is the cell's, as are font and size in modern files. */
  #makeOverlay(name: string): XmlElement {
    const changes = this.#styles.changesOf('table-cell', name)
    const font = this.#makeFont(changes)
    const own = elements(font).filter(({ name }) => name !== 's:sz' && name !== 's:name')
    const fill = changes.has('fo:background-color') ? makeFill(changes) : undefined
    return makeElement('s:dxf', {}, [makeElement('s:font', {}, own), fill])
  }

  #fontOf(properties: Properties): { readonly n: string; readonly sz: number } {
    return {
      n: fontOf('', properties, this.#styles) || 'Arial',
      sz: readPt(properties.get('fo:font-size')) ?? 10,
    }
  }

  #makeFont(properties: Properties, automatic?: string): XmlElement {
    const get = (name: string) => properties.get(name)
    const { n, sz } = this.#fontOf(properties)
    const flag = (element: string, isOn: boolean) => (isOn ? makeElement(element) : undefined)
    const hasLine = (style: string | undefined) => style !== undefined && style !== 'none'
    const color = readColor(get('fo:color')) ?? automatic
    const { raise } = readTextPosition(get('style:text-position'))
    return makeElement('s:font', {}, [
      flag('s:b', isBoldWeight(get('fo:font-weight'))),
      flag('s:i', isSlanted(properties)),
      flag('s:strike', isStruck(properties)),
      flag('s:u', hasLine(get('style:text-underline-style'))),
      makeElement('s:sz', { val: sz }),
      color ? makeElement('s:color', { rgb: color }) : undefined,
      makeElement('s:name', { val: n }),
      raise
        ? makeElement('s:vertAlign', { val: raise > 0 ? 'superscript' : 'subscript' })
        : undefined,
    ])
  }
}

/** Undefined for black, which letters have by themselves. */
function readAutomaticColor(properties: Properties): string | undefined {
  const ground = readColor(properties.get('fo:background-color'))
  const color = automaticColor(ground)
  return color === 'ffffff' ? color : undefined
}

function makeFormat(properties: Properties, index: number): XmlElement {
  const ids = {
    fontId: index,
    fillId: reservedFills.length + index,
    borderId: index,
    numFmtId: firstOwnFormat + index,
  }
  return makeElement('s:xf', ids, [makeAlignment(properties)])
}
