/*
 * Turns a choice of border into command records. Each builder first has the sheet and the ranges
 * approved, then works out which cells get which lines. Named kinds become one command for cells;
 * drawing or removing all lines goes through `buildEverySide`, which writes whole rows and columns
 * as such and also clears the adjoining lines beside them.
 */
import {
  type BorderPattern,
  type BorderReader,
  borderPatternCells,
  mergeBorderPatterns,
} from '../../model/style/border-patterns.ts'
import type { BorderValue } from '../../model/style/border-sides.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { createDimensionStyleCommand, createStyleCommand } from '../commands/cell-commands.ts'
import type { CommandRecord, LineEntry } from '../commands/command-record.ts'
import type { EditableSheet, EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { buildStyleCommands, extentOf, replacesLook } from './style-commands.ts'

/** "all" is missing: it draws whole rows and columns as such (`buildAllBorder`). */
const kinds = new Set([
  'top',
  'right',
  'bottom',
  'left',
  'outer',
  'horizontal',
  'vertical',
  'inner',
])

/**
 * Works on a normalized copy, so the caller's range stays as it was.
 */
const patternsOf = (
  { rowCount, colCount }: EditableSheet,
  range: SheetRange,
  kind: string,
  border: BorderValue,
) => borderPatternCells(rowCount, colCount, range.clone().normalize(), kind, border)

/** The lines that cells have now */
function createReader({ workbook }: EditContext, id: string): BorderReader {
  const sheet = workbook.getSheetById(id)
  // Reads the computed style, not just the cell's own. Without the sheet there are no lines to
  // report.
  return (row, col) => sheet?.getComputedCellStyle(row, col).getBorder().b
}

export function toBorderCommand(
  context: EditContext,
  id: string,
  patterns: readonly BorderPattern[],
  overwrite?: boolean,
  source?: string,
): ReturnType<typeof createStyleCommand> {
  // Patterns of several ranges are merged into one set of changes, with the present lines at hand,
  // so a single command carries them all.
  const changes = mergeBorderPatterns(patterns, createReader(context, id))
  return createStyleCommand(id, 'Border', changes, overwrite, source)
}

/** `kind` may have more behind an underscore, as "outer_all" has. That makes no difference. */
export async function buildBorder(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  kind: string,
  border: BorderValue,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  demand(ranges.length > 0)
  await context.demandRanges(id, ranges)
  // "outer_all" becomes "outer". An empty kind, or "all", isn't in the set and is refused.
  const [name = ''] = kind.split('_')
  demand(kinds.has(name))
  const patterns = ranges.flatMap(range => patternsOf(sheet, range, name, border))
  return [toBorderCommand(context, id, patterns)]
}

/** The line between two cells is stored with one of them: those around lose theirs. */
function clearNeighbours(sheet: EditableSheet, range: SheetRange): CommandRecord[] {
  const [top, left, bottom, right] = range.clone().normalize().toArray()
  const extent = extentOf(range, sheet)
  const clear = (dim: 'row' | 'col', lines: readonly (LineEntry | false)[]) =>
    createDimensionStyleCommand(
      sheet.id,
      dim,
      'Border',
      lines.filter(line => line !== false),
      replacesLook,
    )
  if (extent === 'rows') {
    // For rows 3 to 5, row 2 loses its bottom line and row 6 its top one. At the sheet's edge the
    // entry is `false` and is filtered out.
    const above = top > 0 && ([top - 1, { bottom: null }] as const)
    const below = bottom + 1 < sheet.rowCount && ([bottom + 1, { top: null }] as const)
    return [clear('row', [above, below])]
  }
  const before = left > 0 && ([left - 1, { right: null }] as const)
  const behind = right + 1 < sheet.colCount && ([right + 1, { left: null }] as const)
  // Ranges of plain cells get no command here.
  return extent === 'cols' ? [clear('col', [before, behind])] : []
}

/** All lines of whole rows, columns and sheets as such, and those of other cells one by one */
function buildEverySide(
  context: EditContext,
  sheet: EditableSheet,
  ranges: readonly SheetRange[],
  border: BorderValue,
): CommandRecord[] {
  // With `skipCells`, ranges that are neither whole rows nor whole columns are left to the cell
  // patterns below.
  const request = { sheet, ranges, value: border, overwrite: true, skipCells: true }
  const records = buildStyleCommands({ ...request, type: 'Border' })
  // The whole sheet takes in the other ranges, and has nothing around it.
  if (ranges.some(range => extentOf(range, sheet) === 'sheet')) return records
  const neighbours = ranges.flatMap(range => clearNeighbours(sheet, range))
  const cells = ranges
    .filter(range => extentOf(range, sheet) === 'cells')
    .map(range => toBorderCommand(context, sheet.id, patternsOf(sheet, range, 'all', border)))
  return [...records, ...neighbours, ...cells]
}

export async function buildAllBorder(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  border: BorderValue,
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  demand(ranges.length > 0)
  await context.demandRanges(id, ranges)
  const merged: SheetRange[] = []
  for (const range of ranges) {
    const { row, col } = range.getTopLeftCorner()
    const around = await context.dataBridge.getMergedRange(id, row, col)
    // Only a range that is exactly one merged cell counts. A larger range that merely contains one
    // is drawn like any other.
    if (around?.isEqual(range)) merged.push(range)
  }
  // A merged cell has no lines inside, so its outline is all there is to draw.
  const outlines = merged.flatMap(range => patternsOf(sheet, range, 'outer', border))
  // Compares by identity, which works because `merged` holds the very objects from `ranges`.
  const others = ranges.filter(range => !merged.includes(range))
  return [
    ...(outlines.length > 0 ? [toBorderCommand(context, id, outlines)] : []),
    ...(others.length > 0 ? buildEverySide(context, sheet, others, border) : []),
  ]
}

/**
 * Removing is drawing `null` on every side, so lines stored with the neighbours of whole rows and
 * columns go too. Merged cells aren't singled out here.
 */
export async function buildNoBorder(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  const sheet = await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  return buildEverySide(context, sheet, ranges, null)
}
