import { remind } from '#kit/core/console.ts'
import type { ManagedWindow, WindowRecord } from './managed-window.ts'

/**
 * Which of two windows lies higher: a positive number for `a`, a negative one for `b`, 0 for neither,
 * so that a stable sort keeps their order.
 */
export function compareWindows(
  a: WindowRecord,
  b: WindowRecord,
  records: ReadonlyMap<string, WindowRecord>,
): number {
  const [topA, topB] = [topOf(a, records), topOf(b, records)]
  if (!topA || !topB) return Number(Boolean(topA)) - Number(Boolean(topB))
  return (
    compareFlags(b, a, window => window.isAlwaysOnBottom?.()) ||
    compareFlags(a, b, window => window.isAlwaysOnTop?.()) ||
    (topA === topB
      ? compareInGroup(a, b)
      : lastAccessOf(topA.component, records) - lastAccessOf(topB.component, records))
  )
}

/** The record of the window that a group of windows belongs to */
function topOf(
  record: WindowRecord,
  records: ReadonlyMap<string, WindowRecord>,
): WindowRecord | undefined {
  const top = record.component.getTopWin?.() ?? record.component
  const found = records.get(top.id)
  if (!found) {
    const text = `win ${record.id} is a zombie window, parent window ${top.id} has been destroyed`
    remind(text, record.component)
  }
  return found
}

/**
 * When the window was last used, or a modal one above it. Only windows of a host list these; using one of
 * the kit's counts for those below it at once.
 */
export function lastAccessOf(
  window: ManagedWindow,
  records: ReadonlyMap<string, WindowRecord>,
): number {
  const group = [window, ...(window.modalWin ?? [])]
  return Math.max(...group.map(({ id }) => records.get(id)?.lastAccess ?? 0))
}

function compareInGroup(a: WindowRecord, b: WindowRecord): number {
  const isOwnedBy = (window: ManagedWindow, owner: ManagedWindow) =>
    window.hasOwnerWin?.(owner) ?? false
  const [windowA, windowB] = [a.component, b.component]
  const isOverB = isOwnedBy(windowA, windowB)
  const isOverA = isOwnedBy(windowB, windowA)
  if (isOverB && windowA.isModalized?.()) return 1
  if (isOverA && windowB.isModalized?.()) return -1
  if (isOverB && windowA.sinkable) return a.lastClick - b.lastClick || 1
  if (isOverA && windowB.sinkable) return a.lastClick - b.lastClick || -1
  return a.lastAccess - b.lastAccess
}

function compareFlags(
  a: WindowRecord,
  b: WindowRecord,
  test: (window: ManagedWindow) => boolean | undefined,
): number {
  return Number(test(a.component) ?? false) - Number(test(b.component) ?? false)
}
