import { type ComponentInternalInstance, defineComponent } from 'vue'
import { getComponentName } from '../component-name.ts'
import { walkChildren } from './children.ts'
import type { ComponentInstance } from './component-instance.ts'
import { $emit } from './registry.ts'

/** Passes the components whose member `key` is exactly `value`. */
export interface ComponentFilter {
  readonly key: string
  readonly value: unknown
}

/**
 * Sends an event to the nearest ancestor of this name that passes the filter. Nothing above a
 * component named `boundaryName`, nor that component, receives it. A list gives the event's
 * arguments one by one; anything else is its only argument.
 */
export function dispatch(
  this: ComponentInstance,
  componentName: string,
  event: string,
  args?: unknown,
  filter?: ComponentFilter | null,
  boundaryName?: string,
): void {
  // Only a root component, with nothing above it, may receive its own event.
  let current: ComponentInternalInstance | null = this.$.parent ?? this.$
  for (; current; current = current.parent) {
    const name = getComponentName(current.type)
    if (boundaryName && name === boundaryName) return
    if (name !== componentName || !passes(current, filter)) continue
    $emit({ $: current }, event, ...argumentList(args))
    return
  }
}

/** Sends an event to every component of this name below this one. */
export function broadcast(
  this: ComponentInstance,
  componentName: string,
  event: string,
  args?: unknown,
): void {
  // Collected first: a handler may change what is rendered.
  const receivers = [...walkChildren(this)].filter(
    child => getComponentName(child.$.type) === componentName,
  )
  for (const receiver of receivers) $emit(receiver, event, ...argumentList(args))
}

export const emitter = defineComponent({ methods: { dispatch, broadcast } })

function passes(instance: ComponentInternalInstance, filter?: ComponentFilter | null): boolean {
  return !filter || Reflect.get(instance.proxy ?? {}, filter.key) === filter.value
}

function argumentList(args: unknown): readonly unknown[] {
  return Array.isArray(args) ? args : [args]
}
