import { type SheetSection, sheetSections } from './features.ts'
import type { CellJson, SheetSnapshot, WorkbookSnapshot } from './snapshot.ts'
import type { Workbook } from './workbook.ts'

/** The wanted sheet or, where it is hidden, the nearest visible one, rather before than after it. */
export function chooseActiveSheet(
  { index: { order, sheets } }: WorkbookSnapshot,
  activeId: string | undefined,
): string | undefined {
  const isVisible = (id: string) => Object.hasOwn(sheets, id) && !sheets[id]!.hidden
  const start = activeId === undefined ? 0 : Math.max(order.indexOf(activeId), 0)
  return order.slice(0, start + 1).findLast(isVisible) ?? order.slice(start + 1).find(isVisible)
}

export function getSheetSnapshot(snapshot: WorkbookSnapshot, id: string): SheetSnapshot {
  const sheet = findSheetSnapshot(snapshot, id)
  if (!sheet) throw new Error(`The workbook lists the sheet ${id} but has no cells for it`)
  return sheet
}

export function findSheetSnapshot(
  snapshot: WorkbookSnapshot,
  id: string,
): SheetSnapshot | undefined {
  return Object.hasOwn(snapshot, id) ? snapshot[id as `sh_${string}`] : undefined
}

/**
 * The sections for which plugins are needed. Conditional formats that only compare cells with constants need none
 * without formulas.
 */
export function listNeededSections(
  snapshot: WorkbookSnapshot,
  needsFormulas: boolean,
): readonly SheetSection[] {
  const sheets = snapshot.index.order.map(id => findSheetSnapshot(snapshot, id))
  return listSections(sheets).filter(one => needsFormulas || one !== 'cfs')
}

/** The sections in which any of the sheets has something. */
export function listSections(
  sheets: readonly (SheetSnapshot | undefined)[],
): readonly SheetSection[] {
  const isFilled = (content: unknown) =>
    typeof content === 'object' && content !== null && Object.keys(content).length > 0
  return sheetSections.filter(section => sheets.some(sheet => isFilled(sheet?.[section])))
}

/**
 * Whether formulas are needed: for cells, or for rules that do more than compare these. Drawings and links only need
 * them where cells change.
 */
export function needsFormulasToShow(workbook: Workbook, snapshot: WorkbookSnapshot): boolean {
  const { needsFormulas = true, order } = snapshot.index
  const computes = (id: string) => {
    const sheet = findSheetSnapshot(snapshot, id)
    const findName = (name: string) => workbook.getNameManager().find(name, id)
    return sheet !== undefined && workbook.later?.hasComputingRules(sheet, findName)
  }
  return needsFormulas || order.some(computes)
}

/** rows, more than a screen shows first */
const firstRows = 100

/** Whether most formulas near the top have nothing to show before they are worked out. */
export function lacksResults({ cells }: SheetSnapshot): boolean {
  const rows = Object.values(cells ?? {}).slice(0, firstRows)
  const results = rows.flatMap(row =>
    Object.values(row ?? {}).flatMap(cell => (isCalculated(cell) ? [cell?.r] : [])),
  )
  return results.filter(result => result === undefined).length > results.length / 2
}

/** A formula that is nothing but an error, such as "=#REF!", has no result to lack. */
function isCalculated(cell: CellJson | null | undefined): boolean {
  return typeof cell?.v === 'string' && /^=[^#]/.test(cell.v)
}

/** Moves the sections out of the sheet, which is left without them. */
export function takeSections(
  sheet: SheetSnapshot,
  sections: readonly SheetSection[],
): SheetSnapshot {
  const taken: SheetSnapshot = {}
  for (const key of sections) {
    if (!(key in sheet)) continue
    Object.assign(taken, { [key]: sheet[key] })
    sheet[key] = null
  }
  return taken
}
