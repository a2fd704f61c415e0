import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readColor, readLength } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { makeBorders } from '../text/paragraph-properties.ts'
import { writeFormatCode } from './number-format.ts'

const horizontal: ReadonlyMap<string, string> = new Map([
  ['start', 'left'],
  ['left', 'left'],
  ['center', 'center'],
  ['end', 'right'],
  ['right', 'right'],
  ['justify', 'justify'],
])
const vertical: ReadonlyMap<string, string> = new Map([
  ['top', 'top'],
  ['middle', 'center'],
  ['bottom', 'bottom'],
])
/** Numbers below it belong to formats that every program has. */
const firstOwnFormat = 200

/** Gives the styles of cells their numbers, in the order in which they are met. */
export class CellFormats {
  readonly #styles: OdfStyles
  readonly #numbers = new Map<string, number>()

  constructor(styles: OdfStyles) {
    this.#styles = styles
    this.numberOf(undefined)
  }

  numberOf(style: string | undefined): number {
    const name = style ?? 'Default'
    const known = this.#numbers.get(name)
    if (known !== undefined) return known
    this.#numbers.set(name, this.#numbers.size)
    return this.#numbers.size - 1
  }

  makePart(): XmlElement {
    const looks = [...this.#numbers.keys()].map(name => ({
      name,
      properties: this.#styles.propertiesOf('table-cell', name),
    }))
    const list = (name: string, parts: readonly XmlElement[]) => makeElement(name, {}, parts)
    const makeAll = (make: (properties: Properties) => XmlElement) =>
      looks.map(({ properties }) => make(properties))
    return makeElement('s:styleSheet', {}, [
      list(
        's:numFmts',
        looks.map(({ name }, index) =>
          makeElement('s:numFmt', {
            numFmtId: firstOwnFormat + index,
            formatCode: writeFormatCode(this.#findFormat(name), this.#styles),
          }),
        ),
      ),
      list(
        's:fonts',
        makeAll(properties => this.#makeFont(properties)),
      ),
      list('s:fills', makeAll(makeFill)),
      list('s:borders', makeAll(makeCellBorders)),
      list(
        's:cellXfs',
        looks.map(({ properties }, index) => makeFormat(properties, index)),
      ),
    ])
  }

  /** Of the style or the nearest of its parents that has one. */
  #findFormat(name: string): string | undefined {
    let style = this.#styles.find('table-cell', name)
    for (let depth = 0; style && depth < 20; depth++) {
      const format = style.attributes['style:data-style-name']
      if (format) return format
      style = this.#styles.find('table-cell', style.attributes['style:parent-style-name'])
    }
    return undefined
  }

  #makeFont(properties: Properties): XmlElement {
    const get = (name: string) => properties.get(name)
    const name = get('style:font-name')
    const flag = (element: string, isOn: boolean) => (isOn ? makeElement(element) : undefined)
    const hasLine = (style: string | undefined) => style !== undefined && style !== 'none'
    const color = readColor(get('fo:color'))
    return makeElement('s:font', {}, [
      flag('s:b', get('fo:font-weight') === 'bold'),
      flag('s:i', get('fo:font-style') === 'italic'),
      flag('s:strike', hasLine(get('style:text-line-through-style'))),
      flag('s:u', hasLine(get('style:text-underline-style'))),
      makeElement('s:sz', { val: readLength(get('fo:font-size')) ?? 10 }),
      color ? makeElement('s:color', { rgb: color }) : undefined,
      makeElement('s:name', { val: name ? this.#styles.fontNamed(name) : 'Arial' }),
    ])
  }
}

function makeFill(properties: Properties): XmlElement {
  const color = readColor(properties.get('fo:background-color'))
  return makeElement('s:fill', {}, [
    makeElement('s:patternFill', { patternType: color ? 'solid' : 'none' }, [
      color ? makeElement('s:fgColor', { rgb: color }) : undefined,
    ]),
  ])
}

function makeCellBorders(properties: Properties): XmlElement {
  const sides = makeBorders(properties).map(({ name, attributes }) => {
    const color = attributes['w:color']
    return makeElement(name.replace('w:', 's:'), { style: 'thin' }, [
      color === 'auto' ? undefined : makeElement('s:color', { rgb: color }),
    ])
  })
  return makeElement('s:border', {}, sides)
}

function makeFormat(properties: Properties, index: number): XmlElement {
  const get = (name: string) => properties.get(name) ?? ''
  const isFixed = get('style:text-align-source') !== 'value-type'
  const wraps = get('fo:wrap-option') === 'wrap'
  const ids = { fontId: index, fillId: index, borderId: index, numFmtId: firstOwnFormat + index }
  return makeElement('s:xf', ids, [
    makeElement('s:alignment', {
      horizontal: isFixed ? horizontal.get(get('fo:text-align')) : undefined,
      vertical: vertical.get(get('style:vertical-align')),
      wrapText: wraps ? 1 : undefined,
    }),
  ])
}
