/*
 * Builds files by hand with little more than the bytes that tell a size, and has `pictureSize`
 * read them. The same kind of bytes then goes through `PictureBudget`, where undefined means that
 * a picture may be shown and a size that it is refused. The last cases give `isLarge` sizes
 * without any file.
 */
import { expect, it } from 'vitest'
import { PictureBudget } from './picture-budget.ts'
import { pictureSize } from './picture-size.ts'
import { isLarge } from './surplus-points.ts'

/**
 * A text gives one byte for each character, so `\x89` stays a single byte, and arrays are taken as
 * they are.
 */
const bytesOf = (...parts: (string | number[])[]) =>
  Uint8Array.from(
    parts.flatMap(part =>
      typeof part === 'string' ? Array.from(part, one => one.charCodeAt(0)) : part,
    ),
  )

/**
 * A frame at 0, 0 that is 300 wide (0x2c + 1 × 256) and 3 high, without colours of its own. Its
 * data is one piece of one byte, then the empty piece that ends it.
 */
const gifFrame = [0x2c, 0, 0, 0, 0, 0x2c, 1, 3, 0, 0, 2, 1, 0, 0]

// All cases come to 300 × 3, by different ways: the GIF says 1 × 1 and grows to its frames, the
// BMP has a height of −3, and the animated WebP stores 299 and 2, each one less than the side.
it.each([
  [
    'PNG',
    bytesOf(
      '\x89PNG\r\n\x1a\n',
      [0, 0, 0, 13],
      'IHDR',
      [0, 0, 1, 44, 0, 0, 0, 3],
      Array(20).fill(0),
    ),
    1,
  ],
  ['JPEG', bytesOf([0xff, 0xd8, 0xff, 0xe0, 0, 4, 0, 0, 0xff, 0xc0, 0, 17, 8, 0, 3, 1, 44, 3]), 1],
  [
    'GIF',
    bytesOf('GIF89a', [1, 0, 1, 0, 0, 0, 0], gifFrame, gifFrame, [0x3b], Array(10).fill(0)),
    2,
  ],
  ['BMP', bytesOf('BM', Array(12).fill(0), [40, 0, 0, 0, 44, 1, 0, 0, 0xfd, 0xff, 0xff, 0xff]), 1],
  ['WebP', bytesOf('RIFF____WEBPVP8 ____', [0, 0, 0, 0x9d, 1, 0x2a, 44, 1, 3, 0]), 1],
  [
    'animated WebP',
    bytesOf(
      'RIFF____WEBPVP8X',
      [10, 0, 0, 0, 2, 0, 0, 0, 43, 1, 0, 2, 0, 0],
      'ANMF',
      [0, 0, 0, 0],
      'ANMF',
      [0, 0, 0, 0],
    ),
    2,
  ],
  [
    'TIFF',
    bytesOf(
      'II*\0',
      [8, 0, 0, 0, 2, 0, 0, 1, 3, 0, 1, 0, 0, 0, 44, 1, 0, 0, 1, 1, 4, 0, 1, 0, 0, 0, 3, 0, 0, 0],
    ),
    1,
  ],
  [
    'AVIF',
    // The size may stand far from the start.
    bytesOf(
      [0, 1, 0x11, 0x70],
      'ftypavif',
      Array(0x1_1164).fill(0),
      [0, 0, 0, 28],
      'meta____ispe',
      [0, 0, 0, 0, 0, 0, 1, 44, 0, 0, 0, 3],
    ),
    1,
  ],
  [
    'AVIF whose bits are larger than it says',
    bytesOf(
      [0, 0, 0, 16],
      'ftypavif____',
      [0, 0, 0, 86],
      'meta____ispe',
      [0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1],
      'iloc',
      [0, 0, 0, 0, 0x44, 0, 0, 1, 0, 1, 0, 0, 0, 1, 0, 0, 0, 102, 0, 0, 0, 6],
      // the kind and the name of an item
      'av01Color_______________________',
      [0x0a, 4, 0x18, 0x20, 0x65, 0x70],
    ),
    1,
  ],
])('reads the size of a %s from its head', (_, bytes, frameCount) => {
  expect(pictureSize(bytes)).toEqual({ width: 300, height: 3, frameCount })
})

it('counts a picture that hides its places among thousands of others as too large', () => {
  // Taken alone, 9 × 9 points would cost nothing, so a refusal can only come from the many `stco`
  // that follow.
  const size = bytesOf('ispe', [0, 0, 0, 0, 0, 0, 0, 9, 0, 0, 0, 9])
  const places = bytesOf('stco'.repeat(100_000))
  const bytes = bytesOf([0, 0, 0, 16], 'ftypavif____', [0, 0, 0, 0], 'meta', [...size, ...places])
  expect(new PictureBudget().refuse('hidden', bytes)).toBeDefined()
})

it("shows a phone's panorama and many photos, but no picture that fills the memory, nor several large ones of few bytes", () => {
  // Only the fields that `bmpSize` reads are set. The header's length stays 0, which isn't 12, so
  // the sides are read as four bytes each. A larger `byteCount` adds zeros, which pay for points.
  const bitmap = (width: number, height: number, byteCount = 54) => {
    const bytes = new Uint8Array(byteCount)
    bytes.set([0x42, 0x4d])
    const view = new DataView(bytes.buffer)
    view.setInt32(18, width, true)
    view.setInt32(22, height, true)
    return bytes
  }
  // One budget serves all that follows, so the order counts. The bomb is refused and takes nothing
  // from it.
  const budget = new PictureBudget()
  expect(budget.refuse('panorama', bitmap(16_000, 4_000))).toBeUndefined()
  expect(budget.refuse('bomb', bitmap(20_000, 20_000))).toMatchObject({ width: 20_000 })
  const photo = bitmap(4_000, 3_000, 1_000_000)
  for (let at = 0; at < 200; at++) expect(budget.refuse(`photo ${at}`, photo)).toBeUndefined()
  const shown = Array.from({ length: 20 }, (_, at) =>
    budget.refuse(`blank ${at}`, bitmap(9_000, 9_000)),
  )
  // Each blank has 81 million points and 54 bytes, which cover next to none of them. Four fit into
  // what the panorama's 64 million and the photos have left, a fifth doesn't.
  expect(shown.filter(one => one === undefined)).toHaveLength(4)
  // One that has been shown may be asked for again.
  expect(budget.refuse('panorama', bitmap(16_000, 4_000))).toBeUndefined()
})

it('shows only some moving pictures of many points and few bytes', () => {
  // 1024 × 1024, low byte first. Ten frames, counted five times for moving, make some 52 million
  // points for a file of 173 bytes, and each name pays anew.
  const size = [0, 4, 0, 4, 0, 0, 0]
  const picture = bytesOf('GIF89a', size, ...Array(10).fill(gifFrame), Array(20).fill(0))
  const budget = new PictureBudget()
  const shown = Array.from({ length: 30 }, (_, at) => budget.refuse(`${at}`, picture)).filter(
    tooLarge => !tooLarge,
  )
  expect(shown).toHaveLength(7)
})

it.each([
  ['the photo of a good camera', 6000, 4000, 4_000_000, false],
  ['a larger one', 8000, 6000, 12_000_000, true],
  ['a scanned page with a few lines', 2480, 3508, 20_000, false],
  ['a large page without anything', 4890, 4890, 3000, true],
])(
  'knows whether to make a picture smaller first: %s',
  (_what, width, height, byteCount, expected) => {
    // The camera's photo and the empty page both have about 24 million points. Their bytes decide,
    // 4 million against 3000.
    expect(isLarge({ width, height, frameCount: 1 }, byteCount)).toBe(expected)
  },
)
