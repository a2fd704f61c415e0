import { viewOf } from '#common/view-of.ts'

/** Headers tell their kind by their length. This one has numbers of two bytes, and colours of three. */
export const shortHeader = 12
export const usualHeader = 40
/** three numbers behind the usual header that say which bits of a point are red, green and blue */
const masksLength = 12
/** the way of storing points that has these three numbers */
export const bitFields = 3
const mostColors = 256

/** Bytes before the pixels of a bitmap: its header, with the list of its colours. */
export function headerLength(info: Uint8Array): number {
  const view = viewOf(info)
  const size = view.getUint32(0, true)
  if (size === shortHeader) {
    const depth = view.getUint16(10, true)
    return shortHeader + (depth <= 8 ? 3 << depth : 0)
  }
  const depth = view.getUint16(14, true)
  const hasMasks = size === usualHeader && view.getUint32(16, true) === bitFields
  const colorCount = view.getUint32(32, true) || (depth <= 8 ? 1 << depth : 0)
  return size + (hasMasks ? masksLength : 0) + Math.min(colorCount, mostColors) * 4
}
