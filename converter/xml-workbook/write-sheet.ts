import { pxFromPt } from '#common/css-units.ts'
import { escapeXml } from '#common/escape-xml.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import { fromR1C1ToA1 } from '#sheet/syntax/r1c1.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import { type CellPlace, formulaXml, SheetXml, valueXml } from '../xlsx/sheet-xml.ts'
import { childElement, childrenNamed, isElement, type XmlElement } from '../xml/xml-element.ts'
import type { CellLooks } from './cell-looks.ts'

/** Cells beside the first of joined ones that get its borders. */
const mostCovered = 256

const valueTypes: ReadonlyMap<string, string> = new Map([
  ['Boolean', 'b'],
  ['DateTime', 'd'],
  ['Error', 'e'],
  ['String', 'str'],
])

/** Gives the part of a modern workbook's sheet. */
export function writeSheet(
  sheet: XmlElement,
  looks: CellLooks,
  file: BuiltPackage,
  part: string,
): Uint8Array {
  const xml = new SheetXml()
  const table = childElement(sheet, 'ss:Table')
  xml.pane = writePane(childElement(sheet, 'x:WorksheetOptions'))

  const columnLooks: (string | undefined)[] = []
  for (const { attributes } of childrenNamed(table, 'ss:Column')) {
    const first = readIndex(attributes['ss:Index'], columnLooks.length, sheetLimits.cols)
    const last = first + readCount(attributes['ss:Span'], sheetLimits.cols - 1 - first)
    for (let col = first; col <= last; col++) columnLooks[col] = attributes['ss:StyleID']
    const width = Number(attributes['ss:Width'])
    xml.columns.push(
      `<col min="${first + 1}" max="${last + 1}" style="${looks.numberOf(attributes['ss:StyleID'])}"` +
        `${width >= 0 ? ` width="${pxFromPt(width) / looks.digitWidth}"` : ''}${hiddenXml(attributes)}/>`,
    )
  }

  let next = 0
  for (const row of childrenNamed(table, 'ss:Row')) {
    const { attributes } = row
    const at = readIndex(attributes['ss:Index'], next, sheetLimits.rows)
    next = at + 1 + readCount(attributes['ss:Span'], sheetLimits.rows)
    const height = Number(attributes['ss:Height'])
    const isFixed = attributes['ss:AutoFitHeight'] === '0'
    const heightXml = height >= 0 ? ` ht="${height}"${isFixed ? ' customHeight="1"' : ''}` : ''
    xml.setRow(at, heightXml + hiddenXml(attributes))
    writeCells(row, at)
  }
  return xml.write()

  function writeCells(row: XmlElement, at: number): void {
    let next = 0
    for (const cell of childrenNamed(row, 'ss:Cell')) {
      const { attributes } = cell
      const place = { row: at, col: readIndex(attributes['ss:Index'], next, sheetLimits.cols) }
      const across = readCount(attributes['ss:MergeAcross'], sheetLimits.cols - 1 - place.col)
      const down = readCount(attributes['ss:MergeDown'], sheetLimits.rows - 1 - at)
      next = place.col + across + 1
      const own = attributes['ss:StyleID'] ?? row.attributes['ss:StyleID']
      const look = looks.numberOf(own ?? columnLooks[place.col])
      const data = childElement(cell, 'ss:Data')
      const type = valueTypes.get(data?.attributes['ss:Type'] ?? '')
      xml.addCell(place, look, writeContent(cell, data, place), type)
      const label = coordToLabel(place)
      writeLink(attributes['ss:HRef'], label)
      if (across + down === 0) continue
      xml.merge(`${label}:${coordToLabel({ row: at + down, col: place.col + across })}`)
      const covered = Math.min(across, mostCovered)
      file.budget.addElements(covered)
      for (let col = 1; col <= covered; col++) xml.addCell({ row: at, col: place.col + col }, look)
    }
  }

  function writeLink(address: string | undefined, label: string): void {
    if (!address) return
    const target = address.startsWith('#')
      ? `location="${escapeXml(address.slice(1))}"`
      : `r:id="${file.relate(part, { type: 'hyperlink', target: address, external: true })}"`
    xml.links.push(`<hyperlink ref="${label}" ${target}/>`)
  }
}

function writeContent(
  { attributes }: XmlElement,
  data: XmlElement | undefined,
  { row, col }: CellPlace,
): string {
  const formula = attributes['ss:Formula']
  const formulaPart = formula ? formulaXml(fromR1C1ToA1(formula.replace(/^=/, ''), row, col)) : ''
  return data ? formulaPart + valueXml(textOf(data)) : formulaPart
}

/** Parts of it may have a look of their own. */
function textOf(element: XmlElement): string {
  return element.children.map(child => (isElement(child) ? textOf(child) : child)).join('')
}

function writePane(options: XmlElement | undefined): string {
  if (!childElement(options, 'x:FreezePanes')) return ''
  const sizeOf = (name: string) => readCount(childElement(options, name)?.children.join(''), 1000)
  const [rows, cols] = [sizeOf('x:SplitHorizontal'), sizeOf('x:SplitVertical')]
  return `<pane xSplit="${cols}" ySplit="${rows}" state="frozen"/>`
}

function hiddenXml(attributes: Readonly<Record<string, string>>): string {
  return attributes['ss:Hidden'] === '1' ? ' hidden="1"' : ''
}

/** Counted from 1 in the file. Lines without one follow the line before. */
function readIndex(text: string | undefined, next: number, count: number): number {
  const index = text === undefined ? next : Number.parseInt(text, 10) - 1
  if (index >= 0 && index < count) return index
  throw new Error(`The workbook has a cell beyond its sheet: ${text}.`)
}

function readCount(text: string | undefined, most: number): number {
  return Math.max(0, Math.min(Number.parseInt(text ?? '', 10) || 0, most))
}
