/*
 * Decides from the content of a command whether a protection rule lets it pass. The name of the
 * command picks a test from a table; the test works out which cells, lines or ranges are touched
 * and asks the rule about them. Fields of commands are untyped, so the tests check their shape and
 * numbers before they build a reference.
 */
import type { Axis } from '../../../range/coord.ts'
import { CellRangeRef, ColRangeRef, RowRangeRef } from '../../../syntax/references.ts'
import type { FeatureJson } from '../../workbook/snapshot.ts'
import type { ProtectionRule } from './protection-rule.ts'
import { parseRefRangeText } from './range-text.ts'

type CommandTest = (rule: ProtectionRule, command: FeatureJson) => boolean

/** Whether a rule lets a command pass for those whom it restricts. Commands come from other people too. */
export function isCommandAllowed(rule: ProtectionRule, command: FeatureJson): boolean {
  // The table is read only when a command comes, so it can stand further down. The tests that it
  // holds are constants and must stay above it.
  return tests.get(String(command.cmd))?.(rule, command) ?? true
}

/**
 * A change begins with its row and column. One refused cell refuses the whole command.
 */
const changesCells: CommandTest = (rule, { changes }) =>
  Array.isArray(changes) && changes.every(change => isCellAllowed(rule, change?.[0], change?.[1]))

const changesRange: CommandTest = (rule, { range }) => {
  if (!Array.isArray(range)) return false
  const [row1, col1, row2, col2] = range
  // The corners may come in either order: [4, 3, 1, 0] becomes row 1, column 0 to row 4, column 3.
  const from = { row: Math.min(row1, row2), col: Math.min(col1, col2) }
  const to = { row: Math.max(row1, row2), col: Math.max(col1, col2) }
  // Math.min gives NaN as soon as one of its two numbers is NaN, and so does Math.max, so looking
  // at one corner finds NaN in both.
  const isPlace = Number.isFinite(from.row + from.col)
  return isPlace && rule.isRangeAllowed(new CellRangeRef(from, to))
}

const changesRangeText: CommandTest = (rule, { range }) => isTextAllowed(rule, range)

/**
 * Rows that come into view count as much as rows that are hidden, so the spans of both lists have
 * to pass.
 */
const filtersRows: CommandTest = (rule, { hiddenInfo }) => {
  if (typeof hiddenInfo !== 'object' || hiddenInfo === null) return false
  const { show, hide } = hiddenInfo as FeatureJson
  return [show, hide]
    .flatMap(spans => (Array.isArray(spans) ? spans : []))
    .every(span => areLinesAllowed(rule, 'row', span?.from, span?.to))
}

const never: CommandTest = () => false

/**
 * Only a rule for the whole sheet guards its tab; rules of other types let these commands through.
 */
const changesTab: CommandTest = rule => rule.getType() !== 'worksheet'

/**
 * The rule is asked about the line that now stands at the index, not about the number of new
 * lines.
 */
function insertsAt(axis: Axis): CommandTest {
  return (rule, { index }) => areLinesAllowed(rule, axis, index, index)
}

function removesFrom(axis: Axis): CommandTest {
  // Without an amount one line goes.
  return (rule, { index, amount }) =>
    areLinesAllowed(rule, axis, index, Number(index) + (Number(amount) || 1) - 1)
}

function changesLines(axis: Axis): CommandTest {
  return (rule, { from, to }) => areLinesAllowed(rule, axis, from, to)
}

/**
 * A change begins with the number of its line, which is both the first and the last one asked
 * about.
 */
function stylesLines(axis: Axis): CommandTest {
  return (rule, { changes }) =>
    Array.isArray(changes) &&
    changes.every(change => areLinesAllowed(rule, axis, change?.[0], change?.[0]))
}

function movesLines(axis: Axis): CommandTest {
  return (rule, { start, amount1, amount2 }) => {
    const end = Number(start) + Number(amount1)
    return (
      areLinesAllowed(rule, axis, start, end - 1) && rule.isInsertable(axis, end + Number(amount2))
    )
  }
}

/** By the name of the command. One that isn't listed passes every rule. */
const tests: ReadonlyMap<string, CommandTest> = new Map([
  ['value', changesCells],
  ['font', changesCells],
  ['fill', changesCells],
  ['alignment', changesCells],
  ['border', changesCells],
  ['format', changesCells],
  ['quoteprefix', changesCells],
  ['note', changesCells],
  ['insert_row', insertsAt('row')],
  ['insert_col', insertsAt('col')],
  ['remove_row', removesFrom('row')],
  ['remove_col', removesFrom('col')],
  ['resize_row', changesLines('row')],
  ['hide_rows', changesLines('row')],
  ['show_rows', changesLines('row')],
  ['resize_col', changesLines('col')],
  ['hide_cols', changesLines('col')],
  ['show_cols', changesLines('col')],
  ['merge', changesRange],
  ['unmerge', changesRange],
  ['sort', changesRange],
  ['create_filter', changesRange],
  ['enable_filter', filtersRows],
  ['disable_filter', filtersRows],
  ['set_filter', filtersRows],
  ['create_validation', changesRangeText],
  ['remove_validation', changesRangeText],
  [
    'create_cf',
    (rule, { cf }) => {
      // A conditional format can cover several ranges, and each must be allowed.
      const ranges = (cf as FeatureJson | null | undefined)?.ranges
      return Array.isArray(ranges) && ranges.every(text => isTextAllowed(rule, text))
    },
  ],
  ['row_style', stylesLines('row')],
  ['col_style', stylesLines('col')],
  ['global_style', never],
  ['worksheet.delete', never],
  ['move_row', movesLines('row')],
  ['move_col', movesLines('col')],
  ['worksheet.rename', changesTab],
  ['worksheet.set_hidden', changesTab],
  ['worksheet.set_color', changesTab],
])

function isTextAllowed(rule: ProtectionRule, text: unknown): boolean {
  // Text that can't be read as a range is refused, since the rule can't be asked about it.
  const ref = parseRefRangeText(text)
  return ref !== null && rule.isRangeAllowed(ref)
}

// What isn't a number is refused: comparisons with NaN are false, so no rule would stop it.

function isCellAllowed(rule: ProtectionRule, row: unknown, col: unknown): boolean {
  // NaN or infinity in either number carries over into the sum, so one check does for both.
  const isPlace = Number.isFinite(Number(row) + Number(col))
  return isPlace && rule.isCoordsAllowed(Number(row), Number(col))
}

function areLinesAllowed(rule: ProtectionRule, axis: Axis, from: unknown, to: unknown): boolean {
  // Both ends belong to the span and may come in either order.
  const [first, last] = [Math.min(Number(from), Number(to)), Math.max(Number(from), Number(to))]
  if (!Number.isFinite(first) || !Number.isFinite(last)) return false
  return rule.isRangeAllowed(
    axis === 'row' ? new RowRangeRef(first, last) : new ColRangeRef(first, last),
  )
}
