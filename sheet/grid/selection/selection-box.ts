/*
 * Builds the elements of one selection rectangle once and restyles them on each `draw`, so a box
 * can serve one area after another. `draw` places and sizes the root element through the view,
 * sets up the edges and handles, and ends with the fill. `hideBorder` and `hideFill` hide parts of
 * the box, and the next `draw` decides on those parts again. Whether the whole box shows is up to
 * the caller, who sets `hidden` on `element`.
 */
import { createDiv } from '../../shared/create-div.ts'
import type { Bound, LayoutPx } from '../geometry.ts'
import type { SheetView } from '../view/sheet-view.ts'
import type { SelectionArea } from './selection-area.ts'

const sides = ['top', 'right', 'bottom', 'left'] as const

export interface SelectionBoxState {
  readonly view: SheetView
  /** The active cell, which isn't filled. */
  readonly clear: Bound<LayoutPx> | undefined
  /** The selection can be dragged by its edges. */
  readonly isMovable: boolean
  readonly hasCorner: boolean
}

/** One area in one pane: a border, a fill, and handles where cells can be filled. */
export class SelectionBox {
  readonly element: HTMLElement
  readonly #fill = createDiv('selection-fill')
  readonly #edges = sides.map(side => createDiv(`${side}-border`))
  readonly #corners: readonly HTMLElement[]
  readonly #baseClass: string

  constructor(parent: HTMLElement, isMobile: boolean) {
    this.#baseClass = `orli-o-sh-view-selection${isMobile ? ' mobile-selection' : ''}`
    this.element = createDiv(this.#baseClass)
    // On a phone a finger pulls either end.
    const corners = isMobile ? ['bottom-right', 'top-left'] : ['bottom-right']
    this.#corners = corners.map(name => createDiv(`orli-o-sh-view-selection-corner ${name}`))
    this.element.append(this.#fill, ...this.#edges, ...this.#corners)
    parent.append(this.element)
  }

  draw(area: SelectionArea, bound: Bound<LayoutPx>, state: SelectionBoxState): void {
    const { element } = this
    const { style } = element
    // Assigning the whole class drops the one that the previous area left here.
    element.className = `${this.#baseClass} ${area.getClassName()}`
    state.view.setViewPosition(element, bound.y, bound.x)
    style.width = `${bound.width}px`
    style.height = `${bound.height}px`
    style.pointerEvents = area.preventPointer ? 'none' : ''
    // Without a style, `none` has to be written, or a box used again would keep the border of its
    // last area.
    style.setProperty('--selection-border', area.borderStyle ?? 'none')
    for (const edge of this.#edges) {
      edge.hidden = false
      edge.classList.toggle('selection-border-movable', state.isMovable)
    }
    for (const corner of this.#corners) {
      corner.hidden = !state.hasCorner
      corner.classList.toggle('rtl', state.view.isRtl())
    }
    this.#fillAround(area, bound, state)
  }

  hideBorder(): void {
    for (const part of [...this.#edges, ...this.#corners]) part.hidden = true
  }

  hideFill(): void {
    this.#fill.hidden = true
  }

  /** Borders as thick as the way to the active cell fill all but that cell. */
  #fillAround(
    { color, hasBackground }: SelectionArea,
    bound: Bound<LayoutPx>,
    { clear, view }: SelectionBoxState,
  ): void {
    this.#fill.hidden = !color || !hasBackground
    if (!color || !hasBackground) return
    const { style } = this.#fill
    if (!clear || clear.width <= 0 || clear.height <= 0) {
      style.background = color
      style.borderWidth = '0'
      return
    }
    // A bound of 203 by 43 at x 49, y 24 with a clear cell of 101 by 21 at x 50, y 25 gives top 1,
    // start 1, bottom 21 and end 101. Negative results become 0, as CSS rejects a negative border
    // width.
    const top = Math.max(clear.y - bound.y, 0)
    const start = Math.max(clear.x - bound.x, 0)
    const bottom = Math.max(bound.height - top - clear.height, 0)
    const end = Math.max(bound.width - start - clear.width, 0)
    // In a right-to-left sheet the start is at the right, so the two widths swap.
    const [left, right] = view.isRtl() ? [end, start] : [start, end]
    style.background = 'none'
    style.borderColor = color
    style.borderWidth = `${top}px ${right}px ${bottom}px ${left}px`
  }
}
