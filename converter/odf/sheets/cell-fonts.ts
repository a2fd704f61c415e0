import { isBoldWeight } from '../../is-bold-weight.ts'
import { measureDigit } from '../../xlsx/sheets/digit-width.ts'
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

/** The style of cells that name none */
export const usualCellStyle = 'Default'

/** What the styles of cells say of their letters. */
export class CellFonts {
  readonly #styles: OdfStyles
  #digitWidth: number | undefined

  constructor(styles: OdfStyles) {
    this.#styles = styles
  }

  /** px of a digit in the font that cells usually have: columns are as wide as so many of them. */
  get digitWidth(): number {
    this.#digitWidth ??= measureDigit(this.#fontOf(this.#lookOf(usualCellStyle)))
    return this.#digitWidth
  }

  /** pt */
  sizeOf(style: string | undefined): number {
    return this.#fontOf(this.#lookOf(style)).sz
  }

  /** How much of the length of a cell's text counts as height: 1 where it runs up or down. */
  steepnessOf(style: string | undefined): number {
    const angle = Number.parseFloat(this.#lookOf(style).get('style:rotation-angle') ?? '0')
    return Math.abs(Math.sin((angle * Math.PI) / 180)) || 0
  }

  /** The font of a cell. */
  write(style: string | undefined): XmlElement {
    return this.writeRun(style, [])
  }

  /** The font of a part of a cell's text, which has these styles, the inner ones last. */
  writeRun(cellStyle: string | undefined, textStyles: readonly string[]): XmlElement {
    const cell = this.#lookOf(cellStyle)
    const look = textStyles.reduce<Properties>(
      (below, name) => overlay(below, this.#styles.changesOf('text', name)),
      cell,
    )
    return this.#make(look, readAutomaticColor(cell))
  }

  /** What a look that lies over that of cells says of their font, which keeps its name and size in modern files. */
  writeChanges(changes: Properties): XmlElement {
    const font = this.#make(changes)
    const own = elements(font).filter(({ name }) => name !== 's:sz' && name !== 's:name')
    return makeElement('s:font', {}, own)
  }

  #lookOf(style = usualCellStyle): Properties {
    return this.#styles.propertiesOf('table-cell', style)
  }

  #fontOf(properties: Properties): { readonly n: string; readonly sz: number } {
    return {
      n: fontOf('', properties, this.#styles) || 'Arial',
      sz: readPt(properties.get('fo:font-size')) ?? 10,
    }
  }

  #make(properties: Properties, automatic?: string): XmlElement {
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
