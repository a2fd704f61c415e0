import { getAppProperties } from '#kit/core/app-properties.ts'
import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { isObject } from '#kit/core/values.ts'
import type { BreakpointValues } from '#kit/services/breakpoint/breakpoints.ts'

/** A value for every width, or one per breakpoint. */
export type Responsive<T> = T | BreakpointValues<T>

/** The value that holds at the viewport's width. Asking makes the component follow that width. */
export function valueAtWidth<T>(
  component: ComponentInstance,
  value: Responsive<T> | undefined,
): T | undefined {
  if (!isObject(value)) return value as T | undefined
  const values = value as BreakpointValues<T>
  return getAppProperties(component).$breakpointManager?.getSuitableValue(values)
}
