import { chainOf } from '../chain-of.ts'
import { measureDigit } from '../xlsx/sheets/digit-width.ts'
import { stackedText } from '../xlsx/styles/alignment.ts'
import { firstOwnFormat } from '../xlsx/styles/first-own-format.ts'
import { makeOwnFormat } from '../xlsx/styles/make-own-format.ts'
import { namedFormats } from '../xlsx/styles/named-formats.ts'
import { reservedFills } from '../xlsx/styles/reserved-fills.ts'
import { makeElement } from '../xml/make-element.ts'
import { childrenNamed, elements, type XmlElement } from '../xml/xml-element.ts'

/** What a style says, by the names of its elements. */
type Look = ReadonlyMap<string, XmlElement>

const usualStyle = 'Default'

/** The styles of a workbook's cells, with the numbers that modern workbooks give them. */
export class CellLooks {
  readonly #looks: readonly Look[]
  /** by the ids of styles */
  readonly #numbers = new Map<string, number>([[usualStyle, 0]])
  /** px of a digit in the usual font: columns are as wide as so many of them. */
  readonly digitWidth: number

  constructor(list: XmlElement | undefined) {
    const styles = new Map(
      childrenNamed(list, 'ss:Style').map(style => [style.attributes['ss:ID'] ?? '', style]),
    )
    for (const id of styles.keys()) {
      if (!this.#numbers.has(id)) this.#numbers.set(id, this.#numbers.size)
    }
    this.#looks = [...this.#numbers.keys()].map(id => readLook(id, styles))
    const { n, sz } = fontOf(this.#looks[0]!)
    this.digitWidth = measureDigit({ n, sz })
  }

  /** The number of the usual style where there is no such style. */
  numberOf(id = usualStyle): number {
    return this.#numbers.get(id) ?? 0
  }

  makePart(): XmlElement {
    const list = (name: string, make: (look: Look, index: number) => XmlElement) =>
      makeElement(name, {}, this.#looks.map(make))
    return makeElement('s:styleSheet', {}, [
      list('s:numFmts', (look, index) => {
        const format = attributeOf(look, 'ss:NumberFormat', 'ss:Format') ?? 'General'
        const formatCode = namedFormats.get(format) ?? format
        return makeElement('s:numFmt', { numFmtId: firstOwnFormat + index, formatCode })
      }),
      list('s:fonts', makeFont),
      makeElement('s:fills', {}, [...reservedFills, ...this.#looks.map(makeFill)]),
      list('s:borders', makeBorders),
      list('s:cellXfs', (look, index) => makeOwnFormat(index, makeAlignment(look))),
    ])
  }
}

/** With what it has from the styles that it is based on. All are based on the usual one. */
function readLook(id: string, styles: ReadonlyMap<string, XmlElement>): Look {
  const chain = chainOf(styles.get(id), style =>
    styles.get(style.attributes['ss:Parent'] ?? ''),
  ).reverse()
  const usual = styles.get(usualStyle)
  if (usual && chain[0] !== usual) chain.unshift(usual)
  return new Map(chain.flatMap(elements).map(part => [part.name, part]))
}

function attributeOf(look: Look, part: string, name: string): string | undefined {
  return look.get(part)?.attributes[name]
}

/** Such workbooks leave out what is as in their program's first font, Arial of 10 pt. */
function fontOf(look: Look): { readonly n: string; readonly sz: number } {
  return {
    n: attributeOf(look, 'ss:Font', 'ss:FontName') ?? 'Arial',
    sz: Number(attributeOf(look, 'ss:Font', 'ss:Size')) || 10,
  }
}

function makeFont(look: Look): XmlElement {
  const get = (name: string) => attributeOf(look, 'ss:Font', name)
  const flag = (element: string, isOn: boolean) => (isOn ? makeElement(element) : undefined)
  const { n, sz } = fontOf(look)
  return makeElement('s:font', {}, [
    flag('s:b', get('ss:Bold') === '1'),
    flag('s:i', get('ss:Italic') === '1'),
    flag('s:strike', get('ss:StrikeThrough') === '1'),
    flag('s:u', (get('ss:Underline') ?? 'None') !== 'None'),
    makeElement('s:sz', { val: sz }),
    makeColor('s:color', get('ss:Color')),
    makeElement('s:name', { val: n }),
  ])
}

function makeFill(look: Look): XmlElement {
  const pattern = attributeOf(look, 'ss:Interior', 'ss:Pattern') ?? 'None'
  const color = makeColor('s:fgColor', attributeOf(look, 'ss:Interior', 'ss:Color'))
  const patternType = color && pattern !== 'None' ? 'solid' : 'none'
  return makeElement('s:fill', {}, [makeElement('s:patternFill', { patternType }, [color])])
}

function makeBorders(look: Look): XmlElement {
  const borders = childrenNamed(look.get('ss:Borders'), 'ss:Border')
  const sides = ['Left', 'Right', 'Top', 'Bottom'].map(side => {
    const border = borders.find(({ attributes }) => attributes['ss:Position'] === side)?.attributes
    const isDrawn = border !== undefined && (border['ss:LineStyle'] ?? 'None') !== 'None'
    // The sheet draws all kinds of lines alike.
    return makeElement(`s:${side.toLowerCase()}`, isDrawn ? { style: 'thin' } : {}, [
      isDrawn ? makeColor('s:color', border['ss:Color']) : undefined,
    ])
  })
  return makeElement('s:border', {}, sides)
}

/** Modern workbooks have numbers for these. */
const readingOrders: ReadonlyMap<string | undefined, number> = new Map([
  ['LeftToRight', 1],
  ['RightToLeft', 2],
])

function makeAlignment(look: Look): XmlElement {
  const get = (name: string) => attributeOf(look, 'ss:Alignment', name)
  const lower = (name: string) => get(name)?.replace(/^./, first => first.toLowerCase())
  const isAcross = get('ss:Horizontal') === 'CenterAcrossSelection'
  // Degrees from 90, for a text that runs up, to -90. Modern workbooks count on from 90 for those that run down.
  const degrees = Number(get('ss:Rotate')) || 0
  const turn = degrees < 0 ? 90 - degrees : degrees
  return makeElement('s:alignment', {
    horizontal: isAcross ? 'centerContinuous' : lower('ss:Horizontal'),
    vertical: lower('ss:Vertical'),
    wrapText: get('ss:WrapText'),
    indent: get('ss:Indent'),
    textRotation: get('ss:VerticalText') === '1' ? stackedText : turn,
    shrinkToFit: get('ss:ShrinkToFit'),
    readingOrder: readingOrders.get(get('ss:ReadingOrder')),
  })
}

/** "#RRGGBB"; others are the program's to choose. */
function makeColor(name: string, color: string | undefined): XmlElement | undefined {
  const rgb = /^#([\da-f]{6})$/i.exec(color ?? '')?.[1]
  return rgb ? makeElement(name, { rgb }) : undefined
}
