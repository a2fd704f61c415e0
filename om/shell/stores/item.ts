/*
 * Keeps the details of the shown item as refs and answers which actions are visible and enabled.
 * `setItem` copies in the item's details and settings and adds the actions it can do; the two
 * checks then weigh the item's settings, those of its type and the enabled names. The item's state
 * is set apart from this, through `setState`. Enabled names pile up until `disableAllAction`, as
 * neither `setItem` nor `clearItem` drops them, so it has to run before the next item is set.
 */
import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { own } from '#common/own.ts'
import type { BaseItem } from '../items/base-item.ts'
import type { ExternalOpener, ItemId, Watermark } from '../types/item-config.ts'
import { ItemState } from '../types/item-state.ts'
import { ItemType } from '../types/item-type.ts'
import {
  type ActionState,
  type ActionStates,
  type ToolbarConfig,
  ViewerAction,
} from '../types/viewer-action.ts'
import './pinia.ts'

/** The shown item and what can be done with it now. Its view handler writes here. */
export const useItemStore = defineStore('item', () => {
  const itemId = shallowRef<ItemId | null>(null)
  const state = shallowRef<ItemState>(ItemState.IDLE)
  const type = shallowRef<ItemType>(ItemType.UNSUPPORT)
  const filename = shallowRef<string | null>(null)
  const fileExt = shallowRef<string | null>(null)
  const watermark = shallowRef<Watermark | null>(null)
  /** the item's own settings; they come before those of its type */
  const actions = shallowRef<ActionStates | null>(null)
  const defaultActions = shallowRef<ActionStates | null>(null)
  /** what the item can do in its state, whatever the settings allow */
  const actionEnabled = shallowRef<Readonly<Record<string, true>>>({})
  const externalOpener = shallowRef<readonly ExternalOpener[]>([])
  const enableCenterOpener = shallowRef(true)
  const allowPreviewArchivedFiles = shallowRef(true)
  const allowDownloadArchivedFiles = shallowRef(true)
  const videoSuggestionInfo = shallowRef<boolean | string>(false)

  const itemState = (action: string): ActionState => own(actions.value ?? {}, action) ?? {}
  const defaultState = (action: string): ActionState =>
    own(defaultActions.value ?? {}, action) ?? {}

  // The item's `hidden` decides once it is set, even to false; the type's counts only where the
  // item's is null or missing. With false on the item and true on the type, the action shows.
  // Without either it is visible.
  function isActionVisible(action: string): boolean {
    return !(itemState(action).hidden ?? defaultState(action).hidden)
  }

  // Settings can only take away here: `disabled: false` doesn't enable an action that
  // `enableAction` never named.
  function isActionEnabled(action: string): boolean {
    const disabled = itemState(action).disabled ?? defaultState(action).disabled
    return !disabled && own(actionEnabled.value, action) === true
  }

  function enableAction(names: string | readonly string[]): void {
    // A shallow ref notices a new value but not writes inside the old one, so the names are
    // copied, extended and assigned as a whole.
    const enabled = { ...actionEnabled.value }
    for (const name of typeof names === 'string' ? [names] : names) enabled[name] = true
    actionEnabled.value = enabled
  }

  function setItem(item: BaseItem, typeActions: ActionStates): void {
    itemId.value = item.getId()
    type.value = item.getType()
    filename.value = item.getDisplayName()
    fileExt.value = item.getFileExt()
    watermark.value = item.getWatermark()
    allowPreviewArchivedFiles.value = item.allowPreviewArchivedFiles()
    allowDownloadArchivedFiles.value = item.allowDownloadArchivedFiles()
    videoSuggestionInfo.value = type.value === ItemType.VIDEO && item.getSuggestionInfo()
    actions.value = { ...item.getActions() }
    defaultActions.value = { ...typeActions }

    // Visibility is read from the two settings stored just above. Asked any earlier, it would
    // answer for the previous item.
    const openers = isActionVisible(ViewerAction.OPEN_EXTERNAL) ? item.getExternalOpener() : []
    externalOpener.value = openers.map(opener =>
      typeof opener === 'string' ? { id: opener } : opener,
    )
    enableCenterOpener.value = item.isExternalCenterOpenerShown()

    // What the item can do, before `disabled` settings are weighed. A hidden openExternal has an
    // empty list of openers by now, so it isn't enabled either.
    const possible: readonly [string, boolean][] = [
      [ViewerAction.DETAILED_INFO, true],
      [ViewerAction.OPEN_EXTERNAL, openers.length > 0],
      [ViewerAction.DOWNLOAD, item.isDownloadable()],
      [ViewerAction.OPEN_TAB, item.isTabOpenable()],
      [ViewerAction.SHARE, item.isShareable()],
      [ViewerAction.EDIT, item.isEditable()],
    ]
    enableAction([
      ...possible.filter(([, isPossible]) => isPossible).map(([action]) => action),
      ...item.getEnabledCustomActions(),
    ])
  }

  return {
    itemId,
    state,
    type,
    filename,
    fileExt,
    watermark,
    actions,
    defaultActions,
    actionEnabled,
    externalOpener,
    enableCenterOpener,
    allowPreviewArchivedFiles,
    allowDownloadArchivedFiles,
    videoSuggestionInfo,
    isActionVisible,
    isActionEnabled,
    // Merged field by field with the item's last. Unlike `hidden` and `disabled`, a field that the
    // item sets to null still replaces the type's.
    getToolbarConfig: (action: string): ToolbarConfig => ({
      ...defaultState(action).toolbarConfig,
      ...itemState(action).toolbarConfig,
    }),
    setItem,
    setState(newState: ItemState): void {
      state.value = newState
    },
    /** The item's handler takes its state and its actions back by itself. */
    clearItem(): void {
      itemId.value = null
      filename.value = null
      fileExt.value = null
      type.value = ItemType.UNSUPPORT
      watermark.value = null
      externalOpener.value = []
      videoSuggestionInfo.value = false
    },
    // Visibility and enabling follow the new settings at once, but `externalOpener` keeps what
    // `setItem` worked out.
    setTypeDefaultActions(states: ActionStates): void {
      defaultActions.value = { ...states }
    },
    enableAction,
    disableAllAction(): void {
      actionEnabled.value = {}
    },
  }
})
