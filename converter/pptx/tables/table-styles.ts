import { readColor } from '../../drawing/color/read-color.ts'
import { type DrawingSource, sourceOfStyle } from '../../drawing/drawing-source.ts'
import type { Fill, Line } from '../../drawing/figure.ts'
import { findFill, readFill } from '../../drawing/read-fill.ts'
import { readLine } from '../../drawing/read-line.ts'
import { readFlag, readInteger } from '../../drawing/read-values.ts'
import { readStyleFont } from '../../drawing/shape-style.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { RunProperties } from '../text/run-properties.ts'

export type Side = 'left' | 'top' | 'right' | 'bottom'

/** What a style says of the cells in one part of a table. Null stands for no line. */
export interface RegionStyle {
  readonly run: RunProperties
  /** null for none; undefined where another part decides */
  readonly fill?: Fill | null
  readonly borders: Partial<Record<Side | 'insideH' | 'insideV', Line | null>>
}

/** Finds the style that a table names: among the file's own, else among those that every program has. */
export function findTableStyle(
  id: string | undefined,
  styles: XmlElement | undefined,
): XmlElement | undefined {
  if (!id) return undefined
  const own = childrenNamed(styles, 'a:tblStyle').find(({ attributes }) => {
    return attributes.styleId?.toUpperCase() === id.toUpperCase()
  })
  return own ?? usualStyle(id.toUpperCase())
}

/** Reads a part such as `a:wholeTbl` or `a:firstRow`. */
export function readRegion(
  style: XmlElement | undefined,
  name: string,
  source: DrawingSource,
): RegionStyle | undefined {
  const region = childElement(style, `a:${name}`)
  if (!region) return undefined
  const text = childElement(region, 'a:tcTxStyle')
  const color = readColor(text, source) ?? readColor(childElement(text, 'a:fontRef'), source)
  const font = readStyleFont(text, source)
  const cell = childElement(region, 'a:tcStyle')
  return {
    run: {
      ...(text?.attributes.b &&
        text.attributes.b !== 'def' && { bold: readFlag(text.attributes.b) }),
      ...(text?.attributes.i &&
        text.attributes.i !== 'def' && { italic: readFlag(text.attributes.i) }),
      ...(color && { color: color.color }),
      ...(font && { latin: font }),
    },
    fill: readCellFill(cell, source),
    borders: readBorders(childElement(cell, 'a:tcBdr'), source),
  }
}

function readCellFill(
  cell: XmlElement | undefined,
  source: DrawingSource,
): Fill | null | undefined {
  const own = findFill(childElement(cell, 'a:fill'))
  if (own) return readFill(own, source) ?? null
  const reference = childElement(cell, 'a:fillRef')
  if (!reference) return undefined
  const style = source.theme.fillStyles?.[readInteger(reference.attributes.idx) - 1]
  return readFill(style, sourceOfStyle(source, readColor(reference, source))) ?? null
}

const sides = ['left', 'top', 'right', 'bottom', 'insideH', 'insideV'] as const

function readBorders(list: XmlElement | undefined, source: DrawingSource): RegionStyle['borders'] {
  const borders: RegionStyle['borders'] = {}
  for (const side of sides) {
    const border = childElement(list, `a:${side}`)
    const line = childElement(border, 'a:ln')
    const reference = childElement(border, 'a:lnRef')
    if (line) borders[side] = readLine(line, source) ?? null
    else if (reference) {
      const style = source.theme.lineStyles?.[readInteger(reference.attributes.idx) - 1]
      const placeholder = readColor(reference, source)
      borders[side] = readLine(style, { ...source, placeholder }) ?? null
    }
  }
  return borders
}

/** Which of the theme's colours leads in each version of the style that new tables have. */
const mediumStyles: ReadonlyMap<string, string> = new Map([
  ['{073A0DAA-6AF3-43AB-8588-CEC1D06C72B9}', 'dk1'],
  ['{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}', 'accent1'],
  ['{21E4AEA4-8DFA-4A89-87EB-49C32662AFE0}', 'accent2'],
  ['{F5AB1C69-6EDB-4FF4-983F-18BD219EF322}', 'accent3'],
  ['{00A15C55-8517-42AA-B614-E9B94910E393}', 'accent4'],
  ['{7DF18680-E054-41AD-8BC1-D1AEF772440D}', 'accent5'],
  ['{93296810-A885-4BE3-A3E7-6D5BEEA58F35}', 'accent6'],
])

const plainGrid = '{5940675A-B579-460E-94D1-54222C63F5DA}'

/** Programs leave out of a file what all of them know. */
function usualStyle(id: string): XmlElement | undefined {
  const lead = mediumStyles.get(id)
  if (lead) return parseXml(mediumStyle(lead))
  return id === plainGrid
    ? parseXml(
        `<a:tblStyle><a:wholeTbl><a:tcStyle><a:tcBdr>${allBorders('tx1')}</a:tcBdr></a:tcStyle></a:wholeTbl></a:tblStyle>`,
      )
    : undefined
}

const fill = (color: string, change = '') =>
  `<a:solidFill><a:schemeClr val="${color}">${change}</a:schemeClr></a:solidFill>`
const border = (side: string, width: number, color: string) =>
  `<a:${side}><a:ln w="${width}">${fill(color)}</a:ln></a:${side}>`
const allBorders = (color: string) => sides.map(side => border(side, 12700, color)).join('')

function mediumStyle(lead: string): string {
  const tinted = (share: number) => `<a:fill>${fill(lead, `<a:tint val="${share}"/>`)}</a:fill>`
  const strong = (name: string, borders: string) =>
    `<a:${name}><a:tcTxStyle b="on"><a:schemeClr val="lt1"/></a:tcTxStyle><a:tcStyle><a:tcBdr>${borders}</a:tcBdr><a:fill>${fill(lead)}</a:fill></a:tcStyle></a:${name}>`
  return `<a:tblStyle>
    <a:wholeTbl><a:tcTxStyle><a:fontRef idx="minor"/><a:schemeClr val="dk1"/></a:tcTxStyle><a:tcStyle><a:tcBdr>${allBorders('lt1')}</a:tcBdr>${tinted(20000)}</a:tcStyle></a:wholeTbl>
    <a:band1H><a:tcStyle>${tinted(40000)}</a:tcStyle></a:band1H>
    <a:band1V><a:tcStyle>${tinted(40000)}</a:tcStyle></a:band1V>
    ${strong('lastCol', '')}${strong('firstCol', '')}
    ${strong('lastRow', border('top', 38100, 'lt1'))}${strong('firstRow', border('bottom', 38100, 'lt1'))}
  </a:tblStyle>`
}
