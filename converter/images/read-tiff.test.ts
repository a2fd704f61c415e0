/*
 * Builds small TIFF files from numbered fields and raw pixel data, sound or damaged, and checks
 * either the colours that come out or that `readTiff` refuses the page.
 */
import { expect, it } from 'vitest'
import { readTiff } from './read-tiff.ts'
import { colorsAt } from './testing/color-at.ts'
import { imageUrl } from './testing/image-url.ts'
import { makeTiff } from './testing/make-tiff.ts'

/** CMYK, stored as it is */
const inks = { 256: 1, 257: 1, 259: 1, 262: 5, 277: 4 }

// In the 16-bit case the second byte of each pair counts: 0, 0xff, 0xff and 0 are the inks of the
// 8-bit case again.
it.each([
  [8, [0, 255, 255, 0]],
  [16, [0x34, 0, 0x12, 0xff, 0x34, 0xff, 0, 0]],
])('shows inks of %d bits', async (depth, pixels) => {
  const url = await imageUrl(makeTiff({ ...inks, 258: depth }, Uint8Array.from(pixels)), 'a.tiff')
  expect(await colorsAt(url!, [[0.5, 0.5]])).toEqual(['255 0 0'])
})

it.each([
  ['larger than the memory', 40_000, 40_000],
  ['of no size', 0, 0],
  ['that the file lacks', 1, 1],
])('reads no tiles %s', async (_, width, height) => {
  // One tile of 40,000 by 40,000 bytes exceeds `mostUnpacked`, a tile size of 0 makes the count
  // infinite, and tiles of 1 by 1 would have to be 81 where the page names one.
  const page = { 256: 9, 257: 9, 258: 8, 259: 1, 262: 1, 277: 1 }
  const tiles = { 322: width, 323: height, 324: 8, 325: 1 }
  expect(await readTiff(makeTiff({ ...page, ...tiles }, new Uint8Array(1)))).toBeUndefined()
})

const bytesOf = (bits: string) =>
  Uint8Array.from(bits.match(/.{1,8}/g)!, byte => Number.parseInt(byte.padEnd(8, '0'), 2))

/** The codes of an LZW strip, each with its number of bits */
const packed = (codes: readonly (readonly [code: number, bits: number])[]) =>
  bytesOf(codes.map(([code, bits]) => code.toString(2).padStart(bits, '0')).join(''))

const clear = [256, 9] as const

// Widths equal the unpacked length: 65, 258 and 259 stand for one, two and three points, 6 in all.
// In the last case 259 comes while 258 is still the next free entry, so the second point stays 0.
it.each([
  ['repeats', packed([clear, [65, 9], [258, 9], [259, 9], [257, 9]]), 6, 65],
  [
    'more texts than its table holds',
    packed([
      clear,
      ...Array<[number, number]>(254).fill([65, 9]),
      ...Array<[number, number]>(512).fill([65, 10]),
      ...Array<[number, number]>(1024).fill([65, 11]),
      ...Array<[number, number]>(4000).fill([65, 12]),
    ]),
    5790,
    65,
  ],
  ['a text that names itself', packed([clear, [65, 9], [259, 9], [65, 9], [259, 9]]), 2, 0],
])('reads a packed picture with %s', async (_, strip, width, last) => {
  const page = { 256: width, 257: 1, 258: 8, 259: 5, 262: 1, 277: 1 }
  const url = await imageUrl(makeTiff(page, strip), 'a.tiff')
  const places = [0.25, 0.999].map(x => [x, 0.5] as const)
  expect(await colorsAt(url!, places)).toEqual(['65 65 65', `${last} ${last} ${last}`])
})

/** Two white points, three black ones and three white ones, and the mark before a row */
const row = '0111101000'
const mark = '000000000001'
const damage = '0'.repeat(800_000)

// The long run of zeros must neither hang the reader nor spoil the rows before it. Among marked
// rows, the 1 that ends the run completes a new mark, so the third row is read again. In the last
// case the black points 2 to 4 of the first row shrink by one on either side, which leaves point
// 3.
it.each([
  ['plain rows', 2, `${row}000000${row}000000${damage}`, ['..###...', '..###...', '........']],
  [
    'marked rows, of which one is damaged',
    3,
    `${mark}${row}${mark}0111${damage}1${row}`,
    ['..###...', '........', '..###...'],
  ],
  [
    'rows that go by the one above',
    4,
    `0010111101011010101${damage}`,
    ['..###...', '...#....', '........'],
  ],
])('reads a fax with %s', async (_, packing, bits, rows) => {
  const page = { 256: 8, 257: 3, 258: 1, 259: packing, 262: 0, 277: 1 }
  const url = await imageUrl(makeTiff(page, bytesOf(bits)), 'a.tiff')
  const points = rows.flatMap((text, y) =>
    Array.from(text, (point, x) => ({ point, at: [(x + 0.5) / 8, (y + 0.5) / 3] as const })),
  )
  const colors = await colorsAt(
    url!,
    points.map(({ at }) => at),
  )
  // `parseInt` stops at the first space, so the red part alone decides between dark and light.
  expect(colors.map(color => (Number.parseInt(color, 10) < 128 ? '#' : '.')).join('')).toBe(
    rows.join(''),
  )
})
