/*
 * Builds the commands that change number formats, set one style property or clear the styles of
 * ranges. Each builder awaits the context's demands for the sheet and ranges, reads the cells
 * whose values must follow, and returns records: the style commands first, then at most one value
 * command. The builders for a format code only work out the new values and leave the rest to
 * buildDataAndFormat, which demands the ranges and joins both parts. Rows that a filter hides can
 * differ from the rest, so the cells to rewrite are listed apart from the ranges to style.
 */
import type { StyleType } from '../../model/style/cell-style-setters.ts'
import { isRichTextJSON, normalizeRichText } from '../../model/style/rich-text.ts'
import { type RichTextJson, RichTextValue } from '../../model/style/rich-text-value.ts'
import { unionRanges } from '../../range/range-sets.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { createValueCommand } from '../commands/cell-commands.ts'
import type { CellEntry } from '../commands/command-record.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { buildStyleCommands } from './style-commands.ts'
import { listVisibleCells, readVisibleCells } from './visible-cells.ts'

/**
 * Under the text format, numbers become the text that they show. Under any other, texts are read anew as if typed. Rows
 * that a filter hides get the format, too, but keep their values.
 */
export async function buildFormat(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  code: string | null,
): Promise<Records> {
  await context.demandSheet(id)
  const cells = await readVisibleCells(context, id, ranges, ['v', 'renderDesc'])
  const changes = cells.flatMap(({ row, col, v: value, renderDesc }): CellEntry[] => {
    // Undefined here means that the cell holds neither a string nor a rich text, so the lines
    // below use it to tell numbers from texts.
    const plain = plainTextOf(value)
    if (isEmptyValue(value) || plain?.startsWith('=')) return []
    // A number shown as "4.50" becomes the text "4.50", while cells that already hold text need no
    // entry.
    if (code === '@') return plain === undefined ? [[row, col, renderDesc?.v]] : []
    // A string goes back as it is, since writing it again is what has it read anew. A rich text is
    // reduced to its bare text.
    return plain === undefined ? [] : [[row, col, plain]]
  })
  return buildDataAndFormat(context, id, ranges, changes, code)
}

export async function buildDatetime(
  context: EditContext,
  id: string,
  value: unknown,
  ranges: readonly SheetRange[],
  code: string | null,
): Promise<Records> {
  await context.demandSheet(id)
  const cells = await listVisibleCells(context, id, ranges)
  // Each listed cell gets the same value, while the format goes to the whole ranges, with the
  // cells that the list leaves out.
  const changes = cells.map(({ row, col }) => [row, col, value] as const)
  return buildDataAndFormat(context, id, ranges, changes, code)
}

export async function buildDataAndFormat(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  changes: readonly CellEntry[],
  code: string | null,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  const records = buildStyleCommands({ sheet, ranges, type: 'Format', value: code })
  return changes.length > 0 ? [...records, createValueCommand(id, changes, 'format')] : records
}

export async function buildClearedFormat(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  const cells = await readVisibleCells(context, id, ranges, ['v'])
  // Fonts inside a rich text are part of the value, so clearing the style alone would leave them.
  // Other values get no entry.
  const changes = cells.flatMap(({ row, col, v }): CellEntry[] =>
    isRichTextJSON(v) ? [[row, col, plainTextOf(v)]] : [],
  )
  // The type 'Format' is not among the four, so number formats stay as they are.
  const records = (['Font', 'Fill', 'Alignment', 'Border'] as const).flatMap(type =>
    buildStyleCommands({ sheet, ranges, type, value: null, overwrite: true }),
  )
  return changes.length > 0 ? [...records, createValueCommand(id, changes, 'clearFormat')] : records
}

/** One property of a style, such as bold. Texts with fonts of their own follow. Rows that a filter hides stay as they are. */
export async function buildStyleMeta(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  type: StyleType,
  key: string,
  value: unknown,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  // The 0 keeps an empty list of ranges from giving -Infinity. The row is then capped at the last
  // one of the sheet, as a range may reach beyond it.
  const last = Math.max(0, ...ranges.map(range => range.getBottomRightCorner().row))
  const filtered = await context.dataBridge.getFilteredRows(
    id,
    0,
    Math.min(last, sheet.rowCount - 1),
  )
  const isSkipped = (row: number) => filtered[row] ?? false
  const records = buildStyleCommands({ sheet, ranges, type, value: { [key]: value }, isSkipped })
  // The other types live only in the style of the cell. A font can also sit in the runs of a rich
  // text, where it would hide the new one.
  if (type !== 'Font') return records
  // Normalizing works on clones, so the ranges of the caller stay as they were given.
  const areas = unionRanges(ranges.map(range => range.clone().normalize().toArray()))
  const cells = await readVisibleCells(
    context,
    id,
    areas.map(area => SheetRange.fromArray(area)),
    ['v'],
  )
  const changes = cells.flatMap(({ row, col, v: text }): CellEntry[] =>
    isRichTextJSON(text) ? [[row, col, setRunFonts(text, key, value)]] : [],
  )
  return changes.length > 0 ? [...records, createValueCommand(id, changes, 'format')] : records
}

/**
 * An empty string comes back as itself, not as undefined.
 */
function plainTextOf(value: unknown): string | undefined {
  if (isRichTextJSON(value)) return RichTextValue.fromJSON(value).getText()
  return typeof value === 'string' ? value : undefined
}

function setRunFonts(json: RichTextJson, key: string, value: unknown): RichTextJson {
  const text = RichTextValue.fromJSON(json).setCellStyle({ [key]: value })
  return normalizeRichText(text).toJSON()
}
