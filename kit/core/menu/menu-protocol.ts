import type { AlignResult } from '../align/align-manager.ts'
import type { AlignmentRecord } from '../align/use-align.ts'
import type { ComponentInstance } from '../events/component-instance.ts'

/** Above windows, and below what the popup manager stacks. */
export const menuZIndex = 15_000

/** A menu is as wide as so many px, or as its entries need. */
export function isMenuWidth(width: unknown): width is number | 'auto' {
  return typeof width === 'number' || width === 'auto'
}

/** Whether to do something, or a function that is asked each time. */
export type Decision = boolean | (() => boolean)

/** What a menu asks of each of its entries. */
export interface MenuEntry extends ComponentInstance {
  readonly activatable: boolean
  activate(): void
  deactivate(): void
  setSelected?(selected: boolean): void
  /** for entries that open a menu of their own */
  readonly hasChildMenu?: boolean
  openChildMenuWithFocus?(): unknown
  readonly type?: string
  readonly icon?: unknown
  readonly closeOnSelect?: Decision
  readonly focusTriggerWhenClosed?: boolean | (() => void)
}

/** What a child menu asks of the entry that has opened it. */
export interface ParentEntry extends ComponentInstance {
  tryCloseMenu(): void
}

/** What the entry asks of the menu that it stands in, and of the one that it has opened. */
export interface MenuInstance extends ComponentInstance {
  readonly isRoot: boolean
  canClose(): boolean
  tryCloseMenu(): void
  closeMenu(entry?: MenuEntry): Promise<void>
  tryConstrain(result: AlignResult | undefined): unknown
  getDefaultAlignment(): AlignmentRecord | undefined
}
