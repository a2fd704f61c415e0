import type { Node } from './node.ts'

/** Shorter lists are summed up as fast as looked up. */
const minIndexed = 16

const offsetsByList = new WeakMap<readonly Node[], Uint32Array>()

/** Where each child starts, and at the end the size of all; nothing for a short list. */
function offsetsOf(children: readonly Node[]): Uint32Array | undefined {
  if (children.length <= minIndexed) return undefined
  const known = offsetsByList.get(children)
  if (known) return known

  const offsets = new Uint32Array(children.length + 1)
  let offset = 0
  for (let i = 0; i < children.length; i++) {
    offsets[i] = offset
    offset += children[i]!.nodeSize
  }
  offsets[children.length] = offset
  offsetsByList.set(children, offsets)
  return offsets
}

/** The start of the child at the index; the whole size for the child count. */
export function offsetOfChild(children: readonly Node[], index: number): number {
  const offsets = offsetsOf(children)
  if (offsets) return offsets[index]!
  let offset = 0
  for (let i = 0; i < index; i++) offset += children[i]!.nodeSize
  return offset
}

export interface ChildPlace {
  index: number
  offset: number
}

/** One record for all answers, overwritten by the next: read both fields at once. */
const place: ChildPlace = { index: 0, offset: 0 }

function placeAt(index: number, offset: number): Readonly<ChildPlace> {
  place.index = index
  place.offset = offset
  return place
}

/**
 * The child that contains the offset or starts there. Inside a child, a bias of 0 or more gives the next
 * one instead. The offset must lie within the content.
 */
export function findChild(
  children: readonly Node[],
  offset: number,
  bias: number,
): Readonly<ChildPlace> {
  const offsets = offsetsOf(children)
  if (offsets) {
    const index = lastStartingBefore(offsets, offset)
    const start = offsets[index]!
    if (start === offset || bias < 0) return placeAt(index, start)
    return placeAt(index + 1, offsets[index + 1]!)
  }

  let start = 0
  for (let i = 0; i < children.length; i++) {
    const end = start + children[i]!.nodeSize
    if (end > offset) {
      return start === offset || bias < 0 ? placeAt(i, start) : placeAt(i + 1, end)
    }
    start = end
  }
  return placeAt(children.length, start)
}

/**
 * The last place whose start is at or before the offset. No child is empty, so starts only rise. A loop of its own takes
 * half the time of `partitionPoint`, and every position that is resolved asks for it.
 */
function lastStartingBefore(offsets: Uint32Array, offset: number): number {
  let low = 0
  let high = offsets.length - 1
  while (low < high) {
    const middle = (low + high + 1) >> 1
    if (offsets[middle]! <= offset) low = middle
    else high = middle - 1
  }
  return low
}
