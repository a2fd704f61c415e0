import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { CellPlace } from '../../../xlsx/sheet-xml.ts'

interface Block {
  readonly top: number
  readonly left: number
  readonly right: number
  bottom: number
}

/** for each rule. Only sheets whose rules change from cell to cell have more. */
const mostBlocks = 2000

/**
 * The cells that each rule holds for. Files name the rule in every cell: these are added row by row from the top, and
 * joined to blocks.
 */
export class CellAreas {
  readonly #blocks = new Map<string, Block[]>()
  /** the last block of each rule between the same columns: only that one may go on in the next row */
  readonly #latest = new Map<string, Block>()

  /** `rule` is a name. It holds for `count` cells beside each other, from this place on. */
  add(rule: string, { row, col }: CellPlace, count: number): void {
    const blocks = this.#blocks.get(rule) ?? []
    this.#blocks.set(rule, blocks)
    const right = col + count - 1
    const key = `${col} ${right} ${rule}`
    const above = this.#latest.get(key)
    if (above?.bottom === row - 1) above.bottom = row
    else if (blocks.length < mostBlocks) {
      const block = { top: row, left: col, right, bottom: row }
      blocks.push(block)
      this.#latest.set(key, block)
    }
  }

  get rules(): readonly string[] {
    return [...this.#blocks.keys()]
  }

  /** The cells as modern files list them, and the upper left corner of all: formulas of the rule are written for that. */
  find(rule: string): CellPlace & { readonly ranges: string } {
    const blocks = this.#blocks.get(rule) ?? []
    const ranges = blocks.map(({ top, left, bottom, right }) => {
      return `${coordToLabel({ row: top, col: left })}:${coordToLabel({ row: bottom, col: right })}`
    })
    const col = blocks.reduce((least, { left }) => Math.min(least, left), blocks[0]?.left ?? 0)
    return { ranges: ranges.join(' '), row: blocks[0]?.top ?? 0, col }
  }
}
