const letterA = 65

/** 0 is "A", 26 is "AA"; a negative index has no label. */
export function columnIndexToLabel(index: number): string {
  let label = ''
  for (let rest = index; rest >= 0; rest = Math.floor(rest / 26) - 1) {
    label = String.fromCharCode(letterA + (rest % 26)) + label
  }
  return label
}

export function rowIndexToLabel(index: number): string {
  return index < 0 ? '' : String(index + 1)
}

/** The label must consist of letters. */
export function columnLabelToIndex(label: string): number {
  const letters = label.toUpperCase()
  let count = 0
  for (let at = 0; at < letters.length; at++) {
    count = count * 26 + letters.charCodeAt(at) - letterA + 1
  }
  return count - 1
}

/** -1 when the label names no row. */
export function rowLabelToIndex(label: string): number {
  const row = Number.parseInt(label, 10)
  return row >= 1 ? row - 1 : -1
}

/** The name as it stands before "!" in a formula. */
export function escapeSheetName(name: string): string {
  return /^[A-Za-z0-9_]+$/.test(name) ? name : quoteSheetName(name)
}

/** As `escapeSheetName`, with quotes also where formulas need none. */
export function quoteSheetName(name: string): string {
  return `'${name.replaceAll("'", "''")}'`
}

/** What stands before a reference to another sheet, such as "Data!". Nothing without a name. */
export function toSheetPrefix(sheetName: string | undefined): string {
  return sheetName === undefined ? '' : `${escapeSheetName(sheetName)}!`
}

/** The name in a prefix as written, such as "Data!" or "'It''s'!". */
export function extractSheetName(prefix: string): string {
  if (!prefix.startsWith("'")) return prefix.slice(0, -1)
  return prefix.slice(1, -2).replaceAll("''", "'")
}

/** Whether formulas mean one sheet by both names: people write them in any letters. */
export function isSameSheetName(one: string | undefined, other: string | undefined): boolean {
  return one === other || (one !== undefined && one.toLowerCase() === other?.toLowerCase())
}
