import type { Size } from '#common/size.ts'
import { createKeyMap, type KeyBindings, type KeyMap } from '#om/framework/input/key-map.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import { useInfoStore } from '#om/shell/stores/info.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import type { ExternalOpener } from '#om/shell/types/item-config.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { ViewerAction } from '#om/shell/types/viewer-action.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import { ItemScreen } from './item-screen.ts'

/**
 * What people do with the item shown, by keys or buttons, whatever its type. One handler serves all items of its type, one at
 * a time.
 */
export class BaseViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
> extends ItemScreen<Item, Preview> {
  protected readonly _hotkeyMap: KeyMap
  protected readonly _keyUpMap: KeyMap

  /** Builds the key maps, so `createHotkeyMapping` runs before a subclass has its own fields. */
  constructor(view: ViewContext) {
    super(view)
    this._hotkeyMap = this.createHotkeyMap()
    this._keyUpMap = this.createKeyUpMap()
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
    // A panel that was closed meanwhile opens with the basic tabs, and then asks for the details again.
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

  #itemWith(action: string): Item | null {
    return isEnabled(action) ? this.getActiveItem() : null
  }
}

function isEnabled(action: string): boolean {
  return useItemStore().isActionEnabled(action)
}
