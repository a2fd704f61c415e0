import { throttle } from 'es-toolkit'
import { GridTouchHandler } from './grid-touch-handler.ts'
import type { InputGrid } from './input-grid.ts'
import { MouseHandler } from './mouse-handler.ts'
import { WheelHandler } from './wheel-handler.ts'

/** ms between two moves of the mouse that are looked at */
const moveInterval = 16

/** Turns what hands do on the page into what the grid does. */
export class GridEventHandler {
  readonly #grid: InputGrid
  readonly #listening = new AbortController()
  readonly #wheel: WheelHandler
  readonly #touch: GridTouchHandler
  readonly #mouse: MouseHandler

  constructor(grid: InputGrid) {
    this.#grid = grid
    this.#wheel = new WheelHandler(grid)
    this.#touch = new GridTouchHandler(grid)
    this.#mouse = new MouseHandler(grid, this.#touch)
    this.#listenToScrolling()
    this.#listenToMouse()
    this.#listenToKeys()
    this.#listenToDrops()
    this.#listenToTouches()
    this.#followPixelRatio()
  }

  destroy(): void {
    this.#listening.abort()
    this.#touch.destroy()
    this.#mouse.destroy()
  }

  #listenToScrolling(): void {
    const { rootElement, view } = this.#grid
    const { signal } = this.#listening
    view.scroller.events.on('scroll', () => {
      // A zoom scrolls too, and has drawn already.
      if (!view.isPlaceDrawn()) this.#grid.render()
      this.#grid.runHooks('afterScroll')
    })
    const turn = (event: WheelEvent) => this.#wheel.handle(event)
    rootElement.addEventListener('wheel', turn, { signal, passive: false })
  }

  /** On the whole page: a selection goes on outside the grid. */
  #listenToMouse(): void {
    const { signal } = this.#listening
    const move = throttle((event: MouseEvent) => this.#mouse.move(event), moveInterval)
    signal.addEventListener('abort', () => move.cancel())
    const page = document.documentElement
    page.addEventListener('mousemove', move, { signal })
    page.addEventListener('mousedown', event => this.#mouse.press(event), { signal })
    const release = (event: MouseEvent): void => {
      // A quick drag ends before its last move was looked at.
      move.flush()
      this.#mouse.release(event)
    }
    window.addEventListener('mouseup', release, { signal })
  }

  /** Any key on the page hides the marks that lead to what a search has found. */
  #listenToKeys(): void {
    const hideHints = () => this.#grid.setSearchHintSelectionsDisplay(false)
    const { signal } = this.#listening
    document.documentElement.addEventListener('keydown', hideHints, { signal })
  }

  #listenToDrops(): void {
    const { rootElement } = this.#grid
    const { signal } = this.#listening
    const pass = (name: 'onRootDragOver' | 'onRootDrop') => (event: DragEvent) =>
      this.#grid.runHooks(name, event)
    rootElement.addEventListener('dragover', pass('onRootDragOver'), { signal })
    rootElement.addEventListener('drop', pass('onRootDrop'), { signal })
  }

  #listenToTouches(): void {
    const { events } = this.#touch
    const { view } = this.#grid
    events.on('scrollTo', ({ left, top }) => {
      view.scroller.setScrollLeft(left)
      view.scroller.setScrollTop(top)
    })
    events.on('scroll', ({ dx, dy }) => view.scrollOffset(Math.round(dx), Math.round(dy)))
    events.on('zoomTo', ({ zoomLevel, ...place }) => this.#grid.setZoomLevel(zoomLevel, place))
    this.#touch.start(this.#grid.rootElement)
  }

  /** Each query knows one ratio only: it tells of the end of that, and the next takes its place. */
  #followPixelRatio(): void {
    const query = window.matchMedia(`(resolution: ${window.devicePixelRatio}dppx)`)
    const follow = (): void => {
      this.#grid.view.adjustCanvasSize()
      this.#grid.runHooks('afterPixelRatioChange')
      this.#grid.render('delay')
      this.#followPixelRatio()
    }
    query.addEventListener('change', follow, { once: true, signal: this.#listening.signal })
  }
}
