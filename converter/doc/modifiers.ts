import type { BinaryView } from '../container/binary-view.ts'
import { paragraphCodes, rowCodes } from './modifier-codes.ts'

/**
 * Formats are lists of modifiers: what a text, a paragraph, a table row or a section has that is unlike
 * the usual one. Each is a code and its value, whose length the code tells.
 */
export type ModifierReader<Draft> = (draft: Draft, value: BinaryView) => void

/** bytes of the value, by the code's three highest bits; undefined where the length stands before it */
const valueSizes = [1, 1, 2, 4, 2, 2, undefined, 3]

/** bytes of a tab stop that goes: its place, and how far around it others go, too */
export const removedStopSize = 4
/** bytes of a new tab stop: its place and kind */
const addedStopSize = 3

/** A list that is cut short ends there. */
export function forEachModifier(
  list: BinaryView,
  take: (code: number, value: BinaryView) => void,
): void {
  for (let at = 0; at + 3 <= list.length; ) {
    const code = list.u16(at)
    at += 2
    let size = valueSizes[code >> 13]
    if (size === undefined && code === rowCodes.cells) {
      if (at + 2 > list.length) return
      // The length counts one byte more than there are.
      size = Math.max(0, list.u16(at) - 1)
      at += 2
    } else if (size === undefined) {
      size = list.u8(at++)
      if (code === paragraphCodes.tabChange && size === 255) size = tabChangeSize(list, at)
    }
    if (at + size > list.length) return
    take(code, list.part(at, size))
    at += size
  }
}

/** Reads the modifiers that `readers` knows. One whose value is cut short changes nothing more. */
export function applyModifiers<Draft>(
  lists: readonly BinaryView[],
  readers: ReadonlyMap<number, ModifierReader<Draft>>,
  draft: Draft,
): void {
  for (const list of lists) {
    forEachModifier(list, (code, value) => unlessCut(() => readers.get(code)?.(draft, value)))
  }
}

/** Undefined where `read` asks for more than a value has. The modifiers after it still count. */
export function unlessCut<Result>(read: () => Result): Result | undefined {
  try {
    return read()
  } catch (error) {
    if (error instanceof RangeError) return undefined
    throw error
  }
}

/** Many tab stops are longer than their length can tell. */
function tabChangeSize(list: BinaryView, at: number): number {
  if (at >= list.length) return 0
  const added = at + 1 + list.u8(at) * removedStopSize
  return added < list.length ? added + 1 + list.u8(added) * addedStopSize - at : 0
}
