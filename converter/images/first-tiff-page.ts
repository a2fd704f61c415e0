/** Bytes of a value, by its type */
const valueSizes = [1, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8]

/**
 * A copy in which the first page is the last one, and no field has more values than there is room for: the library reads
 * them all, and pages may go in circles.
 */
export function firstPageOf(bytes: Uint8Array): Uint8Array<ArrayBuffer> {
  const copy = bytes.slice()
  const view = new DataView(copy.buffer)
  const isLittleEndian = bytes[0] === 0x49
  const page = view.getUint32(4, isLittleEndian)
  const next = page + 2 + 12 * view.getUint16(page, isLittleEndian)
  for (let at = page + 2; at < next && at + 12 <= copy.length; at += 12) {
    const size = valueSizes[view.getUint16(at + 2, isLittleEndian)] ?? 1
    const count = view.getUint32(at + 4, isLittleEndian)
    // Few values stand in place of their address.
    if (count * size <= 4) continue
    const room = Math.max(0, copy.length - view.getUint32(at + 8, isLittleEndian))
    view.setUint32(at + 4, Math.min(count, Math.floor(room / size)), isLittleEndian)
  }
  if (next + 4 <= copy.length) view.setUint32(next, 0)
  return copy
}
