import mitt from 'mitt'
import { startNextFonts } from '#common/fonts/drawn-font.ts'
import type { BaseItem } from '../items/base-item.ts'
import { clearItemCache, dropCachedItem } from '../items/item-cache.ts'
import { Preloader } from '../items/preloader.ts'
import { type Selector, type SelectorArgument, toSelector } from '../items/selectors.ts'
import { shareLoad } from '../items/share-load.ts'
import { createViewHandler } from '../items/type-modules.ts'
import type { ViewHandler } from '../items/view-handler.ts'
import { useConfigStore } from '../stores/config.ts'
import { useControlStore } from '../stores/control.ts'
import { type HighlightRecord, useHighlightStore } from '../stores/highlight.ts'
import { useInfoStore } from '../stores/info.ts'
import { useSelectorStackStore } from '../stores/selector-stack.ts'
import { useViewStore } from '../stores/view.ts'
import type { ViewerOptions } from '../stores/viewer-options.ts'
import { FailureReason } from '../types/failure.ts'
import type { FoundContent, ItemId } from '../types/item-config.ts'
import type { ItemType } from '../types/item-type.ts'
import { answerViewEvents } from './answer-view-events.ts'
import { createEventBus, type DownloadRecord } from './event-bus.ts'
import { mountView, type RootView } from './mount-view.ts'
import { ViewContext } from './view-context.ts'

/** What a viewer tells its host. */
export type ViewerEvents = {
  beforeshow: undefined
  show: undefined
  beforehide: undefined
  hide: undefined
  /** another item of the outermost list is shown; the payload is its index or key */
  change: unknown
  /** another item of a nested list is shown, or the outer one on the way back */
  changeInArchive: unknown
  itemdownload: DownloadRecord
}

/**
 * Decides which item is shown and passes what the user asks for to the item's view handler.
 *
 * The active selector names the shown item. Whatever arrives late is checked against it by
 * identity: an answer for another selector is dropped. The root selector is the active one of the
 * outermost list; nested lists (the content of an archive) leave it in place.
 */
export class Viewer {
  readonly #events = mitt<ViewerEvents>()
  readonly on = this.#events.on
  readonly off = this.#events.off

  readonly #config = useConfigStore()
  readonly #stack = useSelectorStackStore()
  readonly #viewStore = useViewStore()
  readonly #view: ViewContext
  readonly #rootView: RootView
  readonly #viewHandlers = new Map<ItemType, Promise<ViewHandler>>()
  #rootSelector: Selector | null = null
  #activeSelector: Selector | null = null
  #activeHandler: ViewHandler | null = null
  #preloader: Preloader | null = null

  constructor(options: ViewerOptions) {
    const eventBus = createEventBus()
    this.#rootView = mountView(options.rootEl, eventBus, options.icons)
    this.#config.init(options)
    this.#view = new ViewContext(eventBus)
    answerViewEvents(eventBus, this)
  }

  getConfig() {
    return this.#config
  }

  getView(): ViewContext {
    return this.#view
  }

  getActiveSelector(): Selector | null {
    return this.#activeSelector
  }

  isSelectorActive(selector: Selector): boolean {
    return selector === this.#activeSelector
  }

  getActiveHandler(): ViewHandler | null {
    return this.#activeHandler
  }

  getActiveItem(): BaseItem | null {
    return this.#activeHandler?.getActiveItem() ?? null
  }

  getActiveDisplayName(): string | null {
    return this.getActiveItem()?.getDisplayName() ?? null
  }

  isHidden(): boolean {
    return !this.#viewStore.visibility
  }

  /** A hidden view takes the focus when it is shown (`OMView`). Until then, trying would only cost a layout. */
  focus(): void {
    window.focus()
    if (!this.isHidden()) this.#rootView.focus()
  }

  // Showing and hiding

  show(argument: SelectorArgument): void {
    if (!this.isHidden()) return
    this.#events.emit('beforeshow')
    this.#switchSelector(argument)
    this.#viewStore.show()
    this.#events.emit('show')
  }

  hide(): void {
    if (this.isHidden()) return
    this.#events.emit('beforehide')
    this.#viewStore.hide()
    useInfoStore().collapseInfo()
    this.#stack.clear()
    this.#switchSelector(null)
    this.#events.emit('hide')
  }

  /** Hides and forgets every item. */
  clear(): void {
    this.hide()
    clearItemCache()
  }

  // Moving from item to item

  /** Shows other items in place of the present ones. */
  updateSelector(argument: SelectorArgument): void {
    if (this.isHidden()) return
    this.#stack.clear()
    this.#switchSelector(argument)
  }

  showPrevSelector(): Promise<void> {
    return this.#moveOn(active => active.getPrev())
  }

  showNextSelector(): Promise<void> {
    return this.#moveOn(active => active.getNext())
  }

  async #moveOn(findNeighbour: (active: Selector) => Promise<Selector | null>): Promise<void> {
    const active = this.#activeSelector
    const neighbour = active && (await findNeighbour(active))
    // The host may take its time to answer, and another file be open by then, or none.
    if (neighbour && this.isSelectorActive(active)) this.#switchSelector(neighbour)
  }

  /** Opens a nested list. */
  enterSelector(argument: SelectorArgument): void {
    if (this.#activeSelector) this.#stack.push(this.#activeSelector)
    this.#switchSelector(argument)
  }

  /** Leaves a nested list; at the outermost level hides the viewer. */
  leaveCurrentSelector(preventClose = false): void {
    const { top } = this.#stack
    if (top) {
      // Popped afterwards: the host hears of the way out as of every move in a nested list.
      this.#switchSelector(top)
      this.#stack.pop()
    } else if (!preventClose) {
      this.hide()
    }
  }

  /**
   * Builds the items anew. If that of the outermost list is among them, it is shown again, even in place of a nested
   * list.
   */
  async reloadItems(ids: readonly ItemId[]): Promise<void> {
    for (const id of new Set(ids)) dropCachedItem(id)
    const root = this.#rootSelector
    if (!root) return
    const item = await root.getItem(this.#config)
    if (root !== this.#rootSelector) return
    // A clone, because a selector that is active already isn't shown again.
    if (ids.includes(item.getId())) this.updateSelector(root.clone())
    else this.startPreloader()
  }

  #switchSelector(argument: SelectorArgument | null): void {
    if (argument !== null && argument === this.#activeSelector) return
    this.deactivateHandler()
    useHighlightStore().setHighlights(null)
    // A selection that stays would mark the next file at the same place.
    getSelection()?.removeAllRanges()

    const selector = toSelector(argument)
    this.#activeSelector = selector
    if (!selector) {
      this.#rootSelector = null
      this.stopPreloader()
    } else {
      void this.activateHandler(selector)
      if (this.#stack.empty) {
        this.#rootSelector = selector
        this.startPreloader()
        this.#events.emit('change', selector.getIdentifier())
      } else {
        this.#events.emit('changeInArchive', selector.getIdentifier())
      }
    }
    void this.updatePrevNextButton()
  }

  // The steps of a move

  async activateHandler(selector: Selector, found?: FoundContent): Promise<void> {
    this.#viewStore.showLoadingSpinner()
    const info = useInfoStore()
    if (info.visible) info.setInfoLoading()
    this.focus()

    try {
      const item = await selector.getItem(this.#config, found)
      if (!this.isSelectorActive(selector)) return
      const handler = await this.getViewHandler(item.getType())
      if (!this.isSelectorActive(selector)) return
      this.#activeHandler = handler
      handler.activate(item)
    } catch (error) {
      console.error('The file could not be opened.', error)
      if (!this.isSelectorActive(selector)) return
      this.#viewStore.cleanView()
      this.#viewStore.showFallback(FailureReason.UNKNOWN, null)
    }
  }

  deactivateHandler(): void {
    this.#activeHandler?.deactivate()
    this.#activeHandler = null
    // An item that never reached its handler leaves its spinner or its failure behind.
    this.#viewStore.cleanView()
    startNextFonts()
  }

  /**
   * Shows the item anew, by the handler of the type that its content has turned out to have. Where the item can't
   * read that type itself (`found`), one of another class is built in its place.
   */
  handOver(item: BaseItem): void {
    const selector = this.#activeSelector
    if (!selector || this.getActiveItem() !== item) return
    this.deactivateHandler()
    const { found } = item
    if (found) dropCachedItem(item.getId())
    // The item may have expired meanwhile, and is then built anew: as its type, whose name ("docx") is a file ending, too.
    void this.activateHandler(selector, found ?? { extension: item.getType() })
  }

  /** The one handler of a type, made when it is first needed. */
  getViewHandler(type: ItemType): Promise<ViewHandler> {
    return shareLoad(this.#viewHandlers, type, () => createViewHandler(type, this.#view))
  }

  startPreloader(): void {
    this.stopPreloader()
    if (this.#rootSelector) this.#preloader = new Preloader(this.#rootSelector, this.#config)
  }

  stopPreloader(): void {
    this.#preloader?.cancel()
    this.#preloader = null
  }

  async updatePrevNextButton(): Promise<void> {
    const control = useControlStore()
    control.setControlButtonVisible(false, false)
    const selector = this.#activeSelector
    if (!selector) return
    const [hasPrev, hasNext] = await Promise.all([selector.hasPrev(), selector.hasNext()])
    if (this.isSelectorActive(selector)) control.setControlButtonVisible(hasPrev, hasNext)
  }

  // For the host

  updateHighlights(highlights?: HighlightRecord | readonly HighlightRecord[] | null): void {
    const records = Array.isArray(highlights) ? highlights : highlights && [highlights]
    useHighlightStore().setHighlights(records ?? null)
  }

  /** Keeps the user from the view while the host carries out an action. */
  async maskView(action: () => Promise<unknown>): Promise<void> {
    this.#viewStore.maskView()
    try {
      await action()
    } finally {
      this.#viewStore.unmaskView()
      this.focus()
    }
  }

  emitItemDownload(record: DownloadRecord): void {
    this.#events.emit('itemdownload', record)
  }
}
