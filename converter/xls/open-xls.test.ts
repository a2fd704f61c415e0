import { expect, it, vi } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import { FileImages } from '../images/file-images.ts'
import { convertXlsx } from '../xlsx/convert-xlsx.ts'
import { buildWorkbook } from './open-xls.ts'
import { RecordType } from './records.ts'

const u16 = (value: number) => [value & 255, (value >> 8) & 255]
const u32 = (value: number) => [...u16(value), ...u16(value >>> 16)]
const latin = (text: string) => [...text].map(character => character.charCodeAt(0))
const wide16 = (text: string) => [...text].flatMap(character => u16(character.charCodeAt(0)))
const double = (value: number) => [...new Uint8Array(new Float64Array([value]).buffer)]
const record = (type: number, ...data: number[]) => [...u16(type), ...u16(data.length), ...data]
const start = (part: number) => record(RecordType.start, ...u16(0x600), ...u16(part), ...u32(0))
const end = record(RecordType.endOfPart)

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
const cell = (row: number, col: number) => [...u16(row), ...u16(col), ...u16(0)]
const formula = (row: number, col: number, result: number, tokens: readonly number[]) =>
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

function makeWorkbook(first: readonly number[], second: readonly number[] = []): Uint8Array {
  const head = (starts: readonly [number, number]) => [
    ...start(5),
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
  return Uint8Array.from([...head([size, size + sheets[0]!.length]), ...sheets.flat()])
}

function open(...sheets: [readonly number[], (readonly number[])?]) {
  const file = buildWorkbook(makeWorkbook(...sheets), new ReadingBudget())
  return convertXlsx(file, new FileImages(file)).content as unknown as Record<
    string,
    { cells: Record<number, Record<number, { v?: unknown }>> } & Record<string, unknown>
  >
}

const valuesOf = (content: ReturnType<typeof open>, sheet = 'sh_1') =>
  Object.values(content[sheet]!.cells).map(row => Object.values(row).map(({ v }) => v))

it('reads texts, packed numbers and the look of cells', () => {
  const content = open([
    ...record(RecordType.sharedText, ...cell(0, 0), ...u32(0)),
    ...record(RecordType.sharedText, ...cell(0, 1), ...u32(1)),
    // A whole number, one that is divided by 100, and the front of one.
    ...record(RecordType.numbers, ...u16(1), ...u16(0), ...u16(0), ...u32((7 << 2) | 2), ...u16(0)),
    ...record(RecordType.smallNumber, ...cell(2, 0), ...u32((1234 << 2) | 3)),
    ...record(RecordType.smallNumber, ...cell(2, 1), ...u32(0x3ff80000)),
    ...record(RecordType.mergedCells, ...u16(1), ...[3, 4, 0, 1].flatMap(u16)),
  ])
  expect(valuesOf(content)).toEqual([['ab日本', 'x'], [7], [12.34, 1.5]])
  expect(content.sh_1!.mergeCells).toEqual([[3, 0, 4, 1]])
  expect(JSON.stringify(content.style)).toContain('m/d/yyyy')
})

it('writes formulas that stay live, and the stored result of others', () => {
  const one = [0x1e, ...u16(1)]
  const relative = 0xc000
  const shared = [0x2c, ...u16(0), ...u16(relative | 0xff), ...one, 0x03]
  const pointer = [0x01, ...u16(0), ...u16(1)]
  const content = open([
    ...formula(0, 1, 3, pointer),
    ...record(
      RecordType.sharedFormula,
      ...[...u16(0), ...u16(1), 1, 1, 0, 2, ...u16(shared.length), ...shared],
    ),
    ...formula(1, 1, 4, pointer),
    // SUM('Two'!$A$1,A1)
    ...formula(2, 0, 5, [
      ...[0x3a, ...u16(0), ...u16(0), ...u16(0)],
      ...[0x24, ...u16(0), ...u16(relative)],
      ...[0x42, 2, ...u16(4)],
    ]),
    ...formula(3, 0, 6, [0x21, ...u16(999)]),
  ])
  expect(valuesOf(content)).toEqual([['=A1+1'], ['=A2+1'], ["=SUM('Two'!$A$1,A1)"], [6]])
})

it('keeps what stands before and after a damaged record', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const content = open([
    ...record(RecordType.number, ...cell(0, 0), ...double(1)),
    ...record(RecordType.number, ...cell(1, 0), 1, 2),
    ...record(RecordType.number, ...cell(2, 0), ...double(3)),
  ])
  expect(valuesOf(content)).toEqual([[1], [3]])
  expect(warn).toHaveBeenCalledOnce()
})

it('refuses a workbook with a password', () => {
  const stream = Uint8Array.from([...start(5), ...record(RecordType.password, 0, 0), ...end])
  expect(() => buildWorkbook(stream, new ReadingBudget())).toThrow('password')
})
