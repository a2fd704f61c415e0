import type { Slots } from 'vue'

interface WithSlots {
  readonly $slots: Slots
}

export function getSlots(component: WithSlots): Slots {
  return component.$slots
}

export function hasSlot(component: WithSlots, name: string): boolean {
  return Boolean(component.$slots[name])
}

export interface PrefixedSlot {
  /** without the prefix */
  readonly name: string
  /** the slot's own name, with the prefix */
  readonly exposeName: string
}

/** The slots whose names begin with `prefix`, in their order. */
export function getPrefixSlots(prefix: string, component: WithSlots): PrefixedSlot[] {
  return Object.keys(component.$slots)
    .filter(name => name.startsWith(prefix))
    .map(exposeName => ({ name: exposeName.slice(prefix.length), exposeName }))
}

/** The same slots under their names without the prefix, to be handed on to an inner component */
export function slotsWithoutPrefix(prefix: string, component: WithSlots): Slots {
  const found = getPrefixSlots(prefix, component)
  return Object.fromEntries(
    found.map(({ name, exposeName }) => [name, component.$slots[exposeName]]),
  )
}
