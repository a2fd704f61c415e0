import { BinaryView } from '../container/binary-view.ts'

/** Bytes before a list of points, colours and the like: the count, the count there is room for, and the size of an entry. */
export const listHeadSize = 6
export const longestList = 0xffff
/** Stands for the size of an entry that is a pair of numbers of two bytes each. */
export const shortPairs = 0xfff0

/** `width` is how many bytes each number takes. */
export function makeList(
  entries: readonly (readonly number[])[],
  width: 2 | 4,
  perEntry = entries[0]?.length ?? 0,
): BinaryView {
  const count = Math.min(entries.length, longestList)
  const size = perEntry * width
  const view = new DataView(new ArrayBuffer(listHeadSize + count * size))
  view.setUint16(0, count, true)
  view.setUint16(2, count, true)
  view.setUint16(4, size, true)
  for (let index = 0; index < count; index++) {
    for (let part = 0; part < perEntry; part++) {
      const at = listHeadSize + index * size + part * width
      const value = entries[index]![part] ?? 0
      if (width === 2) view.setInt16(at, value, true)
      else view.setInt32(at, value, true)
    }
  }
  return new BinaryView(new Uint8Array(view.buffer))
}
