import mitt, { type Emitter } from 'mitt'
import type { InjectionKey } from 'vue'
import type { Size } from '#common/size.ts'
import type { BaseItem } from '../items/base-item.ts'
import type { SelectorArgument } from '../items/selectors.ts'
import type { ExternalOpener, ItemId } from '../types/item-config.ts'

/** A file that was saved on the user's device. */
export interface DownloadRecord {
  readonly id: ItemId
  readonly filename: string
}

/**
 * What the viewer is asked to do: mostly by the user, as the view's components and keys report it, and sometimes by the
 * handler of a file. `answerViewEvents` has the viewer do it.
 */
export type ViewEvents = {
  resize: { readonly size: Size; readonly oldSize: Size }
  hotkey: KeyboardEvent
  keyup: KeyboardEvent
  copy: ClipboardEvent
  close: undefined
  focus: undefined
  prev: undefined
  next: undefined
  search: undefined
  searchPrev: undefined
  searchNext: undefined
  share: undefined
  edit: undefined
  print: undefined
  download: undefined
  detailedInfo: undefined
  openTab: undefined
  openExternal: ExternalOpener
  /** the action's name */
  customAction: string
  itemdownload: DownloadRecord
  /** the item that is loading is of another type than its name says */
  typefound: BaseItem
  /** opens a nested list, such as the content of an archive */
  pushSelectorStack: SelectorArgument
  /** leaves a nested list; at the outermost level closes the viewer unless the payload is true */
  popSelectorStack: boolean | undefined
}

export type EventBus = Emitter<ViewEvents>

/** Under this key every component of the view finds the bus. */
export const eventBusKey: InjectionKey<EventBus> = Symbol('viewer events')

export const createEventBus = (): EventBus => mitt<ViewEvents>()
