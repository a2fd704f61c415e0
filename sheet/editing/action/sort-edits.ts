import type { Sheet } from '../../model/cells/sheet.ts'
import { getInputParser } from '../../model/locale/input-parser.ts'
import { Message } from '../../model/workbook/message.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import {
  createAutofillDataCommand,
  createAutofillNumberFormatCommand,
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
  createMoveRangeCommand,
  createSortCommand,
  createUnmergeOverlapsCommand,
} from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import type { SortKey, SortSettings } from '../plugins/sort-plugin.ts'
import { type DuplicateRows, findDuplicateRows } from './duplicate-rows.ts'
import type { EditContext } from './edit-context.ts'
import { confirmOverwriting } from './range-edits.ts'
import { demand, type Records, refuse } from './refusal.ts'
import { type SplitTextOptions, splitText } from './split-text.ts'

export async function buildSorted(
  context: EditContext,
  id: string,
  range: SheetRange,
  keys: readonly SortKey[],
  settings: SortSettings = {},
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandRanges(id, [range])
  const [, left, , right] = range.toArray()
  const merges = await context.dataBridge.getMergedOverlap(id, [range])
  const tall = merges.filter(merged => merged.getHeight() > 1)
  const overhanging = merges.filter(merged => {
    const [, from, , to] = merged.toArray()
    return merged.getHeight() === 1 && (from < left || to > right)
  })
  if (tall.length > 0 || overhanging.length > 0) {
    const labels = [rangesToLabels(tall), rangesToLabels(overhanging)]
    await context.uiBridge.onAlert(Message.SORT_MERGED, labels)
    refuse()
  }
  const sorted = await context.dataBridge.getRowOrder(id, range, keys, settings)
  demand(sorted)
  await context.demandNoPivot(id, [range])
  return sorted.rowOrder.length > 0 ? [createSortCommand(id, sorted.rowOrder, sorted.range)] : []
}

function rowsOf({ dataRange, cellHeight }: DuplicateRows, place: number): SheetRange {
  const [top, left, , right] = dataRange.toArray()
  const first = top + place * cellHeight
  return new SheetRange(first, left, first + cellHeight - 1, right)
}

/** Records that stay close up; behind them the cells are emptied. */
export async function buildNoDuplicates(
  context: EditContext,
  sheet: Sheet,
  range: SheetRange,
  columns: readonly boolean[],
  hasHeader: boolean,
): Promise<{ readonly records: Records; readonly result: DuplicateRows }> {
  const id = sheet.sheetId
  const result = findDuplicateRows(sheet, range, columns, hasHeader)
  demand(result, Message.REMOVE_DUP_NOT_ALIGNED)
  const { dataRange, remainRows, remainCount, deletedCount, cellHeight } = result
  await context.demandRanges(id, [dataRange])
  await context.demandNoPivot(id, [dataRange])
  const stays = new Set(remainRows)
  const places = Array.from({ length: remainCount + deletedCount }, (_, place) => place)
  const isHiddenGone = places
    .filter(place => !stays.has(place))
    .some(place =>
      rowsOf(result, place)
        .listRows()
        .some(row => sheet.isHiddenRow(row)),
    )
  if (isHiddenGone) {
    const answer = context.uiBridge.onConfirm(Message.REMOVE_DUP_HIDDEN_ROW)
    demand(await answer.catch(() => false))
  }
  const records: CommandRecord[] = remainRows.flatMap((from, to) =>
    from === to
      ? []
      : [createMoveRangeCommand(id, rowsOf(result, from), rowsOf(result, to), false)],
  )
  if (deletedCount > 0) {
    const [top, left, bottom, right] = dataRange.toArray()
    const tail = new SheetRange(top + remainCount * cellHeight, left, bottom, right)
    records.push(createClearRangeRelatedCommand(id, tail, false))
    records.push(createClearRangeDataCommand(id, tail))
  }
  return { records, result }
}

/** One column becomes several. Fields are read as if they had been typed. */
export async function buildSplitText(
  context: EditContext,
  sheet: Sheet,
  given: SheetRange,
  options: SplitTextOptions,
  selectTarget: (target: SheetRange) => () => void,
): Promise<Records> {
  const id = sheet.sheetId
  const range = given.clone().normalize()
  const { from, to } = range
  const texts = await context.dataBridge.getRangeRenderedTexts(id, from, to)
  demand(texts.length > 0)
  const split = texts.map(([text = '']) => splitText(text, options))
  const width = Math.max(...split.map(fields => fields.length))
  const target = new SheetRange(from.row, from.col, to.row, from.col + width - 1)
  const selectAsBefore = selectTarget(target)
  try {
    await context.demandRanges(id, [target])
  } catch (error) {
    selectAsBefore()
    throw error
  }
  await context.demandNoPivot(id, [target])
  const others = new SheetRange(from.row, from.col + 1, to.row, from.col + width - 1)
  if (width > 1) await confirmOverwriting(context, id, [others])
  const parser = getInputParser(context.workbook.getLocale())
  const fields = split.map(row =>
    Array.from({ length: width }, (_, at) => {
      const text = row[at]
      const parsed = text === undefined ? null : parser.parse(text)
      return { value: parsed ? parsed.v : (text ?? null), code: parsed?.fc ?? 'General' }
    }),
  )
  const look = await context.dataBridge.getAutofillObject(id, from, to, ['format'], 'down', true)
  demand(look)
  const data = fields.map(row => row.map(({ value }) => value))
  const codes = fields.map(row => row.map(({ code }) => code))
  return [
    createUnmergeOverlapsCommand(id, target),
    createAutofillDataCommand(id, target, { ...look, data }),
    createAutofillNumberFormatCommand(id, target, codes),
  ]
}
