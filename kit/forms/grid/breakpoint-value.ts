import { isRecord } from '#common/is-record.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import type { BreakpointValues } from '#kit/services/breakpoint/breakpoints.ts'

/** A value for every width, or one per breakpoint. */
export type Responsive<T> = T | BreakpointValues<T>

/**
 * The value that holds at the viewport's width. Asking makes the component follow that width. Undefined where no
 * breakpoint's value fits, and in apps that have no breakpoints.
 */
export function valueAtWidth<T>(
  component: ComponentInstance,
  value: Responsive<T> | undefined,
): T | undefined {
  if (!isRecord(value)) return value as T | undefined
  const values = value as BreakpointValues<T>
  return findBreakpointManager(getAppProperties(component), component)?.getSuitableValue(values)
}
