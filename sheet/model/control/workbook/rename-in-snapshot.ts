import { isRecord } from '#common/is-record.ts'
import { own } from '#common/own.ts'
import { fromA1ToR1C1, fromR1C1ToA1, getFormulaBoundCoord } from '../../../syntax/r1c1.ts'
import { renameSheetInFormula } from '../../../syntax/rewrite-references.ts'
import type { CellJson, FeatureJson, SheetSnapshot } from '../../workbook/snapshot.ts'

/**
 * Has every formula of the sheet follow the new name of a sheet, perhaps its own. Changes the snapshot.
 * False for a damaged one, without the lists of drawings or conditional formats that every saved sheet has.
 */
export function renameSheetInSnapshot(
  snapshot: SheetSnapshot,
  oldName: string,
  newName: string,
): boolean {
  if (oldName === newName) return true
  const rename = (formula: string) => renameSheetInFormula(formula, oldName, newName)
  const renameRelative = (formula: string) => {
    const { row, col } = getFormulaBoundCoord(formula, undefined)
    return fromA1ToR1C1(rename(fromR1C1ToA1(formula, row, col)), row, col)
  }
  for (const row of Object.values(snapshot.cells ?? {})) {
    for (const cell of Object.values(row ?? {})) {
      if (typeof cell?.v !== 'string' || !cell.v.startsWith('=')) continue
      // Read-only for all who share a snapshot. This one is still its maker's own.
      const changed: { v?: CellJson['v'] } = cell
      changed.v = `=${rename(cell.v.slice(1))}`
    }
  }
  const { validation, cfs, drawing } = snapshot
  for (const rule of Object.values(validation ?? {})) renameMembers(rule, ['f1', 'f2'], rename)
  if (!Array.isArray(cfs)) return false
  for (const rule of cfs) {
    renameMembers(rule, ['f1', 'f2'], rename)
    if (isRecord(rule)) renameMembers(own(rule, 'texts'), ['f1', 'f2', 'text'], renameRelative)
  }
  if (!Array.isArray(drawing)) return false
  for (const one of drawing as readonly (FeatureJson | null)[]) {
    const chartObj = one?.type === 'chart' ? one.chartObj : undefined
    if (!isRecord(chartObj)) continue
    renameMembers(chartObj, ['displayRange'], rename)
    const { plotArea } = chartObj
    const series = isRecord(plotArea) && Array.isArray(plotArea.series) ? plotArea.series : []
    for (const one of series) renameMembers(one, ['tx', 'cat', 'val'], rename)
  }
  return true
}

/** Gives an empty text where the JSON can't be read, or isn't that of a sheet. */
export function renameSheetInSnapshotText(text: string, oldName: string, newName: string): string {
  let snapshot: unknown
  try {
    snapshot = JSON.parse(text)
  } catch {
    return ''
  }
  if (!isRecord(snapshot)) return ''
  // A damaged sheet is copied as far as it can be read.
  renameSheetInSnapshot(snapshot, oldName, newName)
  return JSON.stringify(snapshot)
}

function renameMembers(
  record: unknown,
  names: readonly string[],
  rename: (formula: string) => string,
): void {
  if (!isRecord(record)) return
  for (const name of names) {
    const value = own(record, name)
    if (typeof value === 'string') Reflect.set(record, name, rename(value))
  }
}
