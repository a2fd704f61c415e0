import type { StyleType } from '../../model/style/cell-style-setters.ts'
import { isRichTextJSON, normalizeRichText } from '../../model/style/rich-text.ts'
import { type RichTextJson, RichTextValue } from '../../model/style/rich-text-value.ts'
import { Message } from '../../model/workbook/message.ts'
import { boundingCoords, type Coord } from '../../range/coord.ts'
import { unionRanges } from '../../range/range-sets.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import type { CellAnswers } from '../bridge/cell-queries.ts'
import { createValueCommand } from '../commands/cell-commands.ts'
import type { CellEntry } from '../commands/command-record.ts'
import { createRemoveInternalLinkCommand } from '../commands/drawing-commands.ts'
import { createExpandFilterRangeCommand } from '../commands/filter-commands.ts'
import type { EditContext } from './edit-context.ts'
import { createMissingLines, demandRoom } from './missing-lines.ts'
import type { Records } from './records.ts'
import { buildStyleCommands } from './style-commands.ts'

const cellRange = (row: number, col: number) => new SheetRange(row, col, row, col)

/** Leaves out rows that a filter hides: nobody sees them change. */
async function listVisibleCells(
  { dataBridge }: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Coord[]> {
  const cells: Coord[] = []
  for (const range of ranges) {
    const first = range.getTopLeftCorner().row
    const filtered = await dataBridge.getFilteredRows(id, first, range.getBottomRightCorner().row)
    for (const cell of range.iterateCoords()) if (!filtered[cell.row - first]) cells.push(cell)
  }
  return cells
}

/** Like `listVisibleCells`, for cells that may hold something: most of a whole column was never used. */
export async function readVisibleCells<Key extends keyof CellAnswers>(
  { dataBridge, workbook }: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  keys: readonly Key[],
): Promise<(Coord & Pick<CellAnswers, Key>)[]> {
  const usedRows = workbook.getSheetById(id)?.getDataModel().getRowLength() ?? 0
  const cells: (Coord & Pick<CellAnswers, Key>)[] = []
  for (const range of ranges) {
    const [from, { row: last, col }] = [range.getTopLeftCorner(), range.getBottomRightCorner()]
    const to = { row: Math.min(last, usedRows - 1), col }
    if (to.row < from.row) continue
    const answers = await dataBridge.getRangeCellByKey(id, from, to, keys)
    const filtered = await dataBridge.getFilteredRows(id, from.row, to.row)
    for (const [i, row] of answers.entries()) {
      if (filtered[i]) continue
      for (const [j, cell] of row.entries()) {
        cells.push({ row: from.row + i, col: from.col + j, ...cell })
      }
    }
  }
  return cells
}

export async function buildValues(
  context: EditContext,
  id: string,
  changes: readonly CellEntry[],
  source?: string,
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandCells(id, changes)
  const cells = changes.map(([row, col]) => cellRange(row, col))
  await context.demandNoPartOfPivot(id, cells, Message.PIVOT_TABLE_MODIFY_PARTIAL)
  const { to } = boundingCoords(changes.map(([row, col]) => ({ row, col })))
  const reached = [cellRange(to.row, to.col)]
  demandRoom(context.workbook, id, reached)
  const records = createMissingLines(context.workbook, id, reached)
  const [only] = changes
  // A value written right below a filter's range belongs to it.
  if (only && changes.length === 1 && !isEmptyValue(only[2])) {
    records.push(createExpandFilterRangeCommand(id, only[0], only[1]))
  }
  records.push(createValueCommand(id, changes, source))
  for (const [row, col, value] of changes) {
    if (!isEmptyValue(value)) continue
    const [[link = null] = []] = await context.dataBridge.getRangeHyperlink(
      id,
      { row, col },
      { row, col },
    )
    if (link) records.push(createRemoveInternalLinkCommand(id, link.id))
  }
  return records
}

function plainTextOf(value: unknown): string | undefined {
  if (isRichTextJSON(value)) return RichTextValue.fromJSON(value).getText()
  return typeof value === 'string' ? value : undefined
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

/** Under the text format, numbers become the text that they show. Under any other, texts are read anew as if typed. */
export async function buildFormat(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  code: string | null,
): Promise<Records> {
  await context.demandSheet(id)
  const cells = await readVisibleCells(context, id, ranges, ['v', 'renderDesc'])
  const changes = cells.flatMap(({ row, col, v: value, renderDesc }): CellEntry[] => {
    const plain = plainTextOf(value)
    if (isEmptyValue(value) || plain?.startsWith('=')) return []
    if (code === '@') return plain === undefined ? [[row, col, renderDesc?.v]] : []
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
  const changes = cells.map(({ row, col }) => [row, col, value] as const)
  return buildDataAndFormat(context, id, ranges, changes, code)
}

export async function buildClearedFormat(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  const cells = await readVisibleCells(context, id, ranges, ['v'])
  const changes = cells.flatMap(({ row, col, v }): CellEntry[] =>
    isRichTextJSON(v) ? [[row, col, plainTextOf(v)]] : [],
  )
  const records = (['Font', 'Fill', 'Alignment', 'Border'] as const).flatMap(type =>
    buildStyleCommands({ sheet, ranges, type, value: null, overwrite: true }),
  )
  return changes.length > 0 ? [...records, createValueCommand(id, changes, 'clearFormat')] : records
}

/** One property of a style, such as bold. Texts with fonts of their own follow. */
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
  const last = Math.max(0, ...ranges.map(range => range.getBottomRightCorner().row))
  const filtered = await context.dataBridge.getFilteredRows(
    id,
    0,
    Math.min(last, sheet.rowCount - 1),
  )
  const isSkipped = (row: number) => filtered[row] ?? false
  const records = buildStyleCommands({ sheet, ranges, type, value: { [key]: value }, isSkipped })
  if (type !== 'Font') return records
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

function setRunFonts(json: RichTextJson, key: string, value: unknown): RichTextJson {
  const text = RichTextValue.fromJSON(json).setCellStyle({ [key]: value })
  return normalizeRichText(text).toJSON()
}
