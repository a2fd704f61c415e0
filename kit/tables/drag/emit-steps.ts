import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { $emit } from '#kit/core/events/registry.ts'

/** Callbacks for the options of a drag source or a zone, each of which emits the event of its name */
export function emitSteps<Callback extends string>(
  component: ComponentInstance,
  events: Readonly<Record<Callback, string>>,
): Record<Callback, (...values: unknown[]) => void> {
  const callbacks = Object.entries<string>(events).map(([callback, event]) => [
    callback,
    (...values: unknown[]) => {
      $emit(component, event, ...values)
    },
  ])
  return Object.fromEntries(callbacks)
}
