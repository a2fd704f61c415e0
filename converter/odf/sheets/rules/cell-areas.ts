import { coordToLabel } from '#sheet/syntax/coord-labels.ts'

interface Block {
  readonly top: number
  readonly left: number
  readonly right: number
  bottom: number
}

/** More stretches come from sheets whose rules change from cell to cell. */
const mostBlocks = 2000

/** The cells that a rule holds for, which files tell cell by cell: rows of them come from the top down. */
export class CellAreas {
  readonly #blocks = new Map<string, Block[]>()

  /** `rule` names it; the cells reach from `col` on over `count` columns. */
  add(rule: string, row: number, col: number, count: number): void {
    const blocks = this.#blocks.get(rule) ?? []
    this.#blocks.set(rule, blocks)
    const right = col + count - 1
    const above = blocks.findLast(
      block => block.left === col && block.right === right && block.bottom === row - 1,
    )
    if (above) above.bottom = row
    else if (blocks.length < mostBlocks) blocks.push({ top: row, left: col, right, bottom: row })
  }

  get rules(): readonly string[] {
    return [...this.#blocks.keys()]
  }

  /** The areas as modern files list them, and the cell that their rules are written for there. */
  find(rule: string): { readonly ranges: string; readonly row: number; readonly col: number } {
    const blocks = this.#blocks.get(rule) ?? []
    const ranges = blocks.map(({ top, left, bottom, right }) => {
      return `${coordToLabel({ row: top, col: left })}:${coordToLabel({ row: bottom, col: right })}`
    })
    const col = blocks.reduce((least, { left }) => Math.min(least, left), blocks[0]?.left ?? 0)
    return { ranges: ranges.join(' '), row: blocks[0]?.top ?? 0, col }
  }
}
