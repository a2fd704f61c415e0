import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import { EditorTooltip } from './editor-tooltip.ts'
import { placeEditor } from './place-editor.ts'

/** What the panels say of the edited cell */
interface EditorTips {
  readonly sheet: Sheet
  readonly range: SheetRange
  /** Whether a panel is to name the cell, since it may be out of view */
  readonly isLocated: boolean
  /** What its formula gives so far */
  readonly result: string | null
}

/** Holds the input over the cell that is edited, with small panels above it. */
export class EditorOverlay {
  readonly preview: EditorTooltip
  readonly #grid: GridInstance
  readonly #input: HTMLElement
  readonly #holder = document.createElement('div')
  readonly #locator: EditorTooltip

  constructor(grid: GridInstance, input: HTMLElement) {
    this.#grid = grid
    this.#input = input
    this.#holder.className = 'orli-o-sh-editor-holder'
    this.#holder.append(input)
    // Fingers scroll the text here, not the grid.
    for (const name of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const) {
      this.#holder.addEventListener(name, event => event.stopPropagation(), { passive: true })
    }
    grid.rootElement.append(this.#holder)
    this.#locator = new EditorTooltip(grid.rootElement, 'editor-location')
    this.preview = new EditorTooltip(grid.rootElement, 'formula-preview')
    this.hide()
  }

  contains(target: Node): boolean {
    return this.#holder.contains(target)
  }

  /** False where the cell isn't in view. The input stays where it is then. */
  place(sheet: Sheet, range: SheetRange): boolean {
    const { view } = this.#grid
    const { row, col } = range.from
    const isInView = this.#grid.sheet === sheet && view.isRangeVisible(range)
    const bound = isInView ? view.getCellEditBound(row, col) : null
    if (!bound) return false
    const size = { width: view.scroller.getViewWidth(), height: view.scroller.getViewHeight() }
    const zoom = this.#grid.getZoomLevel()
    const frame = placeEditor(bound, size, { zoom, isRtl: view.isRtl() })
    const holder = this.#holder.style
    holder.top = `${frame.top}px`
    holder.left = `${frame.left}px`
    holder.transform = zoom === 1 ? '' : `scale(${zoom})`
    const input = this.#input.style
    for (const name of ['minWidth', 'maxWidth', 'minHeight', 'maxHeight'] as const) {
      input[name] = `${frame[name]}px`
    }
    return true
  }

  /** `isInBar`: the text is typed into the formula bar. */
  showTips({ sheet, range, isLocated, result }: EditorTips, isInBar: boolean): void {
    const [top, left] = [this.#holder.offsetTop, this.#holder.offsetLeft]
    const label = RangeAddress.toLabel(range, this.#grid.sheet === sheet ? undefined : sheet)
    this.#locator.showAboveEditor(isLocated ? label : null, top, left)
    this.preview.setArrow(isInBar || !isLocated)
    if (isInBar) this.preview.showAboveInput(result)
    else this.preview.showAboveEditor(result, top, left + this.#locator.getWidth())
  }

  hide(): void {
    // Out of view instead of hidden: the closed input keeps the focus, and takes the first letter of the next edit.
    this.#holder.style.top = this.#holder.style.left = '-9999px'
    this.#locator.hide()
    this.preview.hide()
  }

  destroy(): void {
    this.#holder.remove()
    this.#locator.destroy()
    this.preview.destroy()
  }
}
