/** Two bytes a number, the highest first */
const shorts = (...values: number[]): number[] =>
  values.flatMap(value => [(value >> 8) & 255, value & 255])
const longs = (...values: number[]): number[] =>
  values.flatMap(value => shorts(value >>> 16, value & 0xffff))

/** A TrueType font of one letter, "a": a box that is `width` wide, in 1/1000 of the font's size. */
export function tinyFont(width: number): Uint8Array {
  const box = shorts(1, 0, 0, width, 500, 3, 0).concat(
    [1, 1, 1, 1],
    shorts(0, width, 0, -width, 0, 0, 500, 0),
  )
  const name = Array.from('Tiny', letter => letter.charCodeAt(0)).flatMap(code => shorts(code))
  const names = [1, 2, 4, 6]
  const tables: Record<string, number[]> = {
    'OS/2': shorts(4, width, 400, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0).concat(
      Array(10).fill(0),
      longs(1, 0, 0, 0, 0),
      shorts(0x40, 97, 97, 800, -200, 0, 800, 200),
      longs(1, 0),
      shorts(500, 500, 0, 32, 1),
    ),
    cmap: shorts(0, 1, 3, 1).concat(
      longs(12),
      shorts(4, 32, 0, 4, 4, 1, 0, 97, 0xffff, 0, 97, 0xffff, 1 - 97, 1, 0, 0),
    ),
    glyf: box,
    head: longs(0x10000, 0x10000, 0, 0x5f0f3cf5).concat(
      shorts(0, 1000),
      longs(0, 0, 0, 0),
      shorts(0, 0, width, 500, 0, 8, 2, 0, 0),
    ),
    hhea: longs(0x10000).concat(
      shorts(800, -200, 0, width, 0, 0, width, 1, 0, 0, 0, 0, 0, 0, 0, 2),
    ),
    hmtx: shorts(width, 0, width, 0),
    loca: shorts(0, 0, box.length / 2),
    maxp: longs(0x10000).concat(shorts(2, 4, 1, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0)),
    name: shorts(0, names.length, 6 + 12 * names.length).concat(
      names.flatMap(id => shorts(3, 1, 0x409, id, name.length, 0)),
      name,
    ),
    post: longs(0x30000, 0, 0, 0, 0, 0, 0, 0),
  }
  const entries = Object.entries(tables)
  const head = longs(0x10000).concat(shorts(entries.length, 128, 3, 32))
  const content: number[] = []
  const start = head.length + 16 * entries.length
  for (const [tag, table] of entries) {
    const padded = [...table, ...Array(-table.length & 3).fill(0)]
    let sum = 0
    for (let at = 0; at < padded.length; at += 4) {
      sum += ((padded[at]! << 24) | (padded[at + 1]! << 16) | (padded[at + 2]! << 8)) >>> 0
      sum += padded[at + 3]!
    }
    head.push(...Array.from(tag, letter => letter.charCodeAt(0)))
    head.push(...longs(sum >>> 0, start + content.length, table.length))
    content.push(...padded)
  }
  return Uint8Array.from([...head, ...content])
}
