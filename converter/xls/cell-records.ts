import { type CellPlace, valueXml } from '../xlsx/sheet-xml.ts'
import { errorText } from './formulas/error-texts.ts'
import { unpackNumber } from './packed-number.ts'
import type { RecordReader } from './record-reader.ts'
import { RecordType } from './records.ts'

/** Takes the cells of a sheet as they come. `content` is XML of their value, `type` the `t` attribute of `c`. */
export interface CellTaker {
  addCell(place: CellPlace, style: number, content?: string, type?: string): void
}

type ReadCells = (sheet: CellTaker, record: RecordReader) => void

/** Cells without a formula, by the type of their record */
export const cellReaders: ReadonlyMap<number, ReadCells> = new Map<number, ReadCells>([
  [RecordType.blank, (sheet, record) => sheet.addCell(...readPlace(record))],
  [RecordType.blanks, readBlanks],
  [RecordType.number, readNumber],
  [RecordType.smallNumber, readSmallNumber],
  [RecordType.numbers, readNumbers],
  [RecordType.sharedText, readSharedText],
  [RecordType.label, readLabel],
  [RecordType.richLabel, readLabel],
  [RecordType.boolean, readBoolean],
])

type StyledPlace = [place: CellPlace, style: number]

/** Where a cell is, and the number of its style: every record of a single cell begins with them. */
export function readPlace(record: RecordReader): StyledPlace {
  const place = { row: record.u16(), col: record.u16() }
  return [place, record.u16()]
}

/** Records of several cells in a row end with the number of the last column. */
const lastColumnSize = 2

function readBlanks(sheet: CellTaker, record: RecordReader): void {
  const row = record.u16()
  for (let col = record.u16(); record.leftInPart > lastColumnSize; col++)
    sheet.addCell({ row, col }, record.u16())
}

function readNumber(sheet: CellTaker, record: RecordReader): void {
  sheet.addCell(...readPlace(record), valueXml(record.f64()))
}

function readSmallNumber(sheet: CellTaker, record: RecordReader): void {
  sheet.addCell(...readPlace(record), valueXml(unpackNumber(record.u32())))
}

function readNumbers(sheet: CellTaker, record: RecordReader): void {
  const row = record.u16()
  for (let col = record.u16(); record.leftInPart > lastColumnSize; col++) {
    const style = record.u16()
    sheet.addCell({ row, col }, style, valueXml(unpackNumber(record.u32())))
  }
}

function readSharedText(sheet: CellTaker, record: RecordReader): void {
  sheet.addCell(...readPlace(record), valueXml(record.u32()), 's')
}

function readLabel(sheet: CellTaker, record: RecordReader): void {
  const [place, style] = readPlace(record)
  const text = record.text(record.u16())
  sheet.addCell(place, style, valueXml(text), 'str')
}

function readBoolean(sheet: CellTaker, record: RecordReader): void {
  const [place, style] = readPlace(record)
  const value = record.u8()
  const isError = record.u8() !== 0
  if (isError) sheet.addCell(place, style, valueXml(errorText(value)), 'e')
  else sheet.addCell(place, style, valueXml(value), 'b')
}
