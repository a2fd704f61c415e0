/*
 * Builds workbook streams from single records, converts them and checks the cells, styles and
 * links that come out. Most tests hand openWorkbook the records of the first sheet, those of the
 * second and those that belong to the whole workbook, in this order. Tests of damage overwrite or
 * cut the finished stream instead, and pass it through buildWorkbook and convertWorkbook. Values
 * are mostly compared through valuesOf, where a formula that stays live shows as a text with "="
 * in front and any other as its stored result.
 */
import { describe, expect, it, vi } from 'vitest'
import { viewOf } from '#common/view-of.ts'
import { startWarnings } from '../attempt.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import { FileImages } from '../images/file-images.ts'
import { openOfficeFile } from '../open-office-file.ts'
import { convertXlsx } from '../xlsx/convert-xlsx.ts'
import { addToChecksum } from './format-checksum.ts'
import { findPartStarts } from './lost-sheets.ts'
import { buildWorkbook } from './open-xls.ts'
import { isRecordHead } from './record-heads.ts'
import { RecordType } from './records.ts'
import {
  cell,
  convertWorkbook,
  double,
  end,
  formula,
  latin,
  makeWorkbook,
  openWorkbook,
  record,
  start,
  u16,
  u32,
} from './testing/build-xls.ts'

/**
 * Rows and columns come in ascending order, but those without cells leave no gap: a list of two
 * rows doesn't tell which rows they are.
 */
const valuesOf = (content: ReturnType<typeof openWorkbook>, sheet = 'sh_1') =>
  Object.values(content[sheet]!.cells).map(row => Object.values(row).map(({ v }) => v))

it('reads texts, packed numbers and the look of cells', () => {
  const content = openWorkbook([
    ...record(RecordType.sharedText, ...cell(0, 0), ...u32(0)),
    ...record(RecordType.sharedText, ...cell(0, 1), ...u32(1)),
    // A whole number, one that is divided by 100, and the front of one.
    ...record(RecordType.numbers, ...u16(1), ...u16(0), ...u16(0), ...u32((7 << 2) | 2), ...u16(0)),
    ...record(RecordType.smallNumber, ...cell(2, 0), ...u32((1234 << 2) | 3)),
    ...record(RecordType.smallNumber, ...cell(2, 1), ...u32(0x3ff80000)),
    ...record(RecordType.mergedCells, ...u16(1), ...[3, 4, 0, 1].flatMap(u16)),
  ])
  // The two lowest bits say how a number is packed: 2 marks a whole number in the other 30 bits, 1
  // a division by 100. So (1234 << 2) | 3 is 12.34, while 0x3ff80000 has neither and is the upper
  // half of the double 1.5.
  expect(valuesOf(content)).toEqual([['ab日本', 'x'], [7], [12.34, 1.5]])
  // The record has both rows before both columns, the result has the first cell before the last
  // one.
  expect(content.sh_1!.mergeCells).toEqual([[3, 0, 4, 1]])
  expect(JSON.stringify(content.style)).toContain('m/d/yyyy')
})

it('takes letters for what they are that mean a line break in other files', () => {
  // In xlsx files these letters stand for a carriage return. What buildWorkbook gives can be read
  // by convertXlsx, so the text must get through that step unchanged.
  const text = 'a_x000D_'
  const label = record(RecordType.label, ...cell(0, 0), ...u16(text.length), 0, ...latin(text))
  expect(valuesOf(openWorkbook(label))).toEqual([[text]])
})

it('keeps an emoji whole that is cut by the end of a record', () => {
  // The length counts halves of 16 bits, so the emoji has two: 0xd83d here and 0xde00 in the next
  // record, which begins with its own byte for the size of letters.
  const content = openWorkbook([
    ...record(RecordType.label, ...cell(0, 0), ...u16(2), 1, ...u16(0xd83d)),
    ...record(RecordType.continuation, 1, ...u16(0xde00)),
  ])
  expect(valuesOf(content)).toEqual([['😀']])
})

it('hides all rows that a sheet names none of, and folds columns', () => {
  const { sh_1: sheet } = openWorkbook([
    ...record(RecordType.defaultRowHeight, ...u16(2), ...u16(255)),
    ...record(RecordType.columns, ...[1, 1, 2560, 0, 0x1000, 0].flatMap(u16)),
    ...record(RecordType.smallNumber, ...cell(4, 0), ...u32(0)),
  ])
  // The only cell is in row 4, counted from 0, so five rows remain. Columns are counted from 0 in
  // the record and from 1 in the result, which turns 1 into 2.
  expect(sheet).toMatchObject({ rowCount: 5, colSpans: [{ start: 2, end: 2, collapse: true }] })
})

it.each([
  [49, String.raw`dd\.mm\.yy`],
  [31, String.raw`dd\-mm\-yy`],
  [1, 'dd/mm/yy'],
])('has "/" in dates as the country %i writes it', (country, code) => {
  // The stored code is the same in all three cases; only the country record differs. Where the
  // sign isn't a slash, it has to come out behind a backslash, as a plain letter.
  const written = 'dd/mm/yy'
  const { style } = openWorkbook(
    record(RecordType.number, ...cell(0, 0), ...double(45419)),
    [],
    [
      ...record(RecordType.country, ...u16(1), ...u16(country)),
      ...record(RecordType.numberFormat, ...u16(200), ...u16(written.length), 0, ...latin(written)),
      ...record(RecordType.cellFormat, ...u16(0), ...u16(200), ...Array(16).fill(0)),
    ],
  )
  expect(style).toMatchObject({ numberFormats: [{ fc: code }] })
})

it('reads the lines that cross a cell out', () => {
  const red = 10
  // The highest of 32 bits. Written as 1 << 31 it would be a negative number.
  const sides = 2 ** 31
  // The kind of line begins at bit 21 and its colour at bit 14. Only one of the two directions is
  // set in the bits above, so the other one is null in the result.
  const more = (1 << 21) | (red << 14)
  const format = [...Array(10).fill(0), ...u32(sides), ...u32(more), ...u16(0)]
  const { style } = openWorkbook(
    record(RecordType.smallNumber, ...cell(0, 0), ...u32(0)),
    [],
    record(RecordType.cellFormat, ...format),
  )
  expect(style).toMatchObject({ borders: [{ d: [null, '#ff0000'] }] })
})

describe('what programs add since 2007', () => {
  const unused = (size: number) => new Array<number>(size).fill(0)
  /** A colour of 0xbbggrr at a part of the cell. */
  const colored = (part: number, color: number) =>
    [...u16(part), ...u16(20), ...u16(2), ...u16(0), ...u32(color), ...unused(8)] as const

  it.each([
    ['exact', 0, 'fff2cc', '9c0006'],
    ['nearest, where an older program changed the formats since,', 1, 'ffff00', undefined],
  ])('gives cells their %s colours', (_, change, ground, text) => {
    // Number of a colour in the palette, which older programs use as the nearest one to the exact
    // colour.
    const yellow = 13
    const format = [...unused(14), ...u32(1 << 26), ...u16(yellow | (64 << 7))]
    // The exact colours count only while this fits the cell formats. With a change of 1 it
    // doesn't, and the cell falls back to colour 13, which is ffff00. The sum covers the content
    // of the format without the head of its record.
    const checksum = addToChecksum(0, Uint8Array.from(format)) + change
    const { style } = openWorkbook(
      record(RecordType.smallNumber, ...cell(0, 0), ...u32(0)),
      [],
      [
        ...record(RecordType.cellFormat, ...format),
        ...record(RecordType.formatChecksum, ...unused(14), ...u16(1), ...u32(checksum)),
        ...record(
          RecordType.formatAddition,
          ...[...unused(14), ...u16(0), ...u16(0), ...u16(2)],
          ...[...colored(4, 0xccf2ff), ...colored(13, 0x06009c)],
        ),
      ],
    )
    // Colours are stored with red in the lowest byte, so 0xccf2ff has to come out as fff2cc and
    // 0x06009c as 9c0006.
    const { fills, fonts } = style as unknown as Record<string, Record<string, unknown>[]>
    expect([fills![0]!.bg, fonts![0]!.c]).toEqual([ground, text])
  })

  it('is left out where it is damaged', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    const number = record(RecordType.number, ...cell(0, 0), ...double(1))
    // Ends where the count and the checksum should follow. The cell must still be read.
    const cut = record(RecordType.formatChecksum, ...unused(14))
    expect(valuesOf(openWorkbook(number, [], cut))).toEqual([[1]])
    warn.mockRestore()
  })

  it('draws the stripes of a table', () => {
    const name = 'TableStyleMedium9'
    // The number ties the two records together: the first has the range of the table, the second
    // its style and which parts of that are in use.
    const [number, rowStripes] = [7, 4]
    const { sh_1: sheet, style } = openWorkbook(
      [
        ...[0, 1, 2].flatMap(row => record(RecordType.smallNumber, ...cell(row, 0), ...u32(2))),
        ...record(
          RecordType.table,
          ...[...unused(12), ...u16(5), ...unused(5), ...u16(1), ...unused(6)],
          ...[...[0, 2, 0, 0].flatMap(u16), ...u32(0), ...u32(number), ...u32(1), ...u32(0)],
          ...unused(14),
        ),
        ...record(
          RecordType.tableLook,
          ...[...unused(12), ...u16(1), ...u32(number), ...u16(rowStripes)],
          ...[...u16(name.length), 0, ...latin(name)],
        ),
      ],
      [],
      record(RecordType.cellFormat, ...unused(20)),
    )
    const { styles, fills } = style as unknown as { styles: number[][]; fills: { bg: string }[] }
    const cells = Object.values(sheet!.cells).map(row => row[0] as { s: number; v?: unknown })
    // Styles and fills are counted from 1, with 0 for none. A cell with s = 1 has styles[0], and a
    // 2 in third place there means fills[1].
    const grounds = cells.map(({ s }) => fills[styles[s - 1]![2]! - 1]?.bg)
    // The first row has the ground of the head, and the two behind it take the stripes in turn.
    expect(grounds).toEqual(['4f81bd', 'b9cde5', 'dce6f2'])
  })
})

it('links to a file by the path that has all of its letters', () => {
  const mark = (first: number) => [first, ...new Array<number>(15).fill(0)]
  // Three letters of two bytes each. The first one has no place among letters of one byte, so the
  // short path has "?" instead.
  const wide = [...u16(0x65e5), ...u16(0x2e), ...u16(0x78)]
  // The 1 before the second mark says that only an address follows. That mark begins with 0x03 and
  // not 0xe0, so a file path is read: one step up, four letters with the null, 24 bytes to skip.
  // The size before the full path is 6 more than its letters take, for the inner size of 4 bytes
  // and the 2 behind it.
  const link = record(
    RecordType.link,
    ...[...u16(0), ...u16(0), ...u16(0), ...u16(0), ...mark(0xd0), ...u32(2), ...u32(1)],
    ...[...mark(0x03), ...u16(1), ...u32(4), ...latin('?.x'), 0, ...new Array<number>(24).fill(0)],
    ...[...u32(wide.length + 6), ...u32(wide.length), ...u16(3), ...wide],
  )
  const { hyperlinks } = openWorkbook(link).sh_1!
  expect(hyperlinks).toMatchObject([{ row: 0, col: 0, location: '../日.x' }])
})

it('hides zeros where the sheet does', () => {
  const codesIn = (flags: number) => {
    // A packed 2 is the whole number 0: only the bit for whole numbers is set.
    const zero = record(RecordType.smallNumber, ...cell(0, 0), ...u32(2))
    const plain = record(RecordType.cellFormat, ...Array(20).fill(0))
    return openWorkbook([...record(RecordType.window, ...u16(flags)), ...zero], [], plain).style!
      .numberFormats
  }
  expect(codesIn(0x10)).toEqual([])
  // The sections are for positive numbers, negative ones, zero and texts. The third is empty, so a
  // zero shows nothing.
  expect(codesIn(0)).toEqual([{ fc: 'General;-General;;@' }])
})

it('writes formulas that stay live, and the stored result of others', () => {
  // Formulas are stored with operands before their operator: 0x1e puts a whole number there, and
  // 0x03 adds the last two.
  const one = [0x1e, ...u16(1)]
  // Two bits in the column of a reference, which make its row and its column relative. Without
  // them it is written with "$".
  const relative = 0xc000
  // Distances instead of places: 0 rows and, as 0xff in one byte, -1 column. From B1 that is A1,
  // from B2 it is A2.
  const shared = [0x2c, ...u16(0), ...u16(relative | 0xff), ...one, 0x03]
  // Stands in each cell that uses the shared formula and names the first of them, row 0 and column
  // 1.
  const pointer = [0x01, ...u16(0), ...u16(1)]
  const content = openWorkbook([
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
    // Some programs leave an error where they can't say the formula.
    ...formula(4, 0, 7, [0x1c, 0x2a]),
  ])
  // No function has the number 999, so the stored 6 stays. The formula that is nothing but an
  // error gives way to its stored 7.
  expect(valuesOf(content)).toEqual([['=A1+1'], ['=A2+1'], ["=SUM('Two'!$A$1,A1)"], [6], [7]])
})

it('reads the functions that came after the format as names', () => {
  const name = '_xlfn.BITAND'
  // The 2 is the size of the formula behind the name, which is only the error at the end. The name
  // itself has to tell the function.
  const named = record(
    RecordType.name,
    ...[...u16(0), 0, name.length, ...u16(2), ...Array(8).fill(0), 0, ...latin(name), 0x1c, 0x1d],
  )
  // Names are counted from 1. The function 0xff takes its name from its first operand, so a call
  // with two arguments has three operands.
  const call = [0x23, ...u16(1), ...u16(0), 0x1e, ...u16(1), 0x1e, ...u16(2), 0x42, 3, 0xff, 0]
  const content = openWorkbook(formula(0, 0, 0, call), [], named)
  expect(valuesOf(content)).toEqual([['=BITAND(1,2)']])
})

it('keeps the stored results of formulas that need their own', () => {
  // Refers to A1 from A1 itself. What such a formula gives depends on how often it ran before, and
  // only the stored 100 tells that.
  const ownCell = [0x44, ...u16(0), ...u16(0xc000)]
  const content = openWorkbook([
    ...record(RecordType.iteration, ...u16(1)),
    ...formula(0, 0, 100, [...ownCell, 0x1e, ...u16(1), 0x03]),
  ])
  expect(valuesOf(content)).toEqual([[100]])
})

it('computes what gives 0 in files of a program that stores 0 for texts', () => {
  const text = [0x17, 3, 0, ...latin('abc')]
  // The first formula gives a text but has 0 stored, the second has its true result. Only the
  // first may change with the author.
  const cells = [...formula(0, 0, 0, text), ...formula(1, 0, 5, [0x1e, ...u16(5)])]
  // Two bytes of length, one for the size of letters and 109 for the padded name make 112, as many
  // as the letters alone have below. Read as a length, the first two letters of "None" would be
  // 0x6f4e, far beyond the record.
  const nameOf = (author: string) => [...u16(author.length), 0, ...latin(author.padEnd(109))]
  const valuesBy = (author: readonly number[]) => {
    const name = record(RecordType.author, ...author)
    const file = buildWorkbook(makeWorkbook(cells, [], name), new ReadingBudget())
    const { content } = convertXlsx(file, new FileImages(file))
    return valuesOf(content as unknown as ReturnType<typeof openWorkbook>)
  }
  expect(valuesBy(nameOf('Calc'))).toEqual([['="abc"'], [5]])
  expect(valuesBy(nameOf('Jane Doe'))).toEqual([[0], [5]])
  // Some programs write letters alone.
  expect(valuesBy(latin('None'.padEnd(112)))).toEqual([[0], [5]])
})

it('takes none of the records that it reads for damage', () => {
  // An empty record of each type must pass as a head, or the search behind damage would step over
  // good records. A type that is added to RecordType but unknown to isRecordHead fails here.
  const isWhole = (type: number) => isRecordHead(viewOf(new Uint8Array(record(type))), 0)
  expect(Object.values(RecordType).filter(type => !isWhole(type))).toEqual([])
})

it('keeps the cells around a record of an unknown type', () => {
  const cells = [1, 2, 3, 4, 5, 6, 7].map(row =>
    record(RecordType.number, ...cell(row - 1, 0), ...double(row)),
  )
  // The type is unknown but the size of 2 is right, so the next record begins just where this one
  // says.
  const content = openWorkbook([...cells[0]!, ...record(0x999, 1, 2), ...cells.slice(1).flat()])
  expect(valuesOf(content).flat()).toEqual([1, 2, 3, 4, 5, 6, 7])
})

describe('a workbook with a damaged sector', () => {
  const numbers = Array.from({ length: 200 }, (_, row) =>
    record(RecordType.smallNumber, ...cell(row, 0), ...u32((row << 2) | 2)),
  ).flat()
  const whole = makeWorkbook(numbers, numbers)
  // Overwrites a copy, so the cases don't affect each other. The function gets the place in the
  // whole stream, not in the sector. A sheet that isn't found is left out of the result, and the
  // next one moves up.
  const valuesBehind = (from: number, byte: (at: number) => number, size = 512) => {
    const bytes = whole.map((value, at) => (at >= from && at < from + size ? byte(at) : value))
    const content = convertWorkbook(buildWorkbook(bytes, new ReadingBudget()))
    return ['sh_1', 'sh_2'].flatMap(id => (content[id] ? [valuesOf(content, id).flat()] : []))
  }
  const all = Array.from({ length: 200 }, (_, row) => row)
  // The noise depends on the place alone and is the same in each run. The last two repeat a head
  // of four bytes: an end of part with a size of 6, where a real one has 0, and a formula of 0x400
  // = 1024 bytes, which reaches far beyond the damaged 512.
  const damages: Readonly<Record<string, (at: number) => number>> = {
    zeros: () => 0,
    noise: at => (at * 7919 * at) & 255,
    'what looks like the end of the sheet': at => [RecordType.endOfPart, 0, 6, 0][at % 4]!,
    'what looks like long records': at => [RecordType.formula, 0, 0, 4][at % 4]!,
  }

  it.each(Object.entries(damages))('keeps the cells behind it: %s', (_, byte) => {
    // The cells of a sheet take 200 * 14 = 2800 bytes, so the sector covers at most 37 of them in
    // whole or in part, besides what is lost at its edges.
    const [first, second] = valuesBehind(1024, byte)
    // A record of such a cell has 14 bytes.
    expect(first!.length).toBeGreaterThan(200 - 512 / 14 - 3)
    // Fewer cells are fine, but no value may come out of the damaged bytes.
    expect(all).toEqual(expect.arrayContaining(first!))
    expect(first!.slice(-50)).toEqual(all.slice(-50))
    expect(second).toEqual(all)
  })

  it.each(Object.entries(damages))('finds sheets without their list: %s', (_, byte) => {
    // The first sheet begins in that sector, too, with some of its cells.
    const [first, second] = valuesBehind(0, byte)
    // The list of sheets is lost here, so both have to be found by the records that they begin
    // with or by their cells.
    expect(first!.length).toBeGreaterThan(150)
    expect(first!.slice(-50)).toEqual(all.slice(-50))
    expect(second).toEqual(all)
  })

  it.each(Object.entries(damages))('keeps a listed sheet without its start: %s', (_, byte) => {
    // The first part is that of the whole workbook, the second is the first sheet.
    const [, first] = Array.from(findPartStarts(whole), ({ at }) => at)
    // The 12 bytes are the last 4 before the sheet, the head of its first record, and the version
    // and kind of part. The list still says where the sheet begins, so no cell may be lost.
    expect(valuesBehind(first! - 4, byte, 12)).toEqual([all, all])
  })

  // The first record takes 12 bytes, so byte 15 is the upper one of the next size. With 0x20
  // there, that is at least 8192, while the cells of both sheets take 5600.
  it('keeps all behind a record that seems to reach beyond the end', () => {
    // The second record's size
    expect(valuesBehind(15, () => 0x20, 1)).toEqual([all, all])
  })
})

it('keeps the numbers of a row in which it is cut off', () => {
  const numbers = [1, 2, 3].flatMap(value => [...u16(0), ...u32((value << 2) | 2)])
  const row = record(RecordType.numbers, ...u16(0), ...u16(0), ...numbers, ...u16(2))
  // The row is in the second sheet, the last part of the stream, so that cutting the stream cuts
  // this record.
  const whole = makeWorkbook([], row)
  // Without the end of the sheet, the last column and half of the last number
  const file = buildWorkbook(whole.slice(0, -9), new ReadingBudget())
  // The cut takes 4 bytes of the end, 2 of the last column and 3 of the third number. The two
  // numbers before it are whole.
  expect(valuesOf(convertWorkbook(file), 'sh_2')).toEqual([[1, 2]])
})

it.each([
  ['the end of their sheet', end],
  ['a record of a chart', record(0x1033)],
])('keeps the cells behind a damaged place whose last bytes look like %s', (_, last) => {
  const rows = Array.from({ length: 12 }, (_, row) => row)
  const cells = rows.map(row => record(RecordType.number, ...cell(row, 0), ...double(row)))
  const damaged = [...Array(40).fill(0), ...last]
  // Taken at their word, the last bytes would end the sheet or make it a chart, and the eight rows
  // behind them would be lost.
  const content = openWorkbook([...cells.slice(0, 4), damaged, ...cells.slice(4)].flat(), cells[3])
  // The last record before the place may be damaged, too.
  expect(valuesOf(content).flat()).toEqual(rows.filter(row => row !== 3))
  // The same record stands undamaged in the second sheet, where it has to stay. No cell from
  // behind the damage may end up there either.
  expect(valuesOf(content, 'sh_2')).toEqual([[3]])
})

it('takes no values of a chart that has lost its start for cells', () => {
  const number = (row: number) => record(RecordType.number, ...cell(row, 0), ...double(row))
  const lost = Array(40).fill(0)
  // Six records of a chart tell what the lost start can't. The end belongs to the chart and not to
  // the sheet, so number 2 behind it is a cell again.
  const chart = [...Array(6).fill(record(0x1033)).flat(), ...number(1), ...end]
  // Row 0 stands twice because the last record before the damage may be dropped, too.
  const content = openWorkbook([...number(0), ...number(0), ...lost, ...chart, ...number(2)])
  expect(valuesOf(content).flat()).toEqual([0, 2])
})

it('keeps what stands before and after a damaged record', () => {
  startWarnings()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  // The second number has only 2 of its 8 bytes. Its size is right, so the third record is found,
  // and one warning is enough.
  const content = openWorkbook([
    ...record(RecordType.number, ...cell(0, 0), ...double(1)),
    ...record(RecordType.number, ...cell(1, 0), 1, 2),
    ...record(RecordType.number, ...cell(2, 0), ...double(3)),
  ])
  expect(valuesOf(content)).toEqual([[1], [3]])
  expect(warn).toHaveBeenCalledOnce()
})

it('keeps a formula whose text is missing', () => {
  // With 0xffff at its end, the result isn't a number but a text in the next record. Here another
  // formula follows, or the sheet ends.
  const isText = [0, 0, 0, 0, 0, 0, 0xff, 0xff]
  const five = [0x1e, ...u16(5)]
  const withText = (row: number) =>
    record(RecordType.formula, ...[...cell(row, 0), ...isText], ...Array(6).fill(0), 3, 0, ...five)
  expect(valuesOf(openWorkbook([...withText(0), ...withText(1)]))).toEqual([['=5'], ['=5']])
})

it('opens with a damaged number format, name or list of sheets, whose formulas have their results', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  // Far more letters or entries than the records below have, so that reading them runs out of
  // bytes.
  const tooLong = 200
  const five = [0x1e, ...u16(5)]
  const goodName = [...u16(0), 0, 4, ...u16(3), ...Array(8).fill(0), 0, ...latin('Good'), ...five]
  // Names are counted from 1, so 1 is the damaged one and 2 the good one.
  const nameOf = (index: number) => [0x23, ...u16(index), ...u16(0)]
  const content = openWorkbook(
    [...formula(0, 0, 7, nameOf(1)), ...formula(1, 0, 8, nameOf(2))],
    [],
    [
      ...record(RecordType.numberFormat, ...u16(200), ...u16(tooLong), 0, ...latin('0')),
      ...record(RecordType.name, ...u16(0), 0, tooLong, ...Array(10).fill(0), 0, ...latin('Bad')),
      ...record(RecordType.name, ...goodName),
      ...record(RecordType.externalBook, 0),
      ...record(RecordType.externalName, ...Array(6).fill(0), tooLong, 0),
      ...record(RecordType.externalSheets, ...u16(tooLong), ...u16(0)),
    ],
  )
  // The damaged name has to keep its number. If it were dropped, the good one would be number 1
  // and the first formula would show it.
  expect(valuesOf(content)).toEqual([[7], ['=Good']])
  warn.mockRestore()
})

it('opens with a damaged font, cell format or palette, and the others keep their numbers', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const number = (row: number, format: number) =>
    record(RecordType.smallNumber, ...u16(row), ...u16(0), ...u16(format), ...u32(2))
  // Its second number, 9, is the built-in number format "0%".
  const percent = [...u16(1), ...u16(9), ...Array(16).fill(0)]
  const content = openWorkbook(
    [...number(0, 0), ...number(1, 1)],
    [],
    [
      ...record(RecordType.font, ...u16(200)),
      ...record(RecordType.cellFormat, ...u16(0)),
      ...record(RecordType.cellFormat, ...percent),
      ...record(RecordType.palette, ...u16(56), 255),
    ],
  )
  expect(valuesOf(content)).toEqual([[0], [0]])
  // The cut format still counts as number 0. Without it, the percent format would move up and the
  // second cell would name none.
  expect(content.style).toMatchObject({ numberFormats: [{ fc: '0%' }] })
  warn.mockRestore()
})

it('shows the numbers of a workbook that has lost all before them, and takes none for empty', () => {
  const rows = Array.from({ length: 9 }, (_, row) => row)
  const cells = rows.map(row => record(RecordType.number, ...cell(row, 0), ...double(row)))
  const open = (records: readonly number[]) => {
    const stream = Uint8Array.from([...Array(600).fill(0), ...records, ...end])
    // The version is handed in, since the record that has it is among the 600 lost bytes.
    return buildWorkbook(stream, new ReadingBudget(), undefined, 0x600)
  }
  expect(valuesOf(convertWorkbook(open(cells.flat()))).flat()).toEqual(rows)
  const lostTexts = rows.map(row => record(RecordType.sharedText, ...cell(row, 0), ...u32(row)))
  // These cells have only the numbers of texts that are lost. An error is better than a sheet that
  // seems to be empty.
  expect(() => open(lostTexts.flat())).toThrow('Nothing is left')
})

describe('a workbook that has lost some formats of cells', () => {
  const format = (id: number) =>
    record(RecordType.cellFormat, ...u16(0), ...u16(id), ...Array(16).fill(0))
  const percent = 9
  // Room for two records of 24 bytes each.
  const lost = Array(2 * format(0).length).fill(0)
  const count = record(RecordType.formatChecksum, ...Array(14).fill(0), ...u16(5), ...u32(0))

  // In the first case, 48 zeros stand for formats 1 and 2, which makes the percent format number
  // 3. In the second, the gap has 49 bytes, no multiple of 24, so its size alone doesn't tell how
  // many are lost.
  it.each([
    ['behind the first one', [...format(0), ...lost, ...format(percent)]],
    ['before the first one that is left', [...lost, 0, ...format(0), ...format(percent), ...count]],
  ])('gives each cell its own: %s', (_, globals) => {
    const number = record(RecordType.smallNumber, ...u16(0), ...u16(0), ...u16(3), ...u32(2))
    const content = openWorkbook(number, [], globals)
    expect(content.style).toMatchObject({ numberFormats: [{ fc: '0%' }] })
  })
})

it('reads the records of a sheet once, however many sheets are said to begin there', () => {
  const book = makeWorkbook(record(RecordType.number, ...cell(0, 0), ...double(1)))
  // Shares the bytes of the workbook, so writing through it changes the workbook itself.
  const view = new DataView(book.buffer)
  const places: number[] = []
  // Goes from head to head: 4 bytes and the size that stands in the last two of them. The content
  // of a sheet's record begins with the place of that sheet.
  for (let at = 0; at < book.length; at += 4 + view.getUint16(at + 2, true)) {
    if (view.getUint16(at, true) === RecordType.sheet) places.push(at + 4)
  }
  view.setUint32(places[1]!, view.getUint32(places[0]!, true), true)
  const content = convertWorkbook(buildWorkbook(book, new ReadingBudget()))
  // The second sheet stays in the list but is empty. Otherwise a small file could name the same
  // cells again and again.
  expect([valuesOf(content), valuesOf(content, 'sh_2')]).toEqual([[[1]], []])
})

it('refuses a workbook with a password', () => {
  const stream = Uint8Array.from([...start(5), ...record(RecordType.password, 0, 0), ...end])
  expect(() => buildWorkbook(stream, new ReadingBudget())).toThrow('password')
})

it('refuses one that has lost the record of its password, and shows no encrypted cells', () => {
  // Three of these columns lie beyond the 256 that a sheet of this format can have, as happens
  // when encrypted bytes are read as places.
  const places = [0x9c41, 0x3f07, 0x12, 0xe5a0]
  const cells = places.flatMap(col => record(RecordType.number, ...cell(3, col), ...double(1)))
  const lost = Array(58).fill(0)
  expect(() => openWorkbook(cells, [], lost)).toThrow('password')
})

it('opens the records of a single sheet that a script wrote without anything around them', async () => {
  // Unlike the other labels here, these have no byte for the size of letters between the length
  // and the text.
  const label = (row: number, text: number[]) =>
    record(RecordType.label, ...cell(row, 0), ...u16(text.length), ...text)
  // A start with 8 bytes of content and 0x10 as its kind of part is what isBareSheet asks for. The
  // version is 0, and no list of sheets comes before the cells.
  const bytes = Uint8Array.from([
    ...record(RecordType.start, ...u16(0), ...u16(0x10), ...u32(0)),
    // "Größe" and "Müller"
    ...label(0, [0x47, 0x72, 0xf6, 0xdf, 0x65]),
    ...label(1, [0x4d, 0xfc, 0x6c, 0x6c, 0x65, 0x72]),
    ...record(RecordType.number, ...cell(2, 0), ...double(12.5)),
    ...record(RecordType.endOfPart),
  ])
  const content = convertWorkbook(await openOfficeFile(bytes, new ReadingBudget(), 'xls'))
  expect(valuesOf(content)).toEqual([['Größe'], ['Müller'], [12.5]])
})
