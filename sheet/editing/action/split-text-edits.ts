import type { Sheet } from '../../model/cells/sheet.ts'
import { getInputParser } from '../../model/locale/input-parser.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import {
  createAutofillDataCommand,
  createAutofillNumberFormatCommand,
  createUnmergeOverlapsCommand,
} from '../commands/cell-commands.ts'
import type { EditContext } from './edit-context.ts'
import { createMissingLines, demandRoom } from './missing-lines.ts'
import { confirmOverwriting } from './range-edits.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { type SplitTextOptions, splitText } from './split-text.ts'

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
  const width = split.reduce((most, fields) => Math.max(most, fields.length), 0)
  const target = new SheetRange(from.row, from.col, to.row, from.col + width - 1)
  demandRoom(context.workbook, id, [target])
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
    ...createMissingLines(context.workbook, id, [target]),
    createUnmergeOverlapsCommand(id, target),
    createAutofillDataCommand(id, target, { ...look, data }),
    createAutofillNumberFormatCommand(id, target, codes),
  ]
}
