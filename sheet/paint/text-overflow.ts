import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { isEmptyValue } from '../shared/empty-value.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import { findRoom } from './fit-text.ts'
import { fitIntoCell, keepInCell } from './keep-in-cell.ts'
import { getOverflowWidth, indentOf, type Overflow } from './overflow-width.ts'
import { inset } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import { RowNeighbours } from './row-neighbours.ts'
import { allFree, RunningTexts } from './running-texts.ts'
import { isSlanting, keepStart } from './turned-text.ts'

/** Lets texts that are too wide run over the empty cells beside them, also from cells outside the view. */
export class TextOverflow {
  readonly #scene: RenderScene
  readonly #neighbours: RowNeighbours
  readonly #running: RunningTexts

  constructor(scene: RenderScene) {
    this.#scene = scene
    this.#neighbours = new RowNeighbours(scene)
    this.#running = new RunningTexts(scene, this.#neighbours)
  }

  spread(): void {
    const { sheet, rows, cols, merged, texts } = this.#scene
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
          fitIntoCell(sheet, width, texts[rowPlace * cols.count + colPlace]!, info.foreInfo)
        } else if (text) this.#spreadText(rowPlace, colPlace, info, info.foreInfo)
        else if (!isAlone) this.#searchBeyondPane(rowPlace, colPlace, info)
      }
    }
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
    if (keepInCell(this.#scene, this.#neighbours, { row, col }, drawn, fore)) return

    const overflow = getOverflowWidth(width, text, fore.halign, indentOf(fore))
    // A text that only takes the inset beside it still stays in its cell.
    if (overflow.left > inset || overflow.right > inset) {
      this.#widen(rowPlace, colPlace, info, overflow)
    }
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
        ? this.#running.findFirstFree(rows.indices[rowPlace]!, cols.indices[colPlace]!)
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
    const running = source && this.#running.read(row, source.col)
    if (!running) return
    const { text, fore, overflow } = running
    const runsRight = (step === -1) !== sheet.isRtl()
    if (fore.halign === (runsRight ? 'right' : 'left')) return
    const free = step === 1 ? this.#running.findFirstFree(row, source.col) : allFree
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
}
