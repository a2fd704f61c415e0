import { watch } from 'vue'
import type { Size } from '#common/size.ts'
import { createKeyMap, type KeyBindings, type KeyMap } from '#om/framework/input/key-map.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import { useInfoStore } from '#om/shell/stores/info.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { FailureReason } from '#om/shell/types/failure.ts'
import type { ExternalOpener } from '#om/shell/types/item-config.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import {
  type ActionState,
  type ActionStates,
  ViewerAction,
  viewerActions,
} from '#om/shell/types/viewer-action.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import { ItemStateMachine } from './item-state-machine.ts'

const usualActions = [ViewerAction.DOWNLOAD, ViewerAction.DETAILED_INFO, ViewerAction.OPEN_TAB]

/**
 * What all types do with the item shown: its keys, what each state puts on the screen, and what the user asks for.
 * One handler serves all items of its type, one at a time.
 */
export class BaseViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
> extends ItemStateMachine<Item, Preview> {
  static readonly itemType: ItemType = ItemType.UNSUPPORT

  /** Shown, but disabled, while no item is there. */
  static getIdleActions(): readonly string[] {
    return usualActions
  }

  /** The buttons that an item of this type has. */
  static getVisibleActions(): readonly string[] {
    return usualActions
  }

  protected readonly _view: ViewContext
  protected readonly _idleActions: ActionStates
  protected readonly _defaultActions: ActionStates
  protected readonly _hotkeyMap: KeyMap
  protected readonly _keyUpMap: KeyMap

  /** Builds the key maps, so `createHotkeyMapping` runs before a subclass has its own fields. */
  constructor(view: ViewContext) {
    super()
    this._view = view
    this._idleActions = actionStatesFor(this.#handlerClass.getIdleActions())
    this._defaultActions = actionStatesFor(this.#handlerClass.getVisibleActions())
    this._hotkeyMap = this.createHotkeyMap()
    this._keyUpMap = this.createKeyUpMap()
  }

  getView(): ViewContext {
    return this._view
  }

  getIdleActions(): ActionStates {
    return this._idleActions
  }

  getDefaultActions(): ActionStates {
    return this._defaultActions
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

  // What the states put on the screen

  protected override _switchStateIdle(_id: number, _item: Item): void {
    const itemStore = useItemStore()
    itemStore.setTypeDefaultActions(this._idleActions)
    itemStore.disableAllAction()
    useViewStore().cleanView()
  }

  /** Done once the view has a width: nothing can be fitted into a view that isn't laid out yet. */
  protected override async _switchStateLoading(_id: number, item: Item): Promise<void> {
    useItemStore().setItem(item, this._defaultActions)
    if (useInfoStore().visible) void this.updateInfo()
    await viewHasWidth()
  }

  protected override async _switchStateThumb(
    _id: number,
    _item: Item,
    thumb: unknown,
  ): Promise<void> {
    if (thumb !== null) useViewStore().hideLoadingSpinner()
  }

  protected override async _switchStatePreview(
    _id: number,
    _item: Item,
    _preview: Preview,
  ): Promise<boolean> {
    useItemStore().enableAction(ViewerAction.SEARCH)
    useViewStore().hideLoadingSpinner()
    return true
  }

  protected override _switchStateSuccess(_id: number, item: Item): void {
    if (item.isPrintable()) useItemStore().enableAction(ViewerAction.PRINT)
  }

  protected override _switchStateFail(_id: number, item: Item): void {
    const view = useViewStore()
    view.hideLoadingSpinner()
    useItemStore().setTypeDefaultActions(this._defaultActions)
    const reason = item.getFailureReason() ?? FailureReason.UNKNOWN
    // For the host's developers: the panel has one text for most reasons.
    console.warn(`There is no preview of ${item.getFileName()}: ${causes[reason]}.`)
    view.showFallback(reason, item.getFailureAdvice(reason))
  }

  // What the user asks for. Actions give false where they aren't possible now, searches nothing.

  /** Runs an operation on the item shown. While one of that name is still running, gives the outcome of that. */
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

  /** Types whose text can be searched have these three. */
  protected _search?(query?: string): unknown
  protected _searchPrev?(): unknown
  protected _searchNext?(): unknown

  get #handlerClass(): typeof BaseViewHandler {
    return this.constructor as typeof BaseViewHandler
  }

  #itemWith(action: string): Item | null {
    return isEnabled(action) ? this.getActiveItem() : null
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
