import type { WindowPlace } from '../window/placed-window.ts'

/**
 * What a host desktop remembers of an application's window. Records that the host itself has written
 * have `pageX` and `pageY` instead of `left` and `top`. A 0 stands for a number that isn't known.
 */
export interface RestoreRecord extends Partial<WindowPlace> {
  readonly pageX?: number
  readonly pageY?: number
  readonly maximized?: boolean
  readonly fromRestore?: boolean
}

/** The user setting of an application that holds its record */
export const restoreKey = 'restoreSizePos'

interface ChangedParts {
  /** since the last record */
  readonly isMoved: boolean
  readonly isResized: boolean
}

/**
 * The next record. A size that the person hasn't changed stays as it was stored, since the window may only
 * have been fitted to a smaller screen. So does a place that the host has written (`pageX`, `pageY`); one
 * that the kit has written gives way to where the window is now.
 */
export function nextRecord(
  place: WindowPlace,
  maximized: boolean,
  stored: RestoreRecord | undefined,
  { isMoved, isResized }: ChangedParts,
): RestoreRecord {
  const kept: { left?: number; top?: number; width?: number; height?: number } = {}
  if (stored && !isMoved) {
    if (stored.pageX) kept.left = stored.pageX
    if (stored.pageY) kept.top = stored.pageY
  }
  if (stored && !isResized) {
    if (stored.width) kept.width = stored.width
    if (stored.height) kept.height = stored.height
  }
  return { ...place, ...kept, fromRestore: true, maximized }
}
