import { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { DraggableComponent } from '#om/framework/components/draggable-component.ts'
import type { HighlightOptions } from '#om/framework/components/use-highlight-redraw.ts'
import type { ZoomOptions } from '#om/framework/components/zoomable-component.ts'
import type { DragState } from '#om/framework/input/hand-tool-drag.ts'
import { type HighlightRecord, useHighlightStore } from '#om/shell/stores/highlight.ts'
import { PartLoader } from '#sheet/grid/engine/part-loader.ts'
import type { GridOptions } from '#sheet/grid/grid-options.ts'
import type { WorkbookSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { type ReadWorkbook, readWorkbook } from './read-workbook.ts'
import type { InstanceKey, LoadingController, SheetApi } from './sheet-api.ts'

/** The JSON text {"data":…} of a workbook. */
export interface SheetPreview {
  readonly blob: Blob
  /** Where `blob` has only what a screen shows first: what then takes its place, null when it can't be had. */
  readonly whole?: Promise<Blob | null>
}

/** A workbook to show. */
export interface SheetInitData extends SheetPreview {
  readonly imageURLHandler: (objectId: string, path: string) => Promise<string | undefined>
  /** Whether cells may be copied. */
  readonly copyable: boolean
}

const gridLine = '1px solid #e2e4e6'
const arrowKeys: ReadonlySet<string> = new Set(['ArrowLeft', 'ArrowUp', 'ArrowRight', 'ArrowDown'])

/** What takes the place of a top that is shown already; undefined once nobody wants it any more. */
async function readWhole(
  whole: Promise<Blob | null>,
  isWanted: () => boolean,
  read: (blob: Blob) => Promise<ReadWorkbook | undefined>,
): Promise<WorkbookSnapshot | undefined> {
  const blob = await whole
  if (!blob && isWanted()) throw new Error("The workbook can't be read to its end.")
  return blob ? (await read(blob))?.snapshot : undefined
}

/**
 * The element in which the spreadsheet engine shows one workbook after another. Where the engine and the zoom come from is
 * up to the file type's subclass (`OMXlsxContent`).
 */
export abstract class SheetContentView extends DraggableComponent {
  protected _wrapper!: HTMLElement
  protected _tableWrapper!: HTMLElement
  protected data: SheetInitData | null = null
  protected _instanceKey: InstanceKey | null = null
  /** Set while a workbook loads. */
  protected _initCtrl: LoadingController | null = null
  /** Set while the engine tells of a zoom of its own. */
  #toldRatio: number | null = null

  abstract getSheetApi(): Promise<SheetApi>

  protected override renderComponent(wrapper: HTMLElement): HTMLElement {
    this._wrapper = wrapper
    this._tableWrapper = document.createElement('div')
    this._tableWrapper.className = 'orli-om-sheet-table-wrapper'
    // Inside a sheet they go from cell to cell, not from file to file.
    this._tableWrapper.addEventListener('keydown', event => {
      if (arrowKeys.has(event.key)) event.stopPropagation()
    })
    wrapper.append(this._tableWrapper)
    return this._tableWrapper
  }

  getRenderEl(): HTMLElement {
    return this._tableWrapper
  }

  override getDraggableEl(): HTMLElement {
    return this._tableWrapper
  }

  initData(data: SheetInitData): void {
    this.data = data
  }

  getInstanceKey(): InstanceKey | null {
    return this._instanceKey
  }

  /**
   * Fulfilled when the whole workbook is there. `onShown` is called when its first sheet stands, long
   * before, and never for a workbook of hidden sheets. `onMissing` hears from then on whether it is shown
   * without something that couldn't be loaded.
   */
  async fullRender(
    onShown?: () => void,
    onMissing?: (isMissingSome: boolean) => void,
  ): Promise<void> {
    const { data } = this
    if (!data) throw new Error('assign data first')
    this._wrapper.style.visibility = 'hidden'
    const isWanted = () => this.data === data
    let isShown = false
    const parts = new PartLoader(() => {
      if (isShown && isWanted()) onMissing?.(parts.isMissingSome)
    })
    const scripts = new ScriptLoader()
    const read = (blob: Blob) =>
      readWorkbook(blob, isWanted, () => parts.load('rules of scripts', () => scripts.load()))
    const [first, api] = await Promise.all([read(data.blob), this.getSheetApi()])
    if (!first || !isWanted()) return
    this.#drawEdges(gridLine)
    const options = {
      objectId: first.objectId,
      getImageURL: data.imageURLHandler,
      copyable: data.copyable,
      scripts,
      parts,
      whole: data.whole && readWhole(data.whole, isWanted, read),
    }
    const onReady = (key: InstanceKey): void => {
      this._instanceKey = key
      this._wrapper.style.visibility = ''
      onShown?.()
      isShown = true
      if (parts.isMissingSome) onMissing?.(true)
    }
    const onZoom = (ratio: number): void => this.#followZoom(ratio)
    const place = this._tableWrapper
    const gridOptions = this.#gridOptions()
    const controller = api.init(place, first.snapshot, options, onReady, gridOptions, onZoom)
    await this.#finishLoading(api, controller)
  }

  /** Above and beside the headers. */
  #drawEdges(line: string): void {
    const { style } = this._wrapper
    style.borderTop = line
    style.borderLeft = line
  }

  #gridOptions(): GridOptions {
    const highlights = useHighlightStore()
    const lookOf = (kind: string) => ({
      color: highlights.getColor(kind) ?? '',
      class: highlights.getClassForView(kind),
    })
    return {
      zoom: { min: this.getMinRatio(), max: this.getMaxRatio() },
      highlight: { default: lookOf('default'), media: lookOf('media') },
    }
  }

  async #finishLoading(api: SheetApi, controller: LoadingController): Promise<void> {
    this._initCtrl = controller
    const key = await controller.next()
    if (this._initCtrl !== controller) return
    this._instanceKey = key
    this._initCtrl = null
    // The zoom buttons work while the workbook loads, and the engine heard nothing of it.
    await api.setZoom(key, this.getZoomRatio())
  }

  /** False while there are no cells to go to. */
  takeKey(event: KeyboardEvent): boolean {
    this.withEngine((api, key) => api.takeKey(key, event))
    return this._instanceKey !== null
  }

  updateHighlights(
    highlights: readonly HighlightRecord[] | null,
    options?: HighlightOptions,
  ): void {
    this.withEngine((api, key) => api.updateHighlight(key, highlights ?? [], options))
  }

  /** Answers whether the frame holds all pages: the workbook may be closed before. */
  async print(frame: HTMLIFrameElement, title: string): Promise<boolean> {
    const api = await this.getSheetApi()
    const key = this._instanceKey
    // While it loads, most pages are missing.
    if (key === null || this._initCtrl) return false
    await api.print(key, title, frame)
    return this._instanceKey === key
  }

  protected override onZoomUpdate(ratio: number, oldRatio: number, options?: ZoomOptions): void {
    // Sent back, it would arrive late and undo the next step of a pinch.
    if (ratio !== this.#toldRatio) this.withEngine((api, key) => api.setZoom(key, ratio))
    super.onZoomUpdate(ratio, oldRatio, options)
  }

  #followZoom(ratio: number): void {
    this.#toldRatio = ratio
    this.zoomTo(ratio)
    this.#toldRatio = null
  }

  /** A sheet has no width that could be fitted to the view. */
  override zoomDisplay(): void {
    this.zoomReset()
  }

  destroy(): void {
    this.data = null
    this.#drawEdges('')
    this.withEngine((api, key) => api.destroy(key))
    this._initCtrl?.abort()
    this._instanceKey = null
    this._initCtrl = null
    this._tableWrapper.replaceChildren()
  }

  override onMouseDragStart(event: MouseEvent, drag: DragState): boolean {
    event.stopPropagation()
    drag.x = event.clientX
    drag.y = event.clientY
    return true
  }

  override onMouseDrag(event: MouseEvent, drag: DragState): void {
    event.stopPropagation()
    const [dx, dy] = [event.clientX - (drag.x ?? 0), event.clientY - (drag.y ?? 0)]
    this.withEngine((api, key) => api.scrollOffset(key, -dx, -dy))
    drag.x = event.clientX
    drag.y = event.clientY
  }

  override onMouseDragEnd(event: MouseEvent): void {
    event.stopPropagation()
  }

  /** Does nothing as long as no sheet is shown. */
  protected withEngine(call: (api: SheetApi, key: InstanceKey) => unknown): void {
    const key = this._instanceKey
    if (key !== null) void this.getSheetApi().then(api => call(api, key))
  }
}
