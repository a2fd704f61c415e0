/*
 * Checks protection on small workbooks, from single questions about cells and ranges up to whole
 * commands and changes of the grid. Most tests build their rules with `protect` and ask as a user
 * who is neither the creator nor on the list, because only such a user is rejected. Coordinates in
 * the calls count from 0 while range texts count from 1, so row 1 and column 1 mean B2.
 */
import { expect, it } from 'vitest'
import type { RuleJson } from '../../workbook/access.ts'
import { createWorkbook } from '../../workbook/testing/create-workbook.ts'
import { ProtectionResult } from './protection-result.ts'
import { parseRefRangeText } from './range-text.ts'

const { NOTHING, WARNING, REJECT } = ProtectionResult
/**
 * Names neither user 1 nor user 8: the first passes only as creator of the rules, the second not
 * at all.
 */
const acl = { uids: [7], gids: [3] }
const creator = { uid: 1, gids: [], canOrganize: false }
const stranger = { uid: 8, gids: [], canOrganize: false }

/**
 * Each argument overrides parts of a default rule on B2:C3, and the ids follow the order: r0, r1
 * and so on.
 */
function protect(...rules: Partial<RuleJson>[]) {
  const workbook = createWorkbook({ One: { rowCount: 20, colCount: 9 } })
  const { ruleController } = workbook.getController()
  for (const [at, rule] of rules.entries()) {
    const base = { type: 'range', range: 'B2:C3', sheetId: 'sh_1', creator: 1, acl }
    ruleController.create({ ...base, description: '', ruleId: `r${at}`, ...rule })
  }
  return { workbook, rules: ruleController }
}

// Being on the list, or an organizer, lifts the rejection but not the warning of a rule without a
// list, which even its creator gets.
it.each([
  ['the creator', creator, NOTHING, WARNING],
  ['someone on the list', { ...stranger, uid: 7 }, NOTHING, WARNING],
  ['a member of a group', { ...stranger, gids: [3] }, NOTHING, WARNING],
  ['an organizer', { ...stranger, canOrganize: true }, NOTHING, WARNING],
  ['anybody else', stranger, REJECT, WARNING],
])('answers %s by the access list, and warns without one', (_, user, listed, unlisted) => {
  const inside = [{ row: 1, col: 1 }]
  const withList = protect({}).rules
  expect(withList.checkProtectedCoords('sh_1', inside, user)).toBe(listed)
  // D4 lies just outside B2:C3.
  expect(withList.checkProtectedCoords('sh_1', [{ row: 3, col: 3 }], user)).toBe(NOTHING)
  expect(withList.checkProtectedCoords('sh_2', inside, user)).toBe(NOTHING)
  const withoutList = protect({ acl: null }).rules
  expect(withoutList.checkProtectedCoords('sh_1', inside, user)).toBe(unlisted)
  // The option silences the warning only; a rejection would still come through.
  expect(withoutList.checkProtectedCoords('sh_1', inside, user, { warning: true })).toBe(NOTHING)
})

// For a range rule the refused ranges touch the block; for a worksheet rule they leave the
// excluded one. B2:D3 is refused since D3 lies outside B2:C5, and a row at index 3 is refused
// there although it falls among the rows of that block.
it.each([
  ['range', '3:5', ['A1:Z10', '4:4', 'B:B'], ['A1:Z2', '6:9'], { row: [3, 4], col: [0, 5] }],
  ['range', 'B2:B5', ['B5:C9', '2:2'], ['C2:C5'], { row: [2, 3, 4], col: [] }],
  ['range', 'B2', ['A1:B2'], ['A1'], { row: [], col: [] }],
  ['worksheet', ['B2:C5'], ['D4', 'B2:D3', '2:2'], ['C4', 'B2:C3'], { row: [0, 3], col: [2] }],
  ['worksheet', ['2:5'], ['6:6', 'A:A'], ['2:5', 'C3'], { row: [1, 5], col: [0] }],
])('protects with a %s rule on %s', (type, range, refused, allowed, { row, col }) => {
  const { rules } = protect({ type, range })
  const check = (text: string) =>
    rules.checkProtectRefRange(parseRefRangeText(text)!, 'sh_1', stranger)
  expect(refused.map(check)).toEqual(refused.map(() => REJECT))
  expect(allowed.map(check)).toEqual(allowed.map(() => NOTHING))
  const canInsert = (axis: 'row' | 'col') => (index: number) =>
    rules.checkProtectedInsertable('sh_1', axis, index, stranger)
  expect([row.map(canInsert('row')), col.map(canInsert('col'))]).toEqual([
    row.map(() => REJECT),
    col.map(() => REJECT),
  ])
})

// Corners are put in order, and a text without a usable row number is read as a column, as A0
// shows. A1:3 mixes a cell with a row and gives null.
it.each([
  ['B2:A1', 'A1:B2'],
  ['$a$1', 'A1'],
  ['A0', 'A:A'],
  ['5:3', '3:5'],
  ['A1:3', undefined],
  ['One!A1', undefined],
  ['', undefined],
])('reads %s as %s', (text, label) => {
  expect(parseRefRangeText(text)?.toLabel()).toBe(label)
})

// The rule covers the rows and columns 1 and 2. Removing one row from index 0 stays above it,
// while removing two reaches row 1. Commands whose content is missing or malformed are refused
// when they would have to be compared with the block.
it.each([
  [{ cmd: 'value', changes: [[1, 1, 'x']] }, false],
  [{ cmd: 'value', changes: [[5, 5, 'x']] }, true],
  [{ cmd: 'value' }, false],
  [{ cmd: 'value', changes: [['x', 1]] }, false],
  [{ cmd: 'remove_row', index: 0, amount: 1 }, true],
  [{ cmd: 'remove_row', index: 0, amount: 2 }, false],
  [{ cmd: 'merge', range: [5, 5, 0, 0] }, false],
  [{ cmd: 'create_cf', cf: { ranges: ['D4', 'C3:D4'] } }, false],
  [{ cmd: 'set_filter', hiddenInfo: { show: [{ from: 4, to: 9 }] } }, true],
  [{ cmd: 'set_filter' }, false],
  [{ cmd: 'worksheet.delete' }, false],
  [{ cmd: 'worksheet.rename' }, true],
  [{ cmd: 'remove_rule', ruleId: 'r0' }, false],
  [{ cmd: 'fix_row', row: 1 }, true],
])('judges the command %j', (command, isAllowed) => {
  const { rules } = protect({})
  const record = { ...command, id: 'sh_1' }
  // The judged command stands second, behind a harmless one, so the answer must come from looking
  // at the whole list.
  const compound = { cmd: 'compound', actions: [{ cmd: 'fix_row', id: 'sh_1' }, record] }
  const judge = (one: typeof record | typeof compound, uid: number) =>
    rules.validateCommand(one, uid, [], false)
  // The creator passes even with malformed commands, because no rule is left to compare them with.
  expect([judge(record, 8), judge(compound, 8), judge(record, 1)]).toEqual([
    isAllowed,
    isAllowed,
    true,
  ])
})

it('refuses a list of commands in which something else stands', () => {
  const { rules } = protect({})
  const compound = { cmd: 'compound', actions: [null] }
  expect(rules.validateCommand(compound, 8, [], false)).toBe(false)
})

it('reads what it can of the rules of a damaged file', () => {
  const { workbook, rules } = protect()
  const rule = { sheetId: 'sh_1', creator: 1, description: '' }
  const damaged = [
    null,
    { ...rule, ruleId: 'r0', type: 'range', range: 'A1', acl: {} },
    { ...rule, ruleId: 'r1', type: 'worksheet', range: [null, 'A1:B2'], acl: null },
  ]
  // Goes straight to the store, as a file would, without events or a check for duplicate ids.
  workbook.getRuleStore().init(damaged as unknown as RuleJson[])
  expect(rules.list().map(({ range }) => range)).toEqual(['A1', ['A1:B2']])
  // An empty access list still is a list, so the stranger is rejected. Read as no list, it would
  // only give a warning.
  expect(rules.checkProtectedCoords('sh_1', [{ row: 0, col: 0 }], stranger)).toBe(REJECT)
})

it('lets rules follow their rows, and go with them', () => {
  const { workbook, rules } = protect(
    { range: '5:6' },
    { range: 'B2:B9' },
    { type: 'worksheet', range: ['A5:C6', 'D9'] },
  )
  const { controller } = workbook.getSheetById('sh_1')!
  const getRanges = () => rules.list().map(({ range }) => range)
  // Collects the ids from the events, to show that a rule which goes with its rows is announced
  // exactly once.
  const removed: string[] = []
  workbook.getController().on('removeRule', ({ id }) => removed.push(id))
  controller.alterGrid('insert_row', 0, 1)
  expect(getRanges()).toEqual(['6:7', 'B3:B10', ['A6:C7', 'D10']])
  // Takes out rows 6 and 7. That is all of r0 and all of the excluded A6:C7, but the worksheet
  // rule lives on with its other block, moved up from D10 to D8.
  controller.alterGrid('remove_row', 5, 2)
  expect(getRanges()).toEqual(['B3:B8', ['D8']])
  expect(removed).toEqual(['r0'])
})
