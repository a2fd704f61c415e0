import { watch } from 'vue'
import type { Size } from '#common/size.ts'
import { createKeyMap, type KeyBindings, type KeyMap } from '#om/framework/input/key-map.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import { useInfoStore } from '#om/shell/stores/info.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { FailureReason } from '#om/shell/types/failure.ts'
import type { ExternalOpener } from '#om/shell/types/item-config.ts'
import { ItemState, ItemStateTransitions } from '#om/shell/types/item-state.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import {
  type ActionState,
  type ActionStates,
  ViewerAction,
  viewerActions,
} from '#om/shell/types/viewer-action.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'

/** One showing of one item. A result that carries an older number is stale. */
export interface Activation<Item extends BaseItem = BaseItem> {
  readonly id: number
  readonly item: Item
}

/** What came first while an item was loading. */
type Arrival<Preview> =
  | { readonly isThumb: true; readonly result: unknown }
  | { readonly isThumb: false; readonly result: Preview | null }

/**
 * Takes the items of one type from LOADING through PREVIEW to SUCCESS or FAIL, and carries out what
 * the user asks of the item shown. One handler serves all items of its type, one at a time.
 *
 * Each state has a public step (`switchStatePreview`), which guards the change and goes on to the
 * next state, and a body (`_switchStatePreview`), which subclasses extend.
 */
export class BaseViewHandler<Item extends BaseItem = BaseItem, Preview = unknown> {
  static readonly itemType: ItemType = ItemType.UNSUPPORT

  /** Lets the page draw the state just entered before the next one starts. */
  static readonly forceLoadingFlushUi: boolean = true

  static getIdleActions(): readonly string[] {
    return [ViewerAction.DOWNLOAD, ViewerAction.DETAILED_INFO, ViewerAction.OPEN_TAB]
  }

  static getVisibleActions(): readonly string[] {
    return [ViewerAction.DOWNLOAD, ViewerAction.DETAILED_INFO, ViewerAction.OPEN_TAB]
  }

  static maybeFlushUi(callback: () => void): void {
    if (this.forceLoadingFlushUi) setTimeout(callback, 0)
    else callback()
  }

  protected readonly _view: ViewContext
  protected readonly _idleActions: ActionStates
  protected readonly _defaultActions: ActionStates
  protected readonly _hotkeyMap: KeyMap
  protected readonly _keyUpMap: KeyMap

  protected activeData: Activation<Item> | null = null

  /** Number of the latest activation; it only grows. */
  protected id = 0

  /** Builds the key maps, so `createHotkeyMapping` runs before a subclass has its own fields. */
  constructor(view: ViewContext) {
    this._view = view
    this._idleActions = actionStatesFor(this.#handlerClass.getIdleActions())
    this._defaultActions = actionStatesFor(this.#handlerClass.getVisibleActions())
    this._hotkeyMap = this.createHotkeyMap()
    this._keyUpMap = this.createKeyUpMap()
  }

  activate(item: Item): void {
    this.id += 1
    this.activeData = { id: this.id, item }
    this.switchStateLoading(this.id, item)
  }

  deactivate(): void {
    if (this.activeData) this.switchStateIdle(this.activeData.id, this.activeData.item)
    this.activeData = null
    // Another type's handler may take over the same item.
    this.id += 1
  }

  getView(): ViewContext {
    return this._view
  }

  getActiveData(): Activation<Item> | null {
    return this.activeData
  }

  getActiveItem(): Item | null {
    return this.activeData?.item ?? null
  }

  getActiveId(): number {
    return this.activeData?.id ?? 0
  }

  getIdleActions(): ActionStates {
    return this._idleActions
  }

  getDefaultActions(): ActionStates {
    return this._defaultActions
  }

  isIdActive(id: number): boolean {
    return id === this.id
  }

  isInState(...states: ItemState[]): boolean {
    return states.includes(this.getActiveItem()?.getState() ?? ItemState.IDLE)
  }

  // Keys

  createHotkeyMapping(): KeyBindings {
    return {}
  }

  createKeyUpMapping(): KeyBindings {
    return {}
  }

  createHotkeyMap(): KeyMap {
    return createKeyMap(this.createHotkeyMapping())
  }

  createKeyUpMap(): KeyMap {
    return createKeyMap(this.createKeyUpMapping())
  }

  getHotkeyMap(): KeyMap {
    return this._hotkeyMap
  }

  getKeyUpMap(): KeyMap {
    return this._keyUpMap
  }

  // States

  /**
   * The only way an item changes its state. A step of an older activation, and a change that the
   * transition table forbids, is dropped without a word: the user has moved on.
   */
  switchState(id: number, item: Item, target: ItemState, enter: () => void): void {
    if (!this.isIdActive(id) || !ItemStateTransitions[item.getState()].has(target)) return
    item.setState(target)
    useItemStore().setState(target)
    enter()
  }

  switchStateIdle(id: number, item: Item): void {
    this.switchState(id, item, ItemState.IDLE, () => this._switchStateIdle(id, item))
  }

  switchStateLoading(id: number, item: Item): void {
    this.switchState(id, item, ItemState.LOADING, async () => {
      const arrival = await this.#load(id, item).catch(error => {
        reportError('when loading item', item, error)
        return null
      })
      this.#continueWith(id, () => {
        if (arrival?.isThumb) this.switchStateThumb(id, item, arrival.result)
        else if (arrival?.result) this.switchStatePreview(id, item, arrival.result)
        else this.switchStateFail(id, item)
      })
    })
  }

  switchStateThumb(id: number, item: Item, thumb: unknown): void {
    this.switchState(id, item, ItemState.THUMB, async () => {
      const preview = await this.#showThumbWhileLoading(id, item, thumb).catch(error => {
        reportError('when loading item', item, error)
        return null
      })
      this.#continueWith(id, () => {
        if (preview === null) this.switchStateFail(id, item)
        else this.switchStatePreview(id, item, preview)
      })
    })
  }

  switchStatePreview(id: number, item: Item, preview: Preview): void {
    this.switchState(id, item, ItemState.PREVIEW, async () => {
      let shown = false
      try {
        shown = await this._switchStatePreview(id, item, preview)
      } catch (error) {
        reportError('when previewing item', item, error)
      }
      this.#continueWith(id, () => {
        if (shown) this.switchStateSuccess(id, item)
        else this.switchStateFail(id, item)
      })
    })
  }

  switchStateSuccess(id: number, item: Item): void {
    this.switchState(id, item, ItemState.SUCCESS, () => {
      try {
        this._switchStateSuccess(id, item)
      } catch (error) {
        reportError('when succeed to preview item', item, error)
        this.switchStateFail(id, item)
      }
    })
  }

  switchStateFail(id: number, item: Item): void {
    this.switchState(id, item, ItemState.FAIL, () => this._switchStateFail(id, item))
  }

  loadPreview(_id: number, item: Item): Promise<Preview | null> {
    return item.handlePreview() as Promise<Preview | null>
  }

  loadThumb(_id: number, item: Item): Promise<unknown> {
    return item.handleThumb()
  }

  protected _switchStateIdle(_id: number, _item: Item): void {
    const itemStore = useItemStore()
    itemStore.setTypeDefaultActions(this._idleActions)
    itemStore.disableAllAction()
    useViewStore().cleanView()
  }

  /** Done once the view has a width: nothing can be fitted into a view that isn't laid out yet. */
  protected async _switchStateLoading(_id: number, item: Item): Promise<void> {
    useItemStore().setItem(item, this._defaultActions)
    if (useInfoStore().visible) void this.updateInfo()
    await viewHasWidth()
  }

  protected async _switchStateThumb(_id: number, _item: Item, thumb: unknown): Promise<void> {
    if (thumb !== null) useViewStore().hideLoadingSpinner()
  }

  /** Gives whether the preview is shown. */
  protected async _switchStatePreview(
    _id: number,
    _item: Item,
    _preview: Preview,
  ): Promise<boolean> {
    useItemStore().enableAction(ViewerAction.SEARCH)
    useViewStore().hideLoadingSpinner()
    return true
  }

  protected _switchStateSuccess(_id: number, item: Item): void {
    if (item.isPrintable()) useItemStore().enableAction(ViewerAction.PRINT)
  }

  protected _switchStateFail(_id: number, item: Item): void {
    const view = useViewStore()
    view.hideLoadingSpinner()
    useItemStore().setTypeDefaultActions(this._defaultActions)
    const reason = item.getFailureReason() ?? FailureReason.UNKNOWN
    // For the host's developers: the panel has one text for most reasons.
    console.warn(`There is no preview of ${item.getFileName()}: ${causes[reason]}.`)
    view.showFallback(reason, item.getFailureAdvice(reason))
  }

  // What the user asks for. All of these give false where the action isn't possible now.

  async reserveItemAction(
    name: string,
    operation: (id: number, item: Item) => Promise<boolean>,
  ): Promise<boolean> {
    if (!this.activeData) return false
    const { id, item } = this.activeData
    return item.reserveAction(name, () => operation(id, item))
  }

  onResize(size: Size, oldSize: Size): void {
    if (this.isInState(ItemState.PREVIEW, ItemState.SUCCESS)) this._onResize(size, oldSize)
  }

  protected _onResize(_size: Size, _oldSize: Size): void {}

  async print(): Promise<boolean> {
    if (!this.isInState(ItemState.SUCCESS) || !isEnabled(ViewerAction.PRINT)) return false
    return this.reserveItemAction('print', (id, item) => this._print(id, item))
  }

  protected async _print(_id: number, _item: Item): Promise<boolean> {
    return false
  }

  async download(): Promise<boolean> {
    if (this.isInState(ItemState.IDLE)) return false
    return this.#itemWith(ViewerAction.DOWNLOAD)?.download() ?? false
  }

  async share(): Promise<boolean> {
    return this.#itemWith(ViewerAction.SHARE)?.share() ?? false
  }

  async edit(): Promise<boolean> {
    return this.#itemWith(ViewerAction.EDIT)?.edit() ?? false
  }

  async openTab(): Promise<boolean> {
    return this.#itemWith(ViewerAction.OPEN_TAB)?.openTab() ?? false
  }

  async execCustomAction(name: string): Promise<boolean> {
    return this.#itemWith(name)?.execCustomAction(name) ?? false
  }

  async openExternal(opener: ExternalOpener): Promise<boolean> {
    return this.#itemWith(ViewerAction.OPEN_EXTERNAL)?.openExternal(opener) ?? false
  }

  async updateInfo(): Promise<boolean> {
    if (!isEnabled(ViewerAction.DETAILED_INFO)) return false
    return this.reserveItemAction('updateInfo', (id, item) => this._updateInfo(id, item))
  }

  protected async _updateInfo(id: number, item: Item): Promise<boolean> {
    const info = useInfoStore()
    const { basic, detail } = item.handleInfo()
    // The panel serves all types: once the item is left, another handler's item may fill it.
    const isShown = () => this.getActiveId() === id
    const basicInfo = await basic
    if (isShown()) info.updateInfo(basicInfo)
    const detailInfo = await detail
    if (detailInfo && isShown() && info.visible) info.updateInfo(detailInfo)
    return true
  }

  canSearch(): boolean {
    return this.isInState(ItemState.PREVIEW, ItemState.SUCCESS) && isEnabled(ViewerAction.SEARCH)
  }

  search(query?: string): unknown {
    return this.canSearch() ? this._search?.(query) : undefined
  }

  searchPrev(): unknown {
    return this.canSearch() ? this._searchPrev?.() : undefined
  }

  searchNext(): unknown {
    return this.canSearch() ? this._searchNext?.() : undefined
  }

  protected _search?(query?: string): unknown
  protected _searchPrev?(): unknown
  protected _searchNext?(): unknown

  get #handlerClass(): typeof BaseViewHandler {
    return this.constructor as typeof BaseViewHandler
  }

  #itemWith(action: string): Item | null {
    return isEnabled(action) ? this.getActiveItem() : null
  }

  #continueWith(id: number, next: () => void): void {
    this.#handlerClass.maybeFlushUi(() => {
      if (this.isIdActive(id)) next()
    })
  }

  async #load(id: number, item: Item): Promise<Arrival<Preview>> {
    const preview = this.loadPreview(id, item).then(
      (result): Arrival<Preview> => ({ isThumb: false, result }),
    )
    const [arrival] = await Promise.all([
      Promise.race([preview, this.#thumbOr(preview, id, item)]),
      this._switchStateLoading(id, item),
    ])
    return arrival
  }

  /** The thumbnail; without one, the preview decides the race. */
  async #thumbOr(
    preview: Promise<Arrival<Preview>>,
    id: number,
    item: Item,
  ): Promise<Arrival<Preview>> {
    const thumb = await this.loadThumb(id, item).catch(() => null)
    return thumb === null || thumb === undefined ? preview : { isThumb: true, result: thumb }
  }

  async #showThumbWhileLoading(id: number, item: Item, thumb: unknown): Promise<Preview | null> {
    const [preview] = await Promise.all([
      this.loadPreview(id, item),
      this._switchStateThumb(id, item, thumb).catch(() => null),
    ])
    return preview
  }
}

const causes: Readonly<Record<FailureReason, string>> = {
  [FailureReason.UNKNOWN]: 'it could not be fetched or read',
  [FailureReason.NO_PRIVILEGE]: 'the host refuses it',
  [FailureReason.LARGE_FILE]: 'it is too large',
  [FailureReason.TYPE_NOT_SUPPORT]: 'no viewer knows its type',
}

function actionStatesFor(actions: readonly string[]): ActionStates {
  const states: Record<string, ActionState> = {}
  for (const action of viewerActions) {
    const missing = !actions.includes(action)
    states[action] = { hidden: missing, disabled: missing }
  }
  return states
}

function isEnabled(action: string): boolean {
  return useItemStore().isActionEnabled(action)
}

async function viewHasWidth(): Promise<void> {
  const view = useViewStore()
  if (view.width > 0) return
  await new Promise<void>(resolve => {
    watch(
      () => view.width > 0,
      () => resolve(),
      { once: true },
    )
  })
}

function reportError(doing: string, item: BaseItem, error: unknown): void {
  console.error(`Uncaught error ${doing} ${item.getFileName()}.`, error)
}
