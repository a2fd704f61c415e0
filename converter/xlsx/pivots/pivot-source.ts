/*
 * Turns the attributes of a pivot source into a sheet's id and zero-based corners. Without a name
 * the reference is used directly; with one, tables are asked before defined names. Each way ends
 * in `locate`, which gives undefined when the sheet or the area isn't found.
 */
import type { PivotSource } from '#sheet/pivot/pivot-json.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type Area, readArea, readSheetArea } from '../area.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import type { WorkbookSheet } from '../read-workbook.ts'

/** The cells that a pivot table sums up: a range, a table, or what a name stands for. */
export function findPivotSource(
  { ref, sheet, name }: XmlElement['attributes'],
  sheets: readonly WorkbookSheet[],
  formulas: FormulaContext,
): PivotSource | undefined {
  const idOf = (title: string) => {
    // The comparison below is exact, so the spelling that `formulas` has for the sheet comes
    // first.
    const ownTitle = formulas.findSheetName(title) ?? title
    return sheets.find(one => one.name === ownTitle)?.id
  }
  const locate = (title: string, area: Area | undefined): PivotSource | undefined => {
    const sheetId = idOf(title)
    return area && sheetId !== undefined ? { sheetId, range: toCorners(area) } : undefined
  }
  if (name === undefined) return locate(sheet ?? '', readArea(ref))
  const table = formulas.tables.get(name.toLowerCase())
  if (table) {
    const { sheetName, area, totalsRows } = table
    // Totals aren't data: with one such row, a `bottom` of 9 becomes 8.
    return locate(sheetName, { ...area, bottom: area.bottom - totalsRows })
  }
  const named = readSheetArea(formulas.definitionOf(name, sheet ?? '') ?? '')
  return named && locate(named.sheetName, named.area)
}

function toCorners({ top, left, bottom, right }: Area): PivotSource['range'] {
  return { from: { row: top, col: left }, to: { row: bottom, col: right } }
}
