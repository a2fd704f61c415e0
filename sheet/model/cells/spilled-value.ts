/** The part of a formula's value that a cell shows, by its distance from the formula's own cell. */
export function pickSpilledValue(value: unknown, rowOffset: number, colOffset: number): unknown {
  if (!Array.isArray(value)) return rowOffset === 0 && colOffset === 0 ? value : null
  const row: unknown = value[rowOffset]
  if (Array.isArray(row)) return row[colOffset]
  return colOffset === 0 ? row : null
}
