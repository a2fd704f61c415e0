import type { TextBlock } from '#office/text/cells/text-block.ts'
import type { CellForeDesc, HorizontalAlignment } from '../cell/cell-fore-desc.ts'
import { type CellTextDesc, CellValueKind } from '../cell/cell-text-desc.ts'
import { pivotIndentWidth } from '../cell/pivot-indent.ts'
import { isEmptyValue } from '../shared/empty-value.ts'
import { applyPivot, createTextInfo } from './cell-descs.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import {
  findRoom,
  fitNumber,
  leastLineSqueeze,
  leastSqueeze,
  replaceNumber,
  squeezeInto,
} from './fit-text.ts'
import { type DrawnText, layoutCell } from './layout-cell.ts'
import { inset } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import { RowNeighbours } from './row-neighbours.ts'
import { isSlanting, keepStart } from './turned-text.ts'

/** px that a cell keeps free on both sides of its text together */
const insets = 2 * inset

/** px by which a text reaches out of its cell, as seen on the screen */
interface Overflow {
  readonly left: number
  readonly right: number
}

const none: Overflow = { left: 0, right: 0 }

/** Empty cells between two texts */
interface FreeCells {
  /** the first that has room */
  readonly col: number
  /** px of it that the text before it fills */
  readonly taken: number
}

const allFree: FreeCells = { col: 0, taken: 0 }

export function getOverflowWidth(
  cellWidth: number,
  text: TextBlock,
  halign: HorizontalAlignment,
  indent: number,
): Overflow {
  const excess = text.getWidth() + indent - cellWidth + insets
  if (excess <= 0) return none
  if (halign === 'right') return { left: excess, right: 0 }
  if (halign === 'center') return { left: excess / 2, right: excess / 2 }
  return { left: 0, right: excess }
}

/** Lets texts that are too wide run over the empty cells beside them, also from cells outside the view. */
export class TextOverflow {
  readonly #scene: RenderScene
  readonly #neighbours: RowNeighbours

  constructor(scene: RenderScene) {
    this.#scene = scene
    this.#neighbours = new RowNeighbours(scene)
  }

  spread(): void {
    const { rows, cols, merged } = this.#scene
    for (let rowPlace = 0; rowPlace < rows.count; rowPlace++) {
      for (let colPlace = 0; colPlace < cols.count; colPlace++) {
        const info = this.#scene.infoAt(rowPlace, colPlace)
        if (!info?.foreInfo) continue
        const { text, dropdownPadding, rotation } = info.foreInfo
        const area = merged.at(rowPlace, colPlace)
        const isAlone = dropdownPadding > 0 || area !== null
        if (text && isSlanting(rotation)) {
          // Such texts run side by side, each over the cells beside it, whether these are empty or not.
          info.textClipBound = this.#scene.findPaneRows(colPlace, rowPlace, area?.endRowIndex)
        } else if (text && isAlone) {
          // Also while a part of a merged cell is scrolled out.
          const width = area ? cols.sizeOfAll(area.startCol, area.endCol) : info.cellBound.width
          this.#fitInto(width, info.foreInfo, rowPlace, colPlace)
        } else if (text) this.#spreadText(rowPlace, colPlace, info, info.foreInfo)
        else if (!isAlone) this.#searchBeyondPane(rowPlace, colPlace, info)
      }
    }
  }

  /** For cells whose texts can't run over others. */
  #fitInto(width: number, fore: CellForeDesc, rowPlace: number, colPlace: number): void {
    const { sheet, cols, texts } = this.#scene
    if (fore.shrinks || fore.rotation || fore.repeats) return
    const drawn = texts[rowPlace * cols.count + colPlace]!
    const room = findRoom(width, fore)
    if (!drawn.desc.isNumber()) {
      const isWrapped = drawn.desc.laidOut?.width !== undefined
      squeezeInto(fore, room, isWrapped ? leastLineSqueeze : leastSqueeze)
    } else if (!fitNumber(sheet, drawn, fore, room)) replaceNumber(sheet, drawn, fore, room)
  }

  #spreadText(rowPlace: number, colPlace: number, info: CellRenderInfo, fore: CellForeDesc): void {
    if (fore.shrinks || fore.rotation || fore.repeats) return
    const text = fore.text!
    const { width } = info.cellBound
    if (text.getWidth() <= findRoom(width, fore)) return
    const { rows, cols, texts } = this.#scene
    const row = rows.indices[rowPlace]!
    const col = cols.indices[colPlace]!
    const drawn = texts[rowPlace * cols.count + colPlace]!
    if (this.#keepInCell(row, col, drawn, fore)) return

    const overflow = getOverflowWidth(width, text, fore.halign, indentOf(fore))
    // A text that only takes the inset beside it still stays in its cell.
    if (overflow.left > inset || overflow.right > inset) {
      this.#widen(rowPlace, colPlace, info, overflow)
    }
  }

  /**
   * Does what can be done for a text to be read whole in a cell that is narrower, and answers whether it stays
   * there. That depends on the sheet alone: while the sheet is scrolled, nothing changes.
   */
  #keepInCell(row: number, col: number, drawn: DrawnText, fore: CellForeDesc): boolean {
    const { sheet, cols } = this.#scene
    const width = cols.sizeOf(col)
    const room = findRoom(width, fore)
    const { wrap } = sheet.getComputedCellStyle(row, col).getAlignment()
    const [toLeft, toRight] = sheet.isRtl() ? ([1, -1] as const) : ([-1, 1] as const)
    if (drawn.desc.isNumber()) {
      if (fitNumber(sheet, drawn, fore, room)) return true
      const { right } = getOverflowWidth(width, drawn.block, 'left', pivotIndentWidth(fore))
      if (wrap || this.#neighbours.findFreeRoom(row, col, toRight, right) < right) {
        replaceNumber(sheet, drawn, fore, room)
        return true
      }
      // So that its first digits show. The room that a format stretches is gone.
      fore.beginAtLeft()
      fore.fill = null
      return false
    }
    if (beginsAtLeft(drawn.desc, fore)) fore.beginAtLeft()
    if (wrap) {
      squeezeInto(fore, room, leastLineSqueeze)
      return true
    }
    const { left, right } = getOverflowWidth(width, drawn.block, fore.halign, indentOf(fore))
    const isStopped =
      (left > 0 && this.#neighbours.findFreeRoom(row, col, toLeft, 1) === 0) ||
      (right > 0 && this.#neighbours.findFreeRoom(row, col, toRight, 1) === 0)
    return isStopped && squeezeInto(fore, room)
  }

  /** Extends the clip of the cell's text over neighbours that can take it, and takes the lines between away. */
  #widen(
    rowPlace: number,
    colPlace: number,
    info: CellRenderInfo,
    { left, right }: Overflow,
  ): void {
    const { sheet, rows, cols, infos } = this.#scene
    const clip = { ...(info.clipBound ?? info.cellBound) }
    const isScrolled = colPlace >= cols.fixedCount
    const first = isScrolled ? cols.fixedCount : 0
    const last = isScrolled ? cols.count - 1 : cols.fixedCount - 1
    const rowStart = rowPlace * cols.count

    let budget = sheet.isRtl() ? right : left
    const free =
      budget > inset
        ? this.#findFirstFree(rows.indices[rowPlace]!, cols.indices[colPlace]!)
        : allFree
    for (let at = colPlace - 1; budget > inset && at >= first; at--) {
      if (cols.indices[at]! < free.col || !this.#takesText(rowPlace, at)) break
      this.#removeLineBetween(infos[rowStart + at], infos[rowStart + at + 1])
      const taken = cols.indices[at] === free.col ? free.taken : 0
      // What is taken may be scrolled out.
      const width = Math.min(
        cols.headers[at]!.clipBound.width,
        cols.sizeOf(cols.indices[at]!) - taken,
      )
      clip.x -= width
      clip.width += width
      budget -= width
    }
    budget = sheet.isRtl() ? left : right
    for (let at = colPlace + 1; budget > inset && at <= last; at++) {
      if (!this.#takesText(rowPlace, at)) break
      this.#removeLineBetween(infos[rowStart + at - 1], infos[rowStart + at])
      const { width } = cols.headers[at]!.clipBound
      clip.width += width
      budget -= width
    }
    info.textClipBound = clip
  }

  /** A right border in the colour of the cell's fill tells the drawer to paint over the grid line (`coverGridLine`). */
  #removeLineBetween(left: CellRenderInfo | undefined, right: CellRenderInfo | undefined): void {
    const isOwn = left?.backInfo.borderRightColor || right?.backInfo.borderLeftColor
    if (isOwn && this.#scene.sheet.getDataModel().getGlobalInfo().keepsLines) return
    right?.backInfo.setLeftBorder(null)
    left?.backInfo.setRightBorder(left.backInfo.fill)
  }

  #takesText(rowPlace: number, colPlace: number): boolean {
    const { sheet, rows, cols, merged } = this.#scene
    if (merged.at(rowPlace, colPlace)) return false
    const fore = this.#scene.infoAt(rowPlace, colPlace)?.foreInfo
    if (fore?.dropdownPadding || fore?.fold) return false
    const row = rows.indices[rowPlace]!
    const col = cols.indices[colPlace]!
    return isEmptyValue(sheet.getDataAtCell(row, col)) && !sheet.getSpillRange(row, col)
  }

  /** At the edges of the panes, where a text may come in from a column that isn't drawn there. */
  #searchBeyondPane(rowPlace: number, colPlace: number, info: CellRenderInfo): void {
    const { sheet, rows, cols } = this.#scene
    const isFirst = colPlace === cols.fixedCount
    const isLast = colPlace === cols.count - 1 || colPlace === cols.fixedCount - 1
    if (!isFirst && !isLast) return
    const row = rows.indices[rowPlace]!
    // A formula may well show nothing.
    if (!isEmptyValue(sheet.getDataAtCell(row, cols.indices[colPlace]!))) return
    if (isFirst) this.#showOutsideText(rowPlace, colPlace, info, -1)
    if (isLast) this.#showOutsideText(rowPlace, colPlace, info, 1)
  }

  /** Shows the text of a cell outside the pane that runs into it. `step` leads there: -1 to lower columns. */
  #showOutsideText(rowPlace: number, colPlace: number, info: CellRenderInfo, step: 1 | -1): void {
    const { sheet, rows, cols } = this.#scene
    const row = rows.indices[rowPlace]!
    const col = cols.indices[colPlace]!
    const source = this.#neighbours.findTextBeyond(row, col, step)
    const running = source && this.#readRunningText(row, source.col)
    if (!running) return
    const { text, fore, overflow } = running
    const runsRight = (step === -1) !== sheet.isRtl()
    if (fore.halign === (runsRight ? 'right' : 'left')) return
    const free = step === 1 ? this.#findFirstFree(row, source.col) : allFree
    // The earlier text may come in from beside the view, too.
    if (col < free.col || info.foreInfo?.text) return

    const width = cols.sizeOf(source.col)
    const reach = (runsRight ? overflow.right : overflow.left) - source.passedWidth
    if (reach <= inset) return
    const { cellBound } = info
    keepStart(fore, text.block, cellBound)
    fore.notify = info.foreInfo?.notify ?? null
    info.foreInfo = fore
    const x =
      step === -1
        ? cellBound.x - source.passedWidth - width
        : cellBound.x + cellBound.width + source.passedWidth
    info.textBound = { x, y: cellBound.y, width, height: cellBound.height }
    const rest = reach - cellBound.width
    const overflowBeyond = runsRight ? { left: 0, right: rest } : { left: rest, right: 0 }
    this.#widen(rowPlace, colPlace, info, overflowBeyond)
    if (col > free.col) return
    const clip = info.textClipBound!
    const start = Math.max(clip.x, cellBound.x + free.taken)
    info.textClipBound = { ...clip, x: start, width: clip.x + clip.width - start }
  }

  /** The text of a cell that runs over those beside it; undefined where it stays in its own. */
  #readRunningText(
    row: number,
    col: number,
  ): { text: DrawnText; fore: CellForeDesc; overflow: Overflow } | undefined {
    const { sheet, cols } = this.#scene
    if (sheet.getComputedCellStyle(row, col).getAlignment().wrap) return undefined
    const text = layoutCell(sheet, row, col)
    if (!text) return undefined
    const fore = createTextInfo(sheet, row, col, text)
    if (fore.rotation || fore.shrinks || fore.repeats) return undefined
    applyPivot(fore, sheet, sheet.getCellProperty(row, col, 'pivot'))
    const width = cols.sizeOf(col)
    if (text.block.getWidth() <= findRoom(width, fore)) return undefined
    if (this.#keepInCell(row, col, text, fore)) return undefined
    const overflow = getOverflowWidth(width, text.block, fore.halign, indentOf(fore))
    return { text, fore, overflow }
  }

  /**
   * Where two texts run towards each other, the first has the room between them that it needs.
   * Gives what is free for the text of `col`.
   */
  #findFirstFree(row: number, col: number): FreeCells {
    const { sheet, cols } = this.#scene
    const source = this.#neighbours.findTextBeyond(row, col, -1)
    const running = source && this.#readRunningText(row, source.col)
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

/** px on the side where the text begins */
const indentOf = (fore: CellForeDesc): number => pivotIndentWidth(fore) + fore.rightIndent

/** Whether a text that doesn't fit shows its first letters, whatever its alignment. */
function beginsAtLeft(desc: CellTextDesc, fore: CellForeDesc): boolean {
  return desc.t === CellValueKind.BOOL || pivotIndentWidth(fore) > 0
}
