import { type ComponentInternalInstance, camelize, toHandlerKey } from 'vue'
import { __DEV__ } from '../build.ts'
import type { ComponentInstance } from './component-instance.ts'

/*
 * Events on any component instance, subscribed from code instead of a template. An instance's
 * subscriptions go away with it.
 */

// Handlers are written for the arguments of their own event, which nothing here can check.
// biome-ignore lint/suspicious/noExplicitAny: see above
export type EventHandler = (...args: any[]) => void

/** One per call of `$on`: the same handler may be subscribed several times. */
interface Subscription {
  readonly handler: EventHandler
}

/** The lists are replaced, never changed: handlers may subscribe and unsubscribe during an event. */
type Emitter = Map<string, readonly Subscription[]>

const emitters = new WeakMap<ComponentInternalInstance, Emitter>()
// To look at subscriptions in the browser's console
if (__DEV__) Object.assign(globalThis, { OVC_EVENTS_REGISTRY_MAP: emitters })

/** Reaches the subscribed handlers first, then the listeners of the template. */
export function $emit(component: ComponentInstance, event: string, ...args: unknown[]): void {
  for (const { handler } of emitters.get(component.$)?.get(event) ?? []) handler(...args)
  component.$.emit(event, ...args)
}

/** As `$emit`, but also reaches the template's listeners of a component that is unmounted already. */
export function $emitEvenUnmounted(
  component: ComponentInstance,
  event: string,
  ...args: unknown[]
): void {
  $emit(component, event, ...args)
  const { isUnmounted, vnode } = component.$
  if (!isUnmounted) return
  const listeners: unknown = vnode.props?.[toHandlerKey(camelize(event))]
  for (const listener of [listeners].flat()) {
    if (typeof listener === 'function') listener(...args)
  }
}

/** The function that it gives ends exactly this subscription. */
export function $on(
  component: ComponentInstance,
  event: string,
  handler: EventHandler,
): () => void {
  const emitter = emitterOf(component)
  const subscription = { handler }
  emitter.set(event, [...(emitter.get(event) ?? []), subscription])
  return () => {
    const rest = emitter.get(event)?.filter(other => other !== subscription)
    if (rest) emitter.set(event, rest)
  }
}

/** Ends the earliest subscription of the handler; without one, all of the event. */
export function $off(component: ComponentInstance, event: string, handler?: EventHandler): void {
  const emitter = emitters.get(component.$)
  const subscriptions = emitter?.get(event)
  if (!emitter || !subscriptions) return
  const earliest = subscriptions.find(other => other.handler === handler)
  emitter.set(event, handler ? subscriptions.filter(other => other !== earliest) : [])
}

function emitterOf({ $: instance }: ComponentInstance): Emitter {
  const known = emitters.get(instance)
  if (known) return known
  const emitter: Emitter = new Map()
  emitters.set(instance, emitter)
  return emitter
}
