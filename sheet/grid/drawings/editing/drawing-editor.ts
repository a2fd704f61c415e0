import { DelayTimer } from '#common/waiting/delay-timer.ts'
import type { ChartExpiryDrawingPlugin } from '../../../features/drawings/chart-expiry-drawing-plugin.ts'
import { isContextClick } from '../../../shared/context-click.ts'
import type { GridInstance } from '../../grid-instance.ts'
import { disableViewEvent, type ViewEvent } from '../../input/view-event.ts'
import { ChartView } from '../chart-view.ts'
import type { Rect } from '../drawing-rect.ts'
import type { DrawingView } from '../drawing-view.ts'
import { ImageView } from '../image-view.ts'
import { addControls, getHandleDirection, removeControls, setMoving } from './drawing-controls.ts'
import { type DrawingPlaces, MovesAhead } from './moves-ahead.ts'
import { type Direction, mirrorDirection, resizeRect } from './resize-rect.ts'

/** What the editor asks of whoever shows the drawings. */
interface DrawingHost extends DrawingPlaces {
  /** The drawings of the sheet, if it has any. */
  readonly model: ChartExpiryDrawingPlugin | undefined
  getDrawingByEvent(event: Event): DrawingView | null
  redrawChart(id: string): void
}

/** Why another drawing is selected, or none. */
export type ChangeReason = 'select' | 'scroll' | 'invisible'

interface Drag {
  readonly view: DrawingView
  readonly start: Rect
  readonly x: number
  readonly y: number
  /** of the handle; undefined where the drawing itself is dragged */
  readonly direction: Direction | undefined
}

/** px by which an arrow key moves a drawing */
const keyStep = 10
/** ms after the last arrow key until the workbook hears of the move */
const keyDelay = 200

const keySteps: ReadonlyMap<string, readonly [dx: number, dy: number]> = new Map([
  ['ArrowUp', [0, -keyStep]],
  ['ArrowDown', [0, keyStep]],
  ['ArrowLeft', [-keyStep, 0]],
  ['ArrowRight', [keyStep, 0]],
])

/**
 * Selects, moves, resizes and removes drawings. What is dragged follows at once; the workbook changes by an
 * action afterwards, and a refused one puts the drawing back.
 */
export class DrawingEditor {
  readonly #host: DrawingHost
  readonly #grid: GridInstance
  readonly #menuButton = document.createElement('div')
  #active: DrawingView | null = null
  #drag: Drag | null = null
  /** The grid scrolls to the drawing that was just selected. */
  #isScrollingTo = false
  readonly #moves: MovesAhead
  readonly #keysDone = new DelayTimer((view: DrawingView) => void this.#commit(view))

  constructor(host: DrawingHost) {
    this.#host = host
    this.#moves = new MovesAhead(host)
    this.#grid = host.hot
    this.#menuButton.className = 'orli-o-chart-option-btn'
    const grid = this.#grid
    grid.addHook('beforeKeyDown', (_, event) => this.#pressKey(event))
    grid.addHook('afterOnCellMouseDown', () => this.inactive('select'))
    grid.addHook('afterSelectionEnd', () => this.inactive('select'))
    grid.addHook('afterScroll', () => this.#followScroll())
    grid.addHook('onTargetMouseDown', (_, event) => this.#press(event))
    grid.addHook('onTargetMouseOver', (_, event) => this.#move(event))
    grid.addHook('onTargetMouseUp', (_, event) => this.#release(event))
    grid.addHook('onTargetDblClick', (_, event) => this.#open(event))
    grid.addHook('beforeHotDestroy', () => this.#keysDone.cancel())
  }

  /** The selected drawing. */
  get active(): DrawingView | null {
    return this.#active
  }

  /** Whether a drawing must stay where it is, whatever the workbook says. */
  isAhead(view: DrawingView): boolean {
    return this.#moves.has(view)
  }

  changeActive(view: DrawingView | null, reason: ChangeReason): void {
    if (this.#active) removeControls(this.#active)
    this.#active = view
    const { model } = this.#host
    const bridge = this.#grid.getUIBridge()
    bridge.onActiveChartChange(view && (model?.getChartJSONById(view.id) ?? null), reason)
    bridge.onActiveImageChange(view && (model?.getImageJSONById(view.id) ?? null), reason)
    if (view) addControls(view)
    this.updateFloat()
    this.#grid.runHooks('afterActiveDrawingChange', view)
  }

  inactive(reason: ChangeReason): void {
    // Its view goes now, from which the workbook is told how far the keys have moved it.
    if (reason === 'invisible') this.#keysDone.flush()
    this.changeActive(null, reason)
  }

  /** Answers whether one was selected. */
  removeActiveDrawing(): boolean {
    const { active } = this
    const { sheetId } = this.#grid
    if (!active || sheetId === undefined) return false
    this.#endDrag()
    this.#moves.forget(active)
    const action = this.#grid.getAction()
    if (active instanceof ImageView) void action?.removeImage(sheetId, active.id)
    else void action?.removeChart(sheetId, active.id)
    return true
  }

  /** The grid was drawn anew. What is gone from the workbook is selected no longer. */
  afterRender(): void {
    if (this.active && !this.#host.findDrawing(this.active.id)) this.inactive('select')
    else this.updateFloat()
  }

  /** What the host shows beside the selected drawing goes while that is moved. */
  updateFloat(): void {
    const { editor } = this.#grid.getUIBridge()
    const shown = this.#isMoving ? null : this.active
    if (shown instanceof ImageView) editor.imageFloat.show(shown)
    else editor.imageFloat.hide()
    if (shown instanceof ChartView) shown.overlays[0].append(this.#menuButton)
    else this.#menuButton.remove()
    editor.chartMenu.hide()
  }

  get #isMoving(): boolean {
    return this.#drag !== null || this.#keysDone.isDelaying()
  }

  #press(event: MouseEvent & ViewEvent): void {
    if (this.#isMoving || this.#grid.isReadonly()) return
    if (event.target === this.#menuButton) {
      this.#grid.getUIBridge().editor.chartMenu.show(this.active, this.#menuButton)
      disableViewEvent(event)
      return
    }
    const view = this.#host.getDrawingByEvent(event)
    if (!view) return
    event.customTarget = view
    disableViewEvent(event)
    if (event.button !== 0 && event.button !== 2) return
    this.#grid.focusInputField()
    event.preventDefault()
    if (view === this.active && !isContextClick(event)) {
      this.#startDrag(view, event)
      return
    }
    this.#showFrozen(view)
    this.#grid.deselectCell()
    this.changeActive(view, 'select')
    this.#grid.getUIBridge().onSelectImage()
  }

  /**
   * Of a picture that begins among frozen lines, those hide what has scrolled away behind them: it would
   * vanish there when it is dragged.
   */
  #showFrozen(view: DrawingView): void {
    if (!(view instanceof ImageView)) return
    const sheetView = this.#host.getView()
    const { scroller } = sheetView
    const { freezeHeight, freezeWidth } = sheetView.getFreezeSize()
    const isCutAbove = view.rect.top < freezeHeight && scroller.getScrollTop() > 0
    const isCutBefore = view.rect.left < freezeWidth && scroller.getScrollLeft() > 0
    if (isCutAbove) scroller.setScrollTop(0)
    if (isCutBefore) scroller.setScrollLeft(0)
    this.#isScrollingTo = isCutAbove || isCutBefore
  }

  #followScroll(): void {
    if (!this.#isScrollingTo) this.inactive('scroll')
    this.#isScrollingTo = false
  }

  #startDrag(view: DrawingView, { target, clientX, clientY }: MouseEvent): void {
    const direction = getHandleDirection(target)
    this.#drag = { view, start: view.rect, x: clientX, y: clientY, direction }
    this.#moves.begin(view)
    if (!direction) setMoving(view, true)
    this.updateFloat()
  }

  #move({ clientX, clientY }: MouseEvent): void {
    const drag = this.#drag
    if (!drag) return
    const { view, start, direction } = drag
    const sheetView = this.#host.getView()
    const dx = sheetView.reverseIfRtl(clientX - drag.x)
    const dy = clientY - drag.y
    if (!direction) {
      view.resize({ ...start, top: start.top + dy, left: start.left + dx })
      return
    }
    const { viewport } = sheetView
    const side = sheetView.isRtl() ? mirrorDirection(direction) : direction
    const bounds = {
      top: viewport.getTopOffset(),
      left: viewport.getLeftOffset(),
      bottom: viewport.getBottomOffset(),
      right: viewport.getRightOffset(),
    }
    view.resize(resizeRect(start, side, { dx, dy }, bounds))
    this.#host.redrawChart(view.id)
  }

  #release(event: MouseEvent & ViewEvent): void {
    if (event.button !== 0 || isContextClick(event)) return
    const view = this.#host.getDrawingByEvent(event)
    if (view && view === this.active) {
      event.customTarget = view
      disableViewEvent(event)
    }
    const dragged = this.#drag?.view
    this.#endDrag()
    if (dragged) void this.#commit(dragged)
  }

  #endDrag(): void {
    if (!this.#drag) return
    setMoving(this.#drag.view, false)
    this.#drag = null
    this.updateFloat()
  }

  #pressKey(event: KeyboardEvent & ViewEvent): void {
    const step = keySteps.get(event.key)
    const { active } = this
    if (!active || !step || this.#drag || this.#grid.isReadonly()) return
    const [dx, dy] = step
    const { top, left, ...size } = active.rect
    const across = this.#host.getView().reverseIfRtl(dx)
    if (!active.resize({ ...size, top: top + dy, left: left + across })) return
    this.#moves.begin(active)
    this.#keysDone.delay(keyDelay, undefined, [active])
    this.updateFloat()
    disableViewEvent(event)
    event.stopPropagation()
    event.preventDefault()
  }

  async #commit(view: DrawingView): Promise<void> {
    if (!this.#moves.has(view)) return
    this.updateFloat()
    if (await this.#moves.finish(view)) this.updateFloat()
  }

  #open(event: MouseEvent): void {
    const { active } = this
    const isOther = this.#host.getDrawingByEvent(event) !== active
    if (!active || isOther || event.target === this.#menuButton) return
    const bridge = this.#grid.getUIBridge()
    const { model } = this.#host
    if (active instanceof ChartView) bridge.openChartEditor(model?.getChartJSONById(active.id))
    else bridge.openImageFormatPanel(model?.getImageJSONById(active.id))
  }
}
