import type { LocalDataBridge } from '../bridge/local-data-bridge.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { type HookHandler, HookRegistry } from '../model/plugin/hook-registry.ts'
import { SheetRange } from '../model/range/sheet-range.ts'
import type { UIBridge } from '../model/workbook/ui-bridge.ts'
import { createId } from '../shared/create-id.ts'
import { isMobile } from '../shared/platform.ts'
import type { GridOptions } from './grid-options.ts'
import type { GridPlugin, GridPluginClass } from './grid-plugin.ts'
import type { GridHookListener, GridHookName, GridHooks } from './hooks/grid-hooks.ts'
import { SheetView } from './view/sheet-view.ts'
import './grid.css'

export type GridHookHandler<Name extends GridHookName> = GridHookListener<GridInstance, Name>

/** "delay" joins requests that come together; false only marks what must be drawn. */
type RenderRequest = 'delay' | false | undefined

/** ms */
const renderDelay = 1

interface ScrollPlace {
  readonly top: number
  readonly left: number
}

/** The grid of one workbook, which shows its current sheet. It never changes the workbook itself. */
export class GridInstance {
  readonly rootElement: HTMLElement
  readonly view: SheetView
  readonly zoomLimit: { readonly min: number; readonly max: number }
  /** Of the sheet that is shown. */
  sheetId: string | undefined

  readonly #uiBridge: UIBridge
  readonly #hooks = new HookRegistry<GridInstance>()
  readonly #plugins = new Map<string, GridPlugin>()
  readonly #places = new Map<string, ScrollPlace>()
  readonly #resizeObserver: ResizeObserver
  #dataBridge: LocalDataBridge | undefined
  #stopListening: (() => void) | undefined
  #renderTimer: ReturnType<typeof setTimeout> | undefined
  #needsFullRender = false
  #newestScroll: Promise<void> | undefined

  constructor(
    root: HTMLElement,
    plugins: readonly GridPluginClass[],
    uiBridge: UIBridge,
    options: GridOptions = {},
  ) {
    this.rootElement = root
    this.#uiBridge = uiBridge
    if (!root.id || root.id.startsWith('ht_')) root.id = `ht_${createId()}`
    root.classList.add('table-wrapper')
    root.classList.toggle('mobile', isMobile)
    this.view = new SheetView(root, this)
    this.view.scroller.events.on('scroll', () => {
      this.render()
      this.runHooks('afterScroll')
    })
    const { min = 0.1, max = 5 } = options.zoom ?? {}
    this.zoomLimit = { min, max }
    for (const Plugin of plugins) {
      const plugin = new Plugin(this, options)
      plugin.init()
      this.#plugins.set(Plugin.pluginName, plugin)
    }
    this.#resizeObserver = new ResizeObserver(() => {
      root.scrollTop = 0
      this.view.adjustCanvasSize()
      this.render()
    })
    this.#resizeObserver.observe(root)
  }

  get sheet(): Sheet | null {
    return this.#dataBridge?.getWorkbook().getCurrentSheet() ?? null
  }

  getPlugin(name: string): GridPlugin | undefined {
    return this.#plugins.get(name)
  }

  getDataBridge(): LocalDataBridge | undefined {
    return this.#dataBridge
  }

  getUIBridge(): UIBridge {
    return this.#uiBridge
  }

  isReadonly(): boolean {
    return this.sheet?.isReadonly() ?? true
  }

  /** Connects the grid to a workbook. */
  observe(dataBridge: LocalDataBridge): void {
    this.#stopListening?.()
    this.sheetId = undefined
    this.view.viewport.clearSheetId()
    this.#dataBridge = dataBridge
    const { events } = dataBridge
    const markLines = () => {
      this.view.viewport.setRecalcRow()
      this.view.viewport.setRecalcCol()
    }
    const showCurrent = () => this.updateSheet()
    events.on('flush:viewport', markLines)
    events.on('flush:current', showCurrent)
    this.#stopListening = () => {
      events.off('flush:viewport', markLines)
      events.off('flush:current', showCurrent)
    }
  }

  /** Asks for another sheet; the grid follows when the workbook has switched. */
  async setActiveSheet(sheetId: string): Promise<void> {
    if (sheetId !== this.sheet?.sheetId) await this.#dataBridge?.setCurrent(sheetId)
  }

  /** Shows the workbook's current sheet where it was last scrolled to. */
  updateSheet(): void {
    const { sheet, view } = this
    if (!sheet || sheet.sheetId === this.sheetId) return
    const former = this.sheetId
    if (former !== undefined) {
      const { scroller } = view
      this.#places.set(former, { top: scroller.getScrollTop(), left: scroller.getScrollLeft() })
      this.cancelScheduledRender()
      this.runHooks('beforeHideSheet', former)
    }
    this.sheetId = sheet.sheetId
    this.runHooks('afterShowSheet', sheet.sheetId)
    if (former !== undefined) {
      view.viewport.updateSheet(sheet)
      const { top, left } = this.#places.get(sheet.sheetId) ?? { top: 0, left: 0 }
      view.scroller.setScrollTop(top)
      view.scroller.setScrollLeft(left)
    }
    this.render()
  }

  /** Draws all anew. */
  render(request?: RenderRequest): void {
    this.#needsFullRender = true
    this.fastRender(request)
  }

  /** Draws only what changes with the selection, unless more is due. */
  fastRender(request?: RenderRequest): void {
    if (this.sheetId === undefined || request === false) return
    if (request === 'delay') {
      this.#renderTimer ??= setTimeout(() => this.#draw(), renderDelay)
      return
    }
    this.#draw()
  }

  renderSheet(sheetId: string, request?: RenderRequest): void {
    if (sheetId === this.sheetId) this.render(request)
  }

  cancelScheduledRender(): void {
    clearTimeout(this.#renderTimer)
    this.#renderTimer = undefined
  }

  constraintZoomLevel(factor: number): number {
    const { min, max } = this.zoomLimit
    return Math.min(Math.max(Math.round(factor * 100) / 100, min), max)
  }

  getZoomLevel(): number {
    return this.view.viewport.getZoomLevel()
  }

  /** Without a place the cells at the top left corner stay there. */
  setZoomLevel(factor: number, place?: ScrollPlace): void {
    const { viewport, scroller } = this.view
    const former = viewport.getZoomLevel()
    const zoom = this.constraintZoomLevel(factor)
    const isChanged = zoom !== former
    if (isChanged) {
      viewport.setZoomLevel(zoom)
      if (this.sheet) {
        viewport.updateSheet(this.sheet)
        this.view.adjustCornerContainerSize(this.sheet)
      }
    }
    const scale = zoom / former
    const { left, top } = place ?? {
      left: scroller.getScrollLeft() * scale,
      top: scroller.getScrollTop() * scale,
    }
    if (place || isChanged) {
      scroller.setScrollLeft(left)
      scroller.setScrollTop(top)
    }
    if (!isChanged) return
    this.runHooks('afterSetZoomLevel', zoom)
    this.render()
  }

  /** The point of the view stays over the same cell. */
  setZoomLevelWithCenter(
    factor: number,
    { x, y }: { readonly x: number; readonly y: number },
  ): void {
    const former = this.getZoomLevel()
    const scale = this.constraintZoomLevel(factor) / former
    if (scale === 1) return
    const { scroller } = this.view
    this.setZoomLevel(factor, {
      left: (x + scroller.getScrollLeft()) * scale - x,
      top: (y + scroller.getScrollTop()) * scale - y,
    })
  }

  async scrollToRange(
    row: number,
    col: number,
    lastRow = row,
    lastCol = col,
    isCentred = true,
  ): Promise<void> {
    const range = new SheetRange(row, col, lastRow, lastCol)
    await this.scrollWith(() => this.view.scrollToRange(range, isCentred))
  }

  /** Scrolls, and again when what came into view has changed the heights of rows. */
  async scrollWith(scroll: () => void): Promise<void> {
    scroll()
    const bridge = this.#dataBridge
    const prepared = bridge && this.view.prepareRenderRanges(bridge)
    if (!bridge || !prepared || this.sheetId === undefined) return
    const task = bridge
      .calcRenderRanges(this.sheetId, prepared.ranges)
      .then(() => bridge.forceUpdate())
    this.#newestScroll = task
    await task
    if (this.#newestScroll !== task) return
    this.render()
    scroll()
  }

  addHook<Name extends GridHookName>(name: Name, listener: GridHookHandler<Name>): void {
    this.#hooks.add(name, listener as HookHandler<GridInstance>, this)
  }

  addHookOnce<Name extends GridHookName>(name: Name, listener: GridHookHandler<Name>): void {
    this.#hooks.once(name, listener as HookHandler<GridInstance>, this)
  }

  removeHook<Name extends GridHookName>(name: Name, listener: GridHookHandler<Name>): void {
    this.#hooks.remove(name, listener as HookHandler<GridInstance>, this)
  }

  runHooks<Name extends GridHookName>(name: Name, ...args: GridHooks[Name]): void {
    this.#hooks.runWithArgs(this, name, args)
  }

  destroy(): void {
    if (this.sheetId !== undefined) this.runHooks('beforeHideSheet', this.sheetId)
    this.runHooks('beforeHotDestroy')
    this.cancelScheduledRender()
    this.#resizeObserver.disconnect()
    this.#stopListening?.()
    this.view.destroy()
    this.rootElement.replaceChildren()
    this.#hooks.removeContext(this)
    this.sheetId = undefined
  }

  #draw(): void {
    this.cancelScheduledRender()
    const { sheet } = this
    const bridge = this.#dataBridge
    if (!sheet || !bridge || sheet.sheetId !== this.sheetId) return
    if (this.#needsFullRender) {
      this.#needsFullRender = false
      this.view.fullRender(bridge, [], this.#uiBridge)
    } else {
      this.view.rerenderHeader([])
    }
    this.runHooks('afterRenderComplete')
    this.runHooks('beforeRefreshSelections')
  }
}
