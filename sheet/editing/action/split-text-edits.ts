import type { Sheet } from '../../model/cells/sheet.ts'
import { getInputParser } from '../../model/locale/input-parser.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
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

/** Reads fields as if they had been typed. `codes` are the number formats that these call for. */
function readFields(locale: LocaleHelper, rows: readonly (readonly string[])[], width: number) {
  const parser = getInputParser(locale)
  const fields = rows.map(row =>
    Array.from({ length: width }, (_, at) => {
      const text = row[at]
      const parsed = text === undefined ? null : parser.parse(text)
      return { value: parsed ? parsed.v : (text ?? null), code: parsed?.fc ?? 'General' }
    }),
  )
  return {
    data: fields.map(row => row.map(({ value }) => value)),
    codes: fields.map(row => row.map(({ code }) => code)),
  }
}

/**
 * One column becomes several. `selectTarget` selects the cells that will be filled, so that the person sees which are
 * meant, and gives a function that selects what was selected before. It is called when these cells are protected.
 */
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
  const { data, codes } = readFields(context.workbook.getLocale(), split, width)
  const skipsFiltered = true
  const block = [from, to, ['format'], 'down', skipsFiltered] as const
  const look = await context.dataBridge.getAutofillObject(id, ...block)
  demand(look)
  return [
    ...createMissingLines(context.workbook, id, [target]),
    createUnmergeOverlapsCommand(id, target),
    createAutofillDataCommand(id, target, { ...look, data }),
    createAutofillNumberFormatCommand(id, target, codes),
  ]
}
