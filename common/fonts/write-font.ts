/** Lengths are in 1/1000 of the font's size, from the baseline up. */
export interface Glyph {
  readonly width: number
  readonly outlines: readonly Outline[]
}

/** Closed, and filled to its right. */
export type Outline = readonly OutlinePoint[]

export interface OutlinePoint {
  readonly x: number
  readonly y: number
  /** The line only bends towards it. */
  readonly isBend?: boolean
}

/** Two bytes a number, the highest first */
const shorts = (...values: number[]): number[] =>
  values.flatMap(value => [(value >> 8) & 255, value & 255])
const longs = (...values: number[]): number[] =>
  values.flatMap(value => shorts(value >>> 16, value & 0xffff))

const ascent = 800
const descent = 200

/** A TrueType font with these glyphs for one letter after the other, from `first` on. */
export function writeFont(first: number, glyphs: readonly Glyph[]): Uint8Array<ArrayBuffer> {
  const last = first + glyphs.length - 1
  const drawn = glyphs.map(writeGlyph)
  const widest = Math.max(...glyphs.map(({ width }) => width))
  // The first glyph is that of missing letters: nothing.
  const places = [0, 0]
  for (const glyph of drawn) places.push(places.at(-1)! + glyph.length)
  const name = Array.from('Own', letter => letter.charCodeAt(0)).flatMap(code => shorts(code))
  const names = [1, 2, 4, 6]
  const tables: Record<string, number[]> = {
    'OS/2': shorts(4, widest, 400, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0).concat(
      Array(10).fill(0),
      longs(1, 0, 0, 0, 0),
      shorts(0x40, first, last, ascent, -descent, 0, ascent, descent),
      longs(1, 0),
      shorts(500, 500, 0, 32, 1),
    ),
    cmap: shorts(0, 1, 3, 1).concat(
      longs(12),
      shorts(4, 32, 0, 4, 4, 1, 0, last, 0xffff, 0, first, 0xffff, 1 - first, 1, 0, 0),
    ),
    glyf: drawn.flat(),
    head: longs(0x10000, 0x10000, 0, 0x5f0f3cf5).concat(
      shorts(0, 1000),
      longs(0, 0, 0, 0),
      shorts(0, -descent, widest, ascent, 0, 8, 2, 1, 0),
    ),
    hhea: longs(0x10000).concat(
      shorts(ascent, -descent, 0, widest, 0, 0, widest, 1, 0, 0, 0, 0, 0, 0, 0, glyphs.length + 1),
    ),
    hmtx: [...shorts(widest, 0), ...glyphs.flatMap(glyph => shorts(glyph.width, leftOf(glyph)))],
    loca: longs(...places),
    maxp: longs(0x10000).concat(
      shorts(glyphs.length + 1, 1000, 100, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0),
    ),
    name: shorts(0, names.length, 6 + 12 * names.length).concat(
      names.flatMap(id => shorts(3, 1, 0x409, id, name.length, 0)),
      name,
    ),
    post: longs(0x30000, 0, 0, 0, 0, 0, 0, 0),
  }
  return joinTables(tables)
}

const leftOf = ({ outlines }: Glyph): number =>
  Math.round(Math.min(...outlines.flat().map(({ x }) => x)))

function writeGlyph({ outlines }: Glyph): number[] {
  const points = outlines.flat()
  const [xs, ys] = [points.map(({ x }) => Math.round(x)), points.map(({ y }) => Math.round(y))]
  const steps = (places: readonly number[]) =>
    places.flatMap((place, at) => shorts(place - (places[at - 1] ?? 0)))
  let end = -1
  const ends = outlines.flatMap(outline => {
    end += outline.length
    return shorts(end)
  })
  const box = [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)]
  // Outlines may lie over each other.
  const flags = points.map(({ isBend }, at) => (isBend ? 0 : 1) | (at === 0 ? 0x40 : 0))
  const glyph = [...shorts(outlines.length, ...box), ...ends, 0, 0, ...flags, ...steps(xs)]
  glyph.push(...steps(ys))
  return [...glyph, ...Array(-glyph.length & 3).fill(0)]
}

function joinTables(tables: Readonly<Record<string, readonly number[]>>): Uint8Array<ArrayBuffer> {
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
