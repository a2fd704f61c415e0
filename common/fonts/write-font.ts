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
/** of lower-case and capital letters, as far as the font says */
const letterHeight = 500

/** A TrueType font with these glyphs for one letter after the other, from `first` on. */
export function writeFont(first: number, glyphs: readonly Glyph[]): Uint8Array<ArrayBuffer> {
  const last = first + glyphs.length - 1
  const drawn = glyphs.map(writeGlyph)
  const widest = Math.max(...glyphs.map(({ width }) => width))
  // The first glyph is that of missing letters: nothing.
  const places = [0, 0]
  for (const glyph of drawn) places.push(places.at(-1)! + glyph.length)
  const name = Array.from('Own', letter => letter.charCodeAt(0)).flatMap(code => shorts(code))
  // Of the family, the style, the whole font, and for printers
  const names = [1, 2, 4, 6]
  const tables: Record<string, number[]> = {
    'OS/2': [
      // Version 4, of usual weight (400) and width (5); indexes and lines through letters are left to programs.
      ...shorts(4, widest, 400, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
      // Nothing of the kind of its letters; the first range of Unicode; no vendor
      ...Array<number>(10).fill(0),
      ...longs(1, 0, 0, 0, 0),
      // Neither bold nor italic
      ...shorts(0x40, first, last, ascent, -descent, 0, ascent, descent),
      // The first character set; words end at the space (32).
      ...longs(1, 0),
      ...shorts(letterHeight, letterHeight, 0, 32, 1),
    ],
    cmap: [
      // One table, for Unicode (3, 1), which begins after these 12 bytes
      ...shorts(0, 1, 3, 1),
      ...longs(12),
      // In format 4, 32 bytes long, with two rows of letters: the font's own and the end mark that each table has.
      ...shorts(4, 32, 0, 4, 4, 1, 0),
      ...shorts(last, 0xffff, 0, first, 0xffff, 1 - first, 1, 0, 0),
    ],
    glyf: drawn.flat(),
    head: [
      // Version 1 of the format and of the font, no sum of all bytes, the sign of the format
      ...longs(0x10000, 0x10000, 0, 0x5f0f3cf5),
      // 1000 units; no dates
      ...shorts(0, 1000),
      ...longs(0, 0, 0, 0),
      // The box around all glyphs; readable from 8 px on; places in `loca` have four bytes.
      ...shorts(0, -descent, widest, ascent, 0, 8, 2, 1, 0),
    ],
    // The cursor stands upright (1, 0), and each glyph has a width.
    hhea: longs(0x10000).concat(
      shorts(ascent, -descent, 0, widest, 0, 0, widest, 1, 0, 0, 0, 0, 0, 0, 0, glyphs.length + 1),
    ),
    hmtx: [...shorts(widest, 0), ...glyphs.flatMap(glyph => shorts(glyph.width, leftOf(glyph)))],
    loca: longs(...places),
    // What a program has to make room for: 1000 points and 100 outlines are more than any glyph has.
    maxp: longs(0x10000).concat(
      shorts(glyphs.length + 1, 1000, 100, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0),
    ),
    // Each for Unicode (3, 1) in English (0x409); all are the same letters.
    name: shorts(0, names.length, 6 + 12 * names.length).concat(
      names.flatMap(id => shorts(3, 1, 0x409, id, name.length, 0)),
      name,
    ),
    // Version 3: glyphs have no names.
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
  // What follows the number of tables helps to search ten of them by halves.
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
