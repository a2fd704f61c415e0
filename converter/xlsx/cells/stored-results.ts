import { type CellEntry, plainResult, readValue, type ValueSource } from './cell-values.ts'
import type { StoredCell } from './scan-cells.ts'

/**
 * Has a formula keep what it gave when its file was stored, which is shown until the engine has worked out
 * its own result.
 */
export function keepResult(entry: CellEntry, cell: StoredCell, source: ValueSource): void {
  if (!cell.formula || typeof entry.v !== 'string' || !entry.v.startsWith('=')) return
  const result = readValue(cell, source)
  if (result === undefined || typeof result === 'object') return
  entry.r = plainResult(result, cell.type === 'e')
}
