/*
 * Builds the bytes of small two-sheet xls workbooks for tests and runs them through the converter.
 * Nearly everything is a plain array of byte values: the number writers feed `record`, records are
 * strung together, and `makeWorkbook` turns the whole into a `Uint8Array` once the places of the
 * sheets are known. `openWorkbook` goes on from there to the converted content, while
 * `convertWorkbook` serves callers that already hold an opened package.
 */
import type { OfficePackage } from '../../container/office-package.ts'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { FileImages } from '../../images/file-images.ts'
import { convertEditableXlsx } from '../../xlsx/convert-editable-xlsx.ts'
import { buildWorkbook } from '../open-xls.ts'
import { RecordType } from '../records.ts'

/**
 * Low byte first: 0x600 becomes 0, 6. Bits above the 16th are dropped.
 */
export const u16 = (value: number) => [value & 255, (value >> 8) & 255]
export const u32 = (value: number) => [...u16(value), ...u16(value >>> 16)]
export const latin = (text: string) => [...text].map(character => character.charCodeAt(0))
const wide16 = (text: string) => [...text].flatMap(character => u16(character.charCodeAt(0)))
export const double = (value: number) => [...new Uint8Array(new Float64Array([value]).buffer)]
/**
 * The size leaves out the four bytes of type and size themselves, and must fit into 16 bits. A
 * cell's place and a double are 6 + 8 bytes, so the record says 14 and takes 18.
 */
export const record = (type: number, ...data: number[]) => [
  ...u16(type),
  ...u16(data.length),
  ...data,
]
export const start = (part: number) =>
  record(RecordType.start, ...u16(0x600), ...u16(part), ...u32(0))
export const end = record(RecordType.endOfPart)

const font = record(
  RecordType.font,
  ...[...u16(200), ...u16(0), ...u16(0x7fff), ...u16(400), 0, 0, 0, 0, 0, 0],
  ...[5, 0, ...latin('Arial')],
)
const cellFormat = (numberFormat: number) =>
  record(
    RecordType.cellFormat,
    ...[...u16(0), ...u16(numberFormat), ...u16(0), 0x20, 0, 0, 0],
    ...[...u32(0), ...u32(1 << 26), ...u16(13 | (64 << 7))],
  )
const sheetRecord = (at: number, name: string) =>
  record(RecordType.sheet, ...u32(at), 0, 0, name.length, 0, ...latin(name))
export const cell = (row: number, col: number) => [...u16(row), ...u16(col), ...u16(0)]
export const formula = (row: number, col: number, result: number, tokens: readonly number[]) =>
  record(
    RecordType.formula,
    ...[...cell(row, col), ...double(result), ...u16(0), ...u32(0)],
    ...[...u16(tokens.length), ...tokens],
  )

/** A text that goes on in the next record, there in wide characters. */
const texts = [
  ...record(RecordType.sharedTexts, ...u32(2), ...u32(2), ...u16(4), 0, ...latin('ab')),
  ...record(RecordType.continuation, 1, ...wide16('日本'), ...u16(1), 0, ...latin('x')),
]

/** A workbook of two sheets. `globals` are further records of what all sheets share. */
export function makeWorkbook(
  first: readonly number[],
  second: readonly number[] = [],
  globals: readonly number[] = [],
): Uint8Array {
  // Runs twice, as the sheet records hold places that depend on the length of the head itself.
  // Other places don't change that length, because `u32` gives four bytes for any number.
  const head = (starts: readonly [number, number]) => [
    ...start(5),
    ...globals,
    ...font,
    ...cellFormat(14),
    ...sheetRecord(starts[0], 'One'),
    ...sheetRecord(starts[1], 'Two'),
    ...record(RecordType.externalBook, ...u16(2), ...u16(0x401)),
    ...record(RecordType.externalSheets, ...u16(1), ...u16(0), ...u16(1), ...u16(1)),
    ...texts,
    ...end,
  ]
  const sheets = [first, second].map(records => [...start(16), ...records, ...end])
  const size = head([0, 0]).length
  // The second sheet begins behind the first one's start and end: 12 + 4 = 16 bytes after it if
  // the first has no records.
  return Uint8Array.from([...head([size, size + sheets[0]!.length]), ...sheets.flat()])
}

/** What is read of it, formulas included. */
export function openWorkbook(...sheets: Parameters<typeof makeWorkbook>) {
  return convertWorkbook(buildWorkbook(makeWorkbook(...sheets), new ReadingBudget()))
}

export function convertWorkbook(file: OfficePackage) {
  return convertEditableXlsx(file, new FileImages(file)).content as unknown as Record<
    string,
    { cells: Record<number, Record<number, { v?: unknown }>> } & Record<string, unknown>
  >
}
