import type { Point } from '#common/point.ts'
import type { Axis } from '../range/coord.ts'
import { SheetConstants } from '../shared/constants.ts'
import { CELL_DEFAULTS, FREEZE_BAR_COLOR, type HeaderColors } from '../shared/grid-look.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { drawLineHeader } from './draw-line-header.ts'
import { listFreezeBars } from './freeze-bars.ts'
import { drawArrowSpreader } from './header-spreader.ts'
import type { RenderScene } from './render-scene.ts'
import type { SelectedArea, SheetBound } from './render-types.ts'
import type { RenderedLines } from './rendered-lines.ts'

/** The headers of rows and columns, and the lines that stand still with them while the cells are scrolled. */
export class SheetHeaders {
  readonly #drawer: CanvasDrawer
  readonly #scene: RenderScene
  readonly #colors: HeaderColors
  /** Where the headers meet */
  readonly #corner: SheetBound
  /** By the place of the line, as the headers were drawn last */
  readonly #selected: Record<Axis, boolean[]> = { row: [], col: [] }

  /** The headers begin at the point, beside the bands of groups. */
  constructor(drawer: CanvasDrawer, scene: RenderScene, { x, y }: Point, colors: HeaderColors) {
    const { ROW_HEADER_WIDTH: width, COL_HEADER_HEIGHT: height } = SheetConstants
    this.#drawer = drawer
    this.#scene = scene
    this.#colors = colors
    this.#corner = { x, y, width, height }
  }

  draw(selections: readonly SelectedArea[]): void {
    this.#drawer.fillBound(this.#corner, this.#colors.normal.fill)
    for (const lines of [this.#scene.rows, this.#scene.cols]) {
      this.#selected[lines.axis] = markSelectedLines(lines, selections)
      for (let place = 0; place < lines.count; place++) this.#drawLine(lines, place)
    }
  }

  /** Over all that was drawn before, for a selection that has changed. */
  redraw(selections: readonly SelectedArea[]): void {
    this.draw(selections)
    const { rows, cols } = this.#scene
    const { x, y, width, height } = this.#corner
    const right = x + width
    this.drawTopLayer({ x, y, width, height: rows.end - y })
    this.drawTopLayer({ x: right, y, width: cols.end - right, height })
  }

  /**
   * The lines that stand still while the cells are scrolled. They let shine through what is under them, so they
   * are drawn only where all has just been painted anew: everywhere, or inside the clip.
   */
  drawTopLayer(clip?: SheetBound): void {
    const drawer = this.#drawer
    const { x, y, width, height } = this.#corner
    const { end: right } = this.#scene.cols
    const { end: bottom } = this.#scene.rows
    const { BORDER_COLOR } = CELL_DEFAULTS
    drawer.withClip(clip, () => {
      drawer.drawAxisLine(x, y + height, right, y + height, BORDER_COLOR)
      drawer.drawAxisLine(x + width, y, x + width, bottom, BORDER_COLOR)
      for (const bar of listFreezeBars(drawer, this.#scene)) {
        drawer.fillBound(bar, FREEZE_BAR_COLOR)
      }
    })
  }

  /**
   * The arrow points to hidden lines after the line, or before it. These have one on both headers beside them, which
   * light up together.
   */
  redrawSpreader(lines: RenderedLines, index: number, after: boolean, hover: boolean): void {
    const place = lines.placeOf(index)
    if (place === -1) return
    const before = after ? place : place - 1
    for (const [at, isAtEnd] of [
      [before, true],
      [before + 1, false],
    ] as const) {
      const header = lines.headers[at]
      if (!header) continue
      // The whole header is painted again, with both of its arrows and the lines over it.
      this.#drawLine(lines, at)
      const { cellBound, clipBound } = header
      if (hover) drawArrowSpreader(this.#drawer, lines.axis, isAtEnd, cellBound, clipBound, true)
      this.drawTopLayer(clipBound)
    }
  }

  #drawLine(lines: RenderedLines, place: number): void {
    const isSelected = this.#selected[lines.axis][place] ?? false
    drawLineHeader(this.#drawer, this.#scene, lines, place, this.#colors, isSelected)
  }
}

/** Which of the lines some area touches, by place. */
function markSelectedLines(lines: RenderedLines, selections: readonly SelectedArea[]): boolean[] {
  const selected: boolean[] = new Array(lines.count).fill(false)
  for (const { cellRange } of selections) {
    if (!cellRange) continue
    const first = lines.placeFrom(cellRange.getTopLeftCorner()[lines.axis])
    const last = lines.placeUpTo(cellRange.getBottomRightCorner()[lines.axis])
    selected.fill(true, first, Math.max(last + 1, first))
  }
  return selected
}
