import { readValue, type ValueSource } from './cell-values.ts'
import type { StoredCell } from './scan-cells.ts'

/**
 * Has a formula keep what it gave when its file was stored, which is shown until the engine has worked out
 * its own result.
 */
export function withResult<Entry extends { readonly v?: unknown }>(
  entry: Entry,
  cell: StoredCell,
  source: ValueSource,
): Entry {
  if (!cell.formula || typeof entry.v !== 'string' || !entry.v.startsWith('=')) return entry
  const result = readValue(cell, source)
  if (result === undefined || typeof result === 'object') return entry
  // An error is read as a formula that gives it.
  const r = cell.type === 'e' ? String(result).replace(/^=/, '') : result
  // Not a copy: a formula that fills a block is only complete when the block ends.
  return Object.assign(entry, { r })
}
