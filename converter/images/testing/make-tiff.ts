/** As `long` numbers, which also hold those that need fewer bytes. */
const long = 4

/** A page of one strip, or of what `fields` say: numbers by the number of their field, which is to be in order. */
export function makeTiff(
  fields: Readonly<Record<number, number>>,
  pixels: Uint8Array,
): Uint8Array<ArrayBuffer> {
  const count = Object.keys(fields).length + 2
  const start = 10 + count * 12 + 4
  const tags = Object.entries({ 273: start, 279: pixels.length, ...fields })
  const bytes = new Uint8Array(start + pixels.length)
  const view = new DataView(bytes.buffer)
  bytes.set([0x49, 0x49, 42, 0, 8, 0, 0, 0, count])
  for (const [index, [tag, value]] of tags.entries()) {
    const place = 10 + index * 12
    view.setUint16(place, Number(tag), true)
    view.setUint16(place + 2, long, true)
    view.setUint32(place + 4, 1, true)
    view.setUint32(place + 8, value, true)
  }
  bytes.set(pixels, start)
  return bytes
}
