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
  readonly exposeName: string
}

/** The slots whose names begin with `prefix`, in their order. */
export function getPrefixSlots(prefix: string, component: WithSlots): PrefixedSlot[] {
  return Object.keys(component.$slots ?? {})
    .filter(name => name.startsWith(prefix))
    .map(exposeName => ({ name: exposeName.slice(prefix.length), exposeName }))
}
