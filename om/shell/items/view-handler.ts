/*
 * The contract between the shell and the module of a file type: `createViewHandler` loads the
 * class, constructs it with the view, and the shell then works through these methods alone.
 */
import type { Size } from '#common/size.ts'
import type { KeyMap } from '#om/framework/input/key-map.ts'
import type { ExternalOpener } from '../types/item-config.ts'
import type { ItemType } from '../types/item-type.ts'
import type { ViewContext } from '../viewer/view-context.ts'
import type { BaseItem } from './base-item.ts'

/** Shows the items of one type, one at a time, and carries out what the user asks of them. */
export interface ViewHandler {
  activate(item: BaseItem): void
  deactivate(): void
  getActiveItem(): BaseItem | null
  getHotkeyMap(): KeyMap
  getKeyUpMap(): KeyMap
  onResize(size: Size, oldSize: Size): void
  print(): Promise<boolean>
  download(): Promise<boolean>
  share(): Promise<boolean>
  edit(): Promise<boolean>
  openTab(): Promise<boolean>
  execCustomAction(name: string): Promise<boolean>
  openExternal(opener: ExternalOpener): Promise<boolean>
  updateInfo(): Promise<boolean>
  /**
   * The results of the search methods are unknown, so callers can't build on them.
   */
  search(query?: string): unknown
  searchPrev(): unknown
  searchNext(): unknown
}

/**
 * Describes the class itself, so `itemType` is a static member, readable without an instance.
 */
export interface ViewHandlerClass {
  new (view: ViewContext): ViewHandler
  readonly itemType: ItemType
}
