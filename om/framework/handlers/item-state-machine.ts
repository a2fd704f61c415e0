import type { BaseItem } from '#om/shell/items/base-item.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { ItemState, ItemStateTransitions } from '#om/shell/types/item-state.ts'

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
 * Takes items, one at a time, from LOADING through PREVIEW to SUCCESS or FAIL. A thumbnail that is there before the
 * preview shows in between (THUMB).
 *
 * Each state has a public step (`switchStatePreview`), which guards the change and goes on to the next state, and a
 * body (`_switchStatePreview`), which the handler of a type writes.
 */
export abstract class ItemStateMachine<Item extends BaseItem = BaseItem, Preview = unknown> {
  /** Lets the page draw the state just entered before the next one starts. */
  static readonly forceLoadingFlushUi: boolean = true

  static maybeFlushUi(callback: () => void): void {
    if (this.forceLoadingFlushUi) setTimeout(callback, 0)
    else callback()
  }

  protected activeData: Activation<Item> | null = null

  /** Number of the latest activation; it only grows. */
  protected id = 0

  activate(item: Item): void {
    this.id += 1
    this.activeData = { id: this.id, item }
    this.switchStateLoading(this.id, item)
  }

  deactivate(): void {
    if (this.activeData) this.switchStateIdle(this.activeData.id, this.activeData.item)
    this.activeData = null
    // Makes all that is still loading stale. Its item's state can't tell: another type's handler may go on with the item.
    this.id += 1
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

  isIdActive(id: number): boolean {
    return id === this.id
  }

  isInState(...states: ItemState[]): boolean {
    return states.includes(this.getActiveItem()?.getState() ?? ItemState.IDLE)
  }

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
        else this.#showOrFail(id, item, arrival?.result)
      })
    })
  }

  switchStateThumb(id: number, item: Item, thumb: unknown): void {
    this.switchState(id, item, ItemState.THUMB, async () => {
      const preview = await this.#showThumbWhileLoading(id, item, thumb).catch(error => {
        reportError('when loading item', item, error)
        return null
      })
      this.#continueWith(id, () => this.#showOrFail(id, item, preview))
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

  protected abstract _switchStateIdle(id: number, item: Item): void
  protected abstract _switchStateLoading(id: number, item: Item): Promise<void>
  protected abstract _switchStateThumb(id: number, item: Item, thumb: unknown): Promise<void>
  /** Gives whether the preview is shown. */
  protected abstract _switchStatePreview(id: number, item: Item, preview: Preview): Promise<boolean>
  protected abstract _switchStateSuccess(id: number, item: Item): void
  protected abstract _switchStateFail(id: number, item: Item): void

  #continueWith(id: number, next: () => void): void {
    const machine = this.constructor as typeof ItemStateMachine
    machine.maybeFlushUi(() => {
      if (this.isIdActive(id)) next()
    })
  }

  /** Once the item is loaded. Without a preview there is nothing to show. */
  #showOrFail(id: number, item: Item, preview: Preview | null | undefined): void {
    if (preview) this.switchStatePreview(id, item, preview)
    else this.switchStateFail(id, item)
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
    const thumb = await this.loadThumb(id, item).catch(error => goOnWithoutThumb(item, error))
    return thumb === null || thumb === undefined ? preview : { isThumb: true, result: thumb }
  }

  /** Items load their preview once, so asking again waits for the one that `#load` has begun. */
  async #showThumbWhileLoading(id: number, item: Item, thumb: unknown): Promise<Preview | null> {
    const [preview] = await Promise.all([
      this.loadPreview(id, item),
      this._switchStateThumb(id, item, thumb).catch(error => goOnWithoutThumb(item, error)),
    ])
    return preview
  }
}

/** It only fills the time until the preview is there. */
function goOnWithoutThumb(item: BaseItem, error: unknown): null {
  reportError('when showing the thumbnail of', item, error)
  return null
}

function reportError(doing: string, item: BaseItem, error: unknown): void {
  console.error(`Uncaught error ${doing} ${item.getFileName()}.`, error)
}
