import type { PropType } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { findBreakpointManager } from './breakpoint-manager.ts'

/** Whether a component looks as on a phone: up to a breakpoint of its own, never without one. */
export function isMobileUpTo(
  breakpoint: string | false | undefined,
  component: Parameters<typeof getAppProperties>[0],
): boolean {
  if (!breakpoint) return false
  const manager = findBreakpointManager(getAppProperties(component), component)
  return manager?.lessAndEqThan(breakpoint) ?? false
}

/** The breakpoint that a component has for `isMobileUpTo`; false for none */
export const mobileBreakpointProp = {
  type: [String, Boolean] as PropType<string | false>,
  default: 'xxs',
}
