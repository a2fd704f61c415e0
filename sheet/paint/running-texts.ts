import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { applyPivot, createTextInfo } from './cell-descs.ts'
import { findRoom } from './fit-text.ts'
import { keepInCell } from './keep-in-cell.ts'
import { type DrawnText, layoutCell } from './layout-cell.ts'
import { getOverflowWidth, indentOf, type Overflow } from './overflow-width.ts'
import { inset } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import type { RowNeighbours } from './row-neighbours.ts'

/** A text that is wider than its cell, and runs over those beside it. */
interface RunningText {
  readonly text: DrawnText
  readonly fore: CellForeDesc
  readonly overflow: Overflow
}

/** Empty cells between two texts */
interface FreeCells {
  /** the first that has room */
  readonly col: number
  /** px of it that the text before it fills */
  readonly taken: number
}

export const allFree: FreeCells = { col: 0, taken: 0 }

/** Finds the texts that run over other cells, wherever they begin in a row. */
export class RunningTexts {
  readonly #scene: RenderScene
  readonly #neighbours: RowNeighbours

  constructor(scene: RenderScene, neighbours: RowNeighbours) {
    this.#scene = scene
    this.#neighbours = neighbours
  }

  /** Undefined where the text of the cell stays in it. */
  read(row: number, col: number): RunningText | undefined {
    const { sheet, cols } = this.#scene
    if (sheet.getComputedCellStyle(row, col).getAlignment().wrap) return undefined
    const text = layoutCell(sheet, row, col)
    if (!text) return undefined
    const fore = createTextInfo(sheet, row, col, text)
    if (fore.rotation || fore.shrinks || fore.repeats) return undefined
    applyPivot(fore, sheet, sheet.getCellProperty(row, col, 'pivot'))
    const width = cols.sizeOf(col)
    if (text.block.getWidth() <= findRoom(width, fore)) return undefined
    if (keepInCell(this.#scene, this.#neighbours, { row, col }, text, fore)) return undefined
    const overflow = getOverflowWidth(width, text.block, fore.halign, indentOf(fore))
    return { text, fore, overflow }
  }

  /**
   * Where two texts run towards each other, the first has the room between them that it needs.
   * Gives what is free for the text of `col`.
   */
  findFirstFree(row: number, col: number): FreeCells {
    const { sheet, cols } = this.#scene
    const source = this.#neighbours.findTextBeyond(row, col, -1)
    const running = source && this.read(row, source.col)
    if (!running) return allFree
    let reach = sheet.isRtl() ? running.overflow.left : running.overflow.right
    let at = source.col + 1
    for (; reach > inset && at < col; at++) {
      const width = cols.sizeOf(at)
      if (reach < width) return { col: at, taken: reach }
      reach -= width
    }
    return { col: at, taken: 0 }
  }
}
