import type { BinaryView } from '../container/binary-view.ts'

/** The texts of a table from `start` on, each after its length. One that is cut short ends the list. */
export function readStoredTexts(table: BinaryView, start = 0): string[] {
  const texts: string[] = []
  for (let at = start; at + 2 <= table.length; ) {
    const end = at + 2 + table.u16(at) * 2
    if (end > table.length) break
    texts.push(table.text(at + 2, table.u16(at)))
    at = end
  }
  return texts
}
