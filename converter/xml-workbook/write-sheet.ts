import { pxFromPt } from '#common/css-units.ts'
import { toOfficeDay } from '#common/days.ts'
import { escapeXml } from '#common/markup/escape-xml.ts'
import { pushTo } from '#common/push-to.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import { fromR1C1ToA1 } from '#sheet/syntax/r1c1.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import { type CellPlace, formulaXml, SheetXml, valueXml } from '../xlsx/sheet-xml.ts'
import { makeElement } from '../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  ownText,
  wholeText,
  type XmlElement,
} from '../xml/xml-element.ts'
import type { CellLooks } from './cell-looks.ts'

/** Columns and rows of joined cells behind the first that get its look, for the sake of its borders. More are rare. */
const mostCovered = 256

/** An element may stand for any number of equal rows: so many are written. Where there are more, they are mostly empty. */
const mostEqualRows = 2000

/** Rows or columns that stay in view. More would leave no room for others. */
const mostFrozen = 1000

/** pt */
const usualColumnWidth = 48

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
  const writer = new SheetWriter(looks, file, part)
  return writer.write(sheet)
}

/** As a modern workbook stores it. */
interface CellValue {
  readonly text: string
  readonly type?: string | undefined
}

/** A cell that belongs to joined ones which begin in a row above it */
interface CoveredCell {
  readonly col: number
  /** that of the joined cells */
  readonly look: number
}

const emptyRow = makeElement('ss:Row')

type Attributes = XmlElement['attributes']

class SheetWriter {
  readonly #looks: CellLooks
  readonly #file: BuiltPackage
  readonly #part: string
  readonly #xml = new SheetXml()
  /** by column, the style of cells that name none */
  readonly #columnLooks: (string | undefined)[] = []
  /** Those that aren't written yet, by row. They are in no row of the file. */
  readonly #covered = new Map<number, CoveredCell[]>()

  constructor(looks: CellLooks, file: BuiltPackage, part: string) {
    this.#looks = looks
    this.#file = file
    this.#part = part
  }

  write(sheet: XmlElement): Uint8Array {
    const table = childElement(sheet, 'ss:Table')
    this.#xml.pane = writePane(childElement(sheet, 'x:WorksheetOptions'))
    const width = Number(table?.attributes['ss:DefaultColumnWidth'] ?? usualColumnWidth)
    if (width >= 0) this.#xml.defaultWidth = pxFromPt(width) / this.#looks.digitWidth
    for (const { attributes } of childrenNamed(table, 'ss:Column')) this.#addColumns(attributes)
    let next = 0
    for (const row of childrenNamed(table, 'ss:Row')) {
      const at = readIndex(row.attributes['ss:Index'], next, sheetLimits.rows)
      const others = readCount(row.attributes['ss:Span'], sheetLimits.rows - 1 - at)
      next = at + 1 + others
      this.#setRows(at, 1 + Math.min(others, mostEqualRows), rowXml(row.attributes))
      this.#addCells(row, at)
    }
    // Rows that the file leaves out
    for (const at of this.#covered.keys()) this.#addCells(emptyRow, at)
    return this.#xml.write()
  }

  #addColumns(attributes: Attributes): void {
    const look = attributes['ss:StyleID']
    const first = readIndex(attributes['ss:Index'], this.#columnLooks.length, sheetLimits.cols)
    const last = first + readCount(attributes['ss:Span'], sheetLimits.cols - 1 - first)
    // Columns come from left to right. Those of a damaged file could name all of them any number of times.
    for (let col = Math.max(first, this.#columnLooks.length); col <= last; col++) {
      this.#columnLooks[col] = look
    }
    const width = Number(attributes['ss:Width'])
    const widthXml = width >= 0 ? ` width="${pxFromPt(width) / this.#looks.digitWidth}"` : ''
    const style = this.#looks.numberOf(look)
    this.#xml.columns.push(
      `<col min="${first + 1}" max="${last + 1}" style="${style}"${widthXml}${hiddenXml(attributes)}/>`,
    )
  }

  #setRows(first: number, count: number, attributes: string): void {
    this.#file.budget.addElements(count)
    for (let row = first; row < first + count; row++) this.#xml.setRow(row, attributes)
  }

  #addCells(row: XmlElement, at: number): void {
    let next = 0
    // From right to left, as `#addCovered` takes them from the end
    this.#covered.get(at)?.sort((one, other) => other.col - one.col)
    for (const cell of childrenNamed(row, 'ss:Cell')) {
      const { attributes } = cell
      const place = { row: at, col: readIndex(attributes['ss:Index'], next, sheetLimits.cols) }
      const across = readCount(attributes['ss:MergeAcross'], sheetLimits.cols - 1 - place.col)
      const down = readCount(attributes['ss:MergeDown'], sheetLimits.rows - 1 - at)
      this.#addCovered(at, next, place.col)
      next = place.col + across + 1
      const own = attributes['ss:StyleID'] ?? row.attributes['ss:StyleID']
      const look = this.#looks.numberOf(own ?? this.#columnLooks[place.col])
      const data = childElement(cell, 'ss:Data')
      const value = readValue(data)
      this.#xml.addCell(place, look, writeContent(cell, value?.text, place), value?.type)
      this.#addLink(attributes['ss:HRef'], place)
      if (across + down > 0) this.#join(place, across, down, look)
    }
    this.#addCovered(at, next)
  }

  /** Up to a column. A damaged file has cells of its own in their place, before `from`: these count. */
  #addCovered(row: number, from: number, end: number = sheetLimits.cols): void {
    const cells = this.#covered.get(row) ?? []
    for (let cell = cells.at(-1); cell && cell.col < end; cell = cells.at(-1)) {
      cells.pop()
      if (cell.col >= from) this.#xml.addCell({ row, col: cell.col }, cell.look)
    }
  }

  #addLink(address: string | undefined, place: CellPlace): void {
    if (!address) return
    const target = address.startsWith('#')
      ? `location="${escapeXml(address.slice(1))}"`
      : `r:id="${this.#file.relate(this.#part, { type: 'hyperlink', target: address, external: true })}"`
    this.#xml.links.push(`<hyperlink ref="${coordToLabel(place)}" ${target}/>`)
  }

  /** Makes one cell of all as far as `across` columns to the right and `down` rows below. */
  #join({ row, col }: CellPlace, across: number, down: number, look: number): void {
    const last = coordToLabel({ row: row + down, col: col + across })
    this.#xml.merge(`${coordToLabel({ row, col })}:${last}`)
    const lastCol = col + Math.min(across, mostCovered)
    const lastRow = row + Math.min(down, mostCovered)
    this.#file.budget.addElements(2 * (lastCol - col + lastRow - row))
    for (let at = col + 1; at <= lastCol; at++) this.#xml.addCell({ row, col: at }, look)
    for (let below = row + 1; below <= lastRow; below++) {
      // Borders are only seen around the whole: of the rows between, the two ends are enough.
      const step = below < lastRow ? Math.max(1, lastCol - col) : 1
      for (let at = col; at <= lastCol; at += step) pushTo(this.#covered, below, { col: at, look })
    }
  }
}

function readValue(data: XmlElement | undefined): CellValue | undefined {
  if (!data) return undefined
  const text = wholeText(data)
  const type = valueTypes.get(data.attributes['ss:Type'] ?? '')
  // Mostly a time or a duration, stored as if it had begun on 31 December 1899: as a number, it isn't taken for a date.
  const isEarly = type === 'd' && /^(?:1899|1900-0[12])-/.test(text)
  return isEarly ? { text: String(toOfficeDay(Date.parse(`${text}Z`))) } : { text, type }
}

function writeContent(
  { attributes }: XmlElement,
  value: string | undefined,
  { row, col }: CellPlace,
): string {
  const formula = attributes['ss:Formula']
  const formulaPart = formula ? formulaXml(fromR1C1ToA1(formula.replace(/^=/, ''), row, col)) : ''
  return value === undefined ? formulaPart : formulaPart + valueXml(value)
}

function writePane(options: XmlElement | undefined): string {
  if (!childElement(options, 'x:FreezePanes')) return ''
  const sizeOf = (name: string) => {
    const size = childElement(options, name)
    return readCount(size && ownText(size), mostFrozen)
  }
  const [rows, cols] = [sizeOf('x:SplitHorizontal'), sizeOf('x:SplitVertical')]
  return `<pane xSplit="${cols}" ySplit="${rows}" state="frozen"/>`
}

function rowXml(attributes: Attributes): string {
  const height = Number(attributes['ss:Height'])
  const isFixed = attributes['ss:AutoFitHeight'] === '0'
  const heightXml = height >= 0 ? ` ht="${height}"${isFixed ? ' customHeight="1"' : ''}` : ''
  return heightXml + hiddenXml(attributes)
}

function hiddenXml(attributes: Attributes): string {
  return attributes['ss:Hidden'] === '1' ? ' hidden="1"' : ''
}

/** The place of a row, column or cell, from 0. Files count from 1, and leave it out where it is the `next` one. */
function readIndex(text: string | undefined, next: number, count: number): number {
  const index = text === undefined ? next : Number.parseInt(text, 10) - 1
  if (index >= 0 && index < count) return index
  throw new Error(`The workbook has a cell beyond its sheet: ${text ?? next + 1}.`)
}

function readCount(text: string | undefined, most: number): number {
  return Math.max(0, Math.min(Number.parseInt(text ?? '', 10) || 0, most))
}
