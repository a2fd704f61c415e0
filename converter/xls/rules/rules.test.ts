/*
 * Each test builds a workbook from raw records, has `openWorkbook` read it, and looks at the
 * resulting sheet. Bytes are laid out by hand, so sizes written inside a record must match the
 * bytes that follow them. The first test covers a filter, a plain rule and a validation, the
 * second a colour scale, and the group at the end how several rules on the same cells work
 * together. All of them use the range A1:A3.
 */
import { describe, expect, it } from 'vitest'
import { RecordType } from '../records.ts'
import { cell, double, latin, openWorkbook, record, u16, u32 } from '../testing/build-xls.ts'

/**
 * The length comes first, then a 0 byte, then one byte for each character: 'one' starts with a
 * length of 3.
 */
const text = (words: string) => [...u16(words.length), 0, ...latin(words)]
/** A1:A3 */
const cells = [1, 0, 2, 0, 0].flatMap(u16)
/**
 * The 11 is the size of the formula in the last row: one token byte and five numbers of two bytes.
 * Its rows 0 to 2 and column 0 come back as the filter's range.
 */
const filterName = record(
  RecordType.name,
  ...[...u16(0x21), 0, 1, ...u16(11), ...u16(0), ...u16(1), ...u32(0), 0, 13],
  ...[0x3b, ...[0, 0, 2, 0, 0].flatMap(u16)],
)

it('brings over what cells may hold, how they change their look, and the filter', () => {
  const { sh_1: sheet } = openWorkbook(
    [
      ...record(RecordType.filter, ...u16(1)),
      ...record(
        RecordType.filterColumn,
        ...[...u16(0), ...u16(0), 6, 2, 0, 0, 0, 0, 2, 0, 0, 0],
        ...[...new Array<number>(10).fill(0), 0, ...latin('ab')],
      ),
      ...record(RecordType.ruleCells, ...new Array<number>(12).fill(0), ...cells),
      // More than 5: on a red ground.
      ...record(
        RecordType.rule,
        ...[1, 5, ...u16(3), ...u16(0), ...u32(0x2000_0000), ...u16(0)],
        ...[...u16(1 << 10), ...u16(10 << 7), 0x1e, ...u16(5)],
      ),
      ...record(
        RecordType.validation,
        ...[...u32(0x4_0283), ...text('Pick'), ...text('\0'), ...text('one'), ...text('\0')],
        ...[...u16(6), ...u16(0), 0x17, 3, 0, ...latin('a\0b'), ...u16(0), ...u16(0), ...cells],
      ),
    ],
    [],
    filterName,
  )
  const json = JSON.stringify(sheet)
  expect(json).toMatch(/"op":"greaterThan".*ff0000/)
  // The doubled backslash matches the escape that JSON has for a line break: title and text of the
  // prompt end up on two lines.
  expect(json).toContain('Pick\\none')
  // The entries are stored as 'a\0b'; `readList` turns the null character into a comma.
  expect(json).toContain('a,b')
  // The flags 0x4_0283 hold 0x200 for the arrow, 0x80 for a list of its own, 0x4_0000 for the
  // prompt, and 3 in the lowest bits, which is 'list'.
  expect(json).toContain('"hidesArrow":true')
  expect(sheet).toMatchObject({ filter: { range: [0, 0, 2, 0] } })
})

it('colours cells by their numbers, from a low one to the highest', () => {
  const unused = (size: number) => new Array<number>(size).fill(0)
  // Red is in the lowest byte, so 0x0000ff is expected as 'ff0000' below.
  const color = (rgb: number) => [...double(0), ...u32(2), ...u32(rgb), ...double(0)]
  const { sh_1: sheet, style } = openWorkbook([
    ...[0, 50, 100].flatMap((value, row) =>
      record(RecordType.number, ...cell(row, 0), ...double(value)),
    ),
    ...record(RecordType.laterRuleCells, ...unused(24), ...cells),
    ...record(
      RecordType.laterRule,
      ...[...unused(12), 3, 0, ...u16(0), ...u16(0), ...u32(0), ...u16(0)],
      ...[...u16(0), ...unused(5), 16, ...unused(16)],
      ...[...unused(3), 2, 2, 0, 1, ...u16(0), ...double(50), ...double(0)],
      ...[3, ...u16(0), ...double(1), ...color(0x0000ff), ...color(0xff0000)],
    ),
  ])
  const { styles, fills } = style as unknown as { styles: number[][]; fills: { bg: string }[] }
  const rows = Object.values(sheet!.cells) as { s: number }[][]
  // Both lookups count from 1, hence the two subtractions: `s` names a style, whose third entry
  // names a fill.
  const grounds = rows.map(row => fills[styles[row[0]!.s - 1]![2]! - 1]?.bg)
  // The scale starts at 50, so 0 lies below it and gets the same red as 50; 100 is the highest and
  // gets blue.
  expect(grounds).toEqual(['ff0000', 'ff0000', '0000ff'])
})

describe('rules', () => {
  const unused = (size: number) => new Array<number>(size).fill(0)
  // The list has the number 3, stored one bit up; `addition` names the list by that same 3.
  const list = record(RecordType.ruleCells, ...u16(2), ...u16(3 << 1), ...unused(8), ...cells)
  // The size 3 counts the token byte 0x1e and the two bytes of the limit.
  const rule = (limit: number, look: readonly number[]) =>
    record(RecordType.rule, ...[1, 5, ...u16(3), ...u16(0), ...look, 0x1e, ...u16(limit)])
  const yellow = [...u32(0x2000_0000), ...u16(0), ...u16(1 << 10), ...u16(13 << 7)]
  const redText = [
    ...[...u32(0x0400_0000), ...u16(0), ...unused(64), ...u32(-1), ...u32(0), ...u16(400)],
    ...[
      ...unused(6),
      ...u32(10),
      ...unused(4),
      ...u32(0x82),
      ...unused(4),
      ...u32(1),
      ...unused(18),
    ],
  ]
  // `place` is the rule's position in the list, from 0. An empty look stores 0 for both its flag
  // and its size.
  const addition = (place: number, priority: number, look: readonly number[] = []) =>
    record(
      RecordType.ruleAddition,
      ...[...unused(16), ...u16(3), ...u16(place), 0, 0, ...u16(priority), 1, look.length && 1],
      ...[...u32(look.length), ...look, ...unused(16)],
    )
  const rulesIn = (...records: number[][]) => {
    const { sh_1: sheet } = openWorkbook([...list, ...records.flat()])
    const rules = sheet!.cfs as unknown as { type: string; f1: unknown; style: object }[]
    return rules.map(({ type, f1, style }) => [type, f1, style])
  }
  const [ground, text] = [{ bgColor: 'ffff00' }, { color: 'ff0000' }]

  it('of old programs end with the first one that holds, those of later ones where they say it', () => {
    const rules = [rule(5, yellow), rule(3, redText)]
    // Without additions the second rule must not apply where the first holds, so it becomes a
    // formula that negates the first.
    expect(rulesIn(...rules)).toEqual([
      ['cellIs', 5, ground],
      ['custom', 'AND(NOT(OR(IFERROR((A1)>(5),FALSE))),(A1)>(3))', text],
    ])
    expect(rulesIn(...rules, addition(0, 1), addition(1, 2))).toEqual([
      ['cellIs', 5, ground],
      ['cellIs', 3, text],
    ])
  })

  it('have exact colours and their own order in later programs', () => {
    // The bytes run from red to blue, so 0xcec7ff is expected as 'ffc7ce'.
    const pale = [...u16(5), ...u16(20), ...u16(2), ...u16(0), ...u32(0xcec7ff), ...unused(8)]
    const exact = [...yellow, ...unused(6), ...u16(1), ...pale]
    // The priorities 2 and 1 turn the stored order round, and the exact colour replaces the yellow
    // of the first rule.
    const additions = [addition(0, 2, exact), addition(1, 1)]
    expect(rulesIn(rule(5, yellow), rule(3, redText), ...additions)).toEqual([
      ['cellIs', 3, text],
      ['cellIs', 5, { bgColor: 'ffc7ce' }],
    ])
  })
})
