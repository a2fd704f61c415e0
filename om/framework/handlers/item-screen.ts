/*
 * Turns the states of the item state machine into what the stores show: buttons, spinner, info
 * panel and fallback. The state machine calls the `_switchState…` bodies after its own guard, so
 * they don't check for stale ids themselves. LOADING sets the item and its buttons, later states
 * enable more or hide the spinner, and FAIL puts the buttons back and gives the reason. Both
 * button tables are built once in the constructor and reused for each item that the handler shows.
 */
import { watch } from 'vue'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import { useInfoStore } from '#om/shell/stores/info.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { FailureReason } from '#om/shell/types/failure.ts'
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

/** What each state of an item puts on the screen, whatever its type. */
export abstract class ItemScreen<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
> extends ItemStateMachine<Item, Preview> {
  /**
   * `handOverOtherType` compares this with the type of an item that has been read, so a handler
   * must name its own type here.
   */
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

  constructor(view: ViewContext) {
    super()
    this._view = view
    // The class actually constructed, so static overrides in a subclass decide its buttons.
    const Handler = this.constructor as typeof ItemScreen
    this._idleActions = actionStatesFor(Handler.getIdleActions())
    this._defaultActions = actionStatesFor(Handler.getVisibleActions())
  }

  /** Fills the panel with details, which may be open already. */
  abstract updateInfo(): Promise<boolean>

  getView(): ViewContext {
    return this._view
  }

  getIdleActions(): ActionStates {
    return this._idleActions
  }

  getDefaultActions(): ActionStates {
    return this._defaultActions
  }

  protected override _switchStateIdle(_id: number, _item: Item): void {
    const itemStore = useItemStore()
    itemStore.setTypeDefaultActions(this._idleActions)
    // Must follow the table, which marks its listed actions as not disabled.
    itemStore.disableAllAction()
    useViewStore().cleanView()
  }

  /** Done once the view has a width: nothing can be fitted into a view that isn't laid out yet. */
  protected override async _switchStateLoading(_id: number, item: Item): Promise<void> {
    useItemStore().setItem(item, this._defaultActions)
    // Not awaited, so slow details don't hold up the preview.
    if (useInfoStore().visible) void this.updateInfo()
    // The machine awaits this together with the first result, so neither a thumbnail nor a preview
    // is shown before there is a width.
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
    // True lets the machine go on to SUCCESS; an override that gives false or throws leads to
    // FAIL.
    return true
  }

  protected override _switchStateSuccess(_id: number, item: Item): void {
    if (item.isPrintable()) useItemStore().enableAction(ViewerAction.PRINT)
  }

  protected override _switchStateFail(_id: number, item: Item): void {
    const view = useViewStore()
    view.hideLoadingSpinner()
    // Failure can also come after PREVIEW, which has enabled search by then, so the type's own
    // table is set again.
    useItemStore().setTypeDefaultActions(this._defaultActions)
    const reason = item.getFailureReason() ?? FailureReason.UNKNOWN
    // For the host's developers: the panel has one text for most reasons.
    console.warn(`There is no preview of ${item.getFileName()}: ${causes[reason]}.`)
    view.showFallback(reason, item.getFailureAdvice(reason))
  }
}

const causes: Readonly<Record<FailureReason, string>> = {
  [FailureReason.UNKNOWN]: 'it could not be fetched or read',
  [FailureReason.NO_PRIVILEGE]: 'the host refuses it',
  [FailureReason.LARGE_FILE]: 'it is too large',
  [FailureReason.TYPE_NOT_SUPPORT]: 'no viewer knows its type',
}

/**
 * Covers every entry of `viewerActions`: a listed one gets `{ hidden: false, disabled: false }`,
 * any other has both true. A name that is not in `viewerActions` gets no entry, even if listed.
 */
function actionStatesFor(actions: readonly string[]): ActionStates {
  const states: Record<string, ActionState> = {}
  for (const action of viewerActions) {
    const missing = !actions.includes(action)
    states[action] = { hidden: missing, disabled: missing }
  }
  return states
}

/**
 * Waits without a time limit, so an item stays in LOADING while the view has no width. If the user
 * leaves meanwhile, the machine drops the late result by its id.
 */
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
