import type { ComponentInstance } from '../events/component-instance.ts'

/** What a menu asks of the component that has opened it. */
export interface MenuTrigger {
  closeDropdown?(): void
  focusTrigger?(): void
  register?(menu: ComponentInstance): void
  unregister?(menu: ComponentInstance): void
}

/** The key under which a component provides itself, a `MenuTrigger`, to what it has opened */
export const triggerActionKey = 'trigger-action'
