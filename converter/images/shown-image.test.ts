/*
 * Feeds metafiles, TIFFs, SVGs and plain bytes to the image code and checks what a viewer would
 * get. A typical test builds a file from raw records, asks `imageUrl` for its address and compares
 * the colours at a few places, given as shares of width and height from the upper left; 'none'
 * means that nothing is painted there. Other tests read the SVG text behind the address, or check
 * its type, its length or that there is none. The tests share the colours, the bitmap and
 * `wordsOf`, and leave them unchanged.
 */
import { encodeImage } from 'utif2'
import { expect, it } from 'vitest'
import { redrawSvg } from '#common/svg/redraw-svg.ts'
import { shownImage } from './shown-image.ts'
import { colorsAt } from './testing/color-at.ts'
import { imageUrl } from './testing/image-url.ts'
import { longWords, makeEmf, makeWmf } from './testing/make-metafile.ts'
import { makeTiff } from './testing/make-tiff.ts'

/**
 * In these numbers red is the lowest byte and blue the third, the reverse of how CSS writes
 * colours.
 */
const red = 0x0000ff
const green = 0x00ff00
const blue = 0xff0000

/** A bitmap of two pixels, one above the other: blue, then green. Rows fill up to four bytes. */
const bitmap = {
  header: [40, 1, 2, 0x18_0001, 0, 8, 0, 0, 0, 0],
  pixels: [0x00ff00, 0x0000ff],
}

it('shows the areas, lines and bitmaps of a WMF drawing', async () => {
  // The box to 50, 50 fills the upper left quarter while the window is 100 wide. Once it is 200
  // wide, the bitmap at 100 with a width of 100 covers the right half.
  const drawing = makeWmf([
    [0x02fc, 0, ...longWords(red), 0],
    [0x02fa, 5, 0, 0, 0, 0],
    [0x012d, 0],
    [0x012d, 1],
    // Bottom, right, top, left
    [0x041b, 50, 50, 0, 0],
    // The right half: the window is twice as wide from here on.
    [0x020c, 100, 200],
    [
      0x0f43,
      ...longWords(0x00cc_0020),
      0,
      2,
      1,
      0,
      0,
      100,
      100,
      0,
      100,
      ...[...bitmap.header, ...bitmap.pixels].flatMap(longWords),
    ],
  ])
  const url = await imageUrl(drawing, 'word/media/image1.wmf')
  expect(url).toMatch(/^data:image\/svg\+xml;/)
  expect(
    await colorsAt(url!, [
      [0.25, 0.25],
      [0.25, 0.75],
      [0.75, 0.2],
      [0.75, 0.8],
    ]),
  ).toEqual(['255 0 0', 'none', '0 0 255', '0 255 0'])
})

it('shows a WMF drawing without a window as large as its bitmap', async () => {
  const place = [2, 1, 0, 0, 2, 1, 0, 0]
  // Bitmaps store the lowest row first and each point as blue, green, red. So 0x0000ff, which is
  // red as the colour of a brush, is blue here and belongs on top.
  const pixels = [...bitmap.header, ...bitmap.pixels].flatMap(longWords)
  const drawing = makeWmf([[0x0b41, ...longWords(0x00cc_0020), ...place, ...pixels]])
  // Without the header of a placeable WMF the file gives no bounds, so the size has to come from
  // the bitmap's place, which is 1 wide and 2 high.
  const placeableLength = 22
  const url = await imageUrl(drawing.slice(placeableLength), 'word/media/image1.wmf')
  const places = [0.25, 0.75].map((y): [number, number] => [0.5, y])
  expect(await colorsAt(url!, places)).toEqual(['0 0 255', '0 255 0'])
})

it('shows the lines of a table that are boxes without height', async () => {
  const drawing = makeWmf([
    [0x02fc, 0, ...longWords(red), 0],
    [0x02fa, 5, 0, 0, 0, 0],
    [0x012d, 0],
    [0x012d, 1],
    [0x041b, 50, 100, 50, 0],
  ])
  // Top and bottom of the box are both 50, so a filled area alone would show nothing. The test
  // leaves open where exactly the line falls: one painted place of the four is enough.
  const places = [0.48, 0.49, 0.5, 0.51].map((y): [number, number] => [0.5, y])
  const colors = await colorsAt((await imageUrl(drawing, 'a.wmf'))!, places)
  expect(colors.some(color => color !== 'none')).toBe(true)
})

// The width goes into the font's record, where 0 leaves it to the font. The stroke is then
// expected at 0.1, and at 0.05 for a width of 60. Both places are checked each time, so a bracket
// that ignores the width fails one of the calls.
it('joins the brackets of an equation from their pieces, as narrow as it has them', async () => {
  const bracketOf = async (width: number) => {
    const name = [0x6546, 0x636e, 0x7365, 0]
    const drawing = makeWmf([
      [0x02fb, -200, width, 0, 0, 400, 0, 0, 0, 0, ...name],
      [0x012d, 0],
      [0x012e, 24],
      [0x0a32, 100, 0, 1, 0, 'M'.charCodeAt(0)],
    ])
    return colorsAt((await imageUrl(drawing, 'a.wmf'))!, [
      [0.05, 0.5],
      [0.1, 0.5],
    ])
  }
  expect(await bracketOf(0)).toEqual(['none', '0 0 0'])
  expect(await bracketOf(60)).toEqual(['0 0 0', 'none'])
})

it('draws the dots of a table as large as its author saw them', async () => {
  const name = [0x6557, 0x6462, 0x6e69, 0x7367, 0]
  const drawing = makeWmf([
    [0x02fb, -100, 0, 0, 0, 400, 0, 0, 0, 0, ...name],
    [0x012d, 0],
    [0x012e, 24],
    [0x0a32, 100, 0, 1, 0, 'n'.charCodeAt(0)],
  ])
  // The sign for this 'n' must be solid and wide: black at 0.1 and at 0.75 of the width on the
  // same height, yet with nothing as far up as 0.25.
  const colors = await colorsAt((await imageUrl(drawing, 'a.wmf'))!, [
    [0.1, 0.6],
    [0.75, 0.6],
    [0.1, 0.25],
  ])
  expect(colors).toEqual(['0 0 0', '0 0 0', 'none'])
})

it('shows paths, clips, curves and turned drawings of an EMF', async () => {
  // Records hold whole numbers, so a fraction goes in by its bits: `float(1)` is 0x3f80_0000, the
  // four bytes of the 32-bit number 1.
  const float = (value: number) => new Int32Array(Float32Array.of(value).buffer)[0]!
  // The turn takes x, y to 100 - y, x. The square from 90, 0 to 100, 10 thus lands between 90 and
  // 100 in both directions.
  const drawing = makeEmf([
    [39, 1, 0, red, 0],
    [39, 2, 0, blue, 0],
    [37, 0x8000_0008],
    // A triangle over the upper left half, by a path
    [37, 1],
    [59],
    [27, 0, 0],
    [54, 100, 0],
    [54, 0, 100],
    [61],
    [60],
    [62, 0, 0, 100, 100],
    // A circle in the lower right quarter, of which the clip leaves the right half
    [33],
    [30, 75, 50, 100, 100],
    [37, 2],
    [42, 50, 50, 100, 100],
    [34, -1],
    // Turned by a quarter around the middle, a square from the upper right comes to the lower right.
    [35, float(0), float(1), float(-1), float(0), float(100), float(0)],
    [39, 3, 0, green, 0],
    [37, 3],
    [43, 90, 0, 100, 10],
  ])
  // Named wrongly, as some programs do
  const url = await imageUrl(drawing, 'word/media/image1.png')
  // The second and third place are both inside the circle, but the clip starts at 75, so the one
  // at 0.65 stays empty. The last lies outside the circle and can get its green from the turned
  // square alone.
  expect(
    await colorsAt(url!, [
      [0.3, 0.3],
      [0.65, 0.7],
      [0.85, 0.7],
      [0.95, 0.95],
    ]),
  ).toEqual(['255 0 0', 'none', '0 0 255', '0 255 0'])
})

it('shows a WMF as large as its viewport is scaled', async () => {
  // The box is 40 wide and 90 high, and 80 by 30 once scaled. Unscaled, it would miss the first
  // place and cover the second, so both results would be reversed.
  const drawing = makeWmf([
    [0x02fc, 0, ...longWords(red), 0],
    [0x012d, 0],
    // To a third of the height and twice the width
    [0x0412, 3, 1, 1, 2],
    [0x041b, 90, 40, 0, 0],
  ])
  expect(
    await colorsAt((await imageUrl(drawing, 'a.wmf'))!, [
      [0.7, 0.2],
      [0.7, 0.5],
    ]),
  ).toEqual(['255 0 0', 'none'])
})

it('shows all that an EMF repeats for programs without its newer commands', async () => {
  const float = (value: number) => new Int32Array(Float32Array.of(value).buffer)[0]!
  const newer = [70, 16, 0x2b46_4d45, 0x4008, 12, 0] as const
  const half = [35, float(0.5), 0, 0, float(0.5), 0, 0] as const
  // The clip is told in pixels, where the units are half as large.
  const drawing = [
    half,
    [30, 0, 0, 100, 100],
    [39, 1, 0, red, 0],
    [37, 1],
    [43, 0, 0, 200, 200],
  ] as const
  // At half size the box of 200 units still covers the place at 0.75, so the clip decides. Taken
  // in pixels, its 100 reaches the edge; taken in units, it ends at 50. The first reading is
  // expected only with the newer record in the file.
  const colorOf = async (records: Parameters<typeof makeEmf>[0]) =>
    colorsAt((await imageUrl(makeEmf(records), 'a.emf'))!, [[0.75, 0.75]])
  expect(await colorOf([newer, ...drawing])).toEqual(['255 0 0'])
  expect(await colorOf(drawing)).toEqual(['none'])
})

it('runs colours over triangles, and has letters where a drawing places them', async () => {
  // Each part of a colour has 16 bits here, two parts to a number, so a byte moves into the upper
  // half of its part: 0xff becomes 0xff00. Green is left out, as neither colour used has any.
  const corner = (x: number, y: number, color: number) => [
    x,
    y,
    (color & 0xff) << 8,
    (color >> 16) << 8,
  ]
  const corners = [
    corner(0, 0, red),
    corner(100, 0, red),
    corner(100, 100, blue),
    corner(0, 100, blue),
  ]
  // The last six numbers pick corners: 0, 1, 2 and 0, 2, 3 are two triangles that share a diagonal
  // and together fill the square.
  const areas = [0, 0, 0, 0, 4, 2, 2, ...corners.flat(), 0, 1, 2, 0, 2, 3]
  // An "I" of three letters, of which the last stands at the right
  const text = [0, 0, 0, 0, 1, 0, 0, 0, 80, 3, 76, 0, 0, 0, 0, 0, 84, 0x49_0049, 0x49, 10, 75, 10]
  const drawing = makeEmf([
    [118, ...areas],
    [24, green],
    [22, 24],
    [18, 1],
    [84, ...text],
  ])
  const url = (await imageUrl(drawing, 'a.emf'))!
  // Red runs into blue from top to bottom. At 0.02 of the height, blue has reached 255 * 0.02,
  // about 5, and red has fallen to about 249.
  expect(
    await colorsAt(url, [
      [0.5, 0.02],
      [0.5, 0.98],
    ]),
  ).toEqual(['249 0 5', '4 0 250'])
  // Each letter stands at the sum of the steps before it: 0, then 10, then 10 + 75 = 85. The third
  // step would only matter for a fourth letter.
  const svg = atob(url.split(',')[1]!)
  expect(/<text[^>]* x="([^"]*)"/.exec(svg)?.[1]).toBe('0 10 85')
})

it('shows the enhanced copy that a WMF brings along in pieces', async () => {
  const copy = makeEmf([
    [39, 1, 0, red, 0],
    [37, 1],
    [43, 0, 0, 100, 100],
  ])
  // This reads the whole buffer, so the copy has to fill it from the first byte and have an even
  // length.
  const words = Array.from(new Uint16Array(copy.buffer))
  // A piece tells its own bytes, the bytes still to come and those of the whole copy, while `from`
  // and `to` count words. The piece from 0 to 50 holds 100 bytes and leaves `copy.length - 100`.
  const piece = (from: number, to: number) => {
    const sizes = [(to - from) * 2, (words.length - to) * 2, copy.length].flatMap(longWords)
    const head = [15, 34 + (to - from) * 2, 0x4d57, 0x4346, 1, 0, 0, 1, 0, 0, 0, 2, 0, ...sizes]
    return [0x0626, ...head, ...words.slice(from, to)] as const
  }
  // The box behind the pieces belongs to the old drawing and has no brush chosen, so it is white.
  // Red therefore proves that the copy was used, and white that it was passed over.
  const colorOf = async (...pieces: ReturnType<typeof piece>[]) =>
    colorsAt((await imageUrl(makeWmf([...pieces, [0x041b, 100, 100, 0, 0]]), 'a.wmf'))!, [
      [0.5, 0.5],
    ])
  expect(await colorOf(piece(0, 50), piece(50, words.length))).toEqual(['255 0 0'])
  // Without all of them the old drawing is better than none.
  expect(await colorOf(piece(0, 50))).toEqual(['255 255 255'])
})

it('ends a clip, and shows signs, where a WMF does', async () => {
  // The clip reaches from 0 to 10 and would hide the box from 50 to 100. Red at 0.75 shows that
  // the record after the clip has ended it.
  const drawing = makeWmf([
    [0x02fc, 0, ...longWords(red), 0],
    [0x012d, 0],
    [0x0416, 10, 10, 0, 0],
    [0x012c, 0],
    [0x041b, 100, 100, 50, 50],
    [0x02fb, 20, 0, 0, 0, 400, 0, 0x0200, 0, 0, ...wordsOf('Symbol\0')],
    [0x012d, 1],
    [0x0521, 1, ...wordsOf('S'), 50, 10],
  ])
  const url = (await imageUrl(drawing, 'a.wmf'))!
  expect(await colorsAt(url, [[0.75, 0.75]])).toEqual(['255 0 0'])
  // `atob` gives one character for each byte, so the two UTF-8 bytes of Σ appear as Î£.
  expect(atob(url.split(',')[1]!)).toMatch(/font-family="serif"[^>]*>(?:Σ|Î£)</)
})

it.each([
  ['a black one, then the picture', [0x0088_00c6, 0x00ee_0086], [0x000000, 0xffffff], 0x000000],
  ['a white one, then the picture', [0x00ee_0086, 0x0088_00c6], [0xffffff, 0x000000], 0xffffff],
])(
  'leaves the ground out that a WMF cuts away by a stencil: %s',
  async (_way, ways, colors, ground) => {
    // Each pair names the upper point first, but `below` is written first because a bitmap begins
    // with its lowest row. The two cases swap the colours of the stencil, the ground and the order
    // of the operations, and must still give the same result: red above, nothing below.
    const [stencil, picture] = [colors, [0xff0000, ground]].map(([above = 0, below = 0], index) => {
      const words = [...bitmap.header, below, above].flatMap(longWords)
      return [0x0f43, ...longWords(ways[index]!), 0, 2, 1, 0, 0, 100, 100, 0, 0, ...words] as const
    })
    const url = await imageUrl(makeWmf([stencil!, picture!]), 'a.wmf')
    expect(
      await colorsAt(url!, [
        [0.5, 0.2],
        [0.5, 0.8],
      ]),
    ).toEqual(['255 0 0', 'none'])
  },
)

it.each([
  ['operations', [[76, 0, 0, 0, 0, 10, 10, 80, 80, 0x005a_0049, ...new Array(14).fill(0)]]],
  [
    'drawing modes',
    [
      [20, 7],
      [43, 10, 10, 60, 90],
      [43, 60, 10, 90, 90],
      [20, 11],
      [43, 0, 0, 100, 100],
      [20, 9],
    ],
  ],
] as const)(
  'changes only what is blackened between two inversions, by %s',
  async (_, inversion) => {
    // The same inversion stands before and after the box from 50 to 80, and what is inverted twice
    // is as it was. So 0.02 and 0.3 must stay empty, and only the box filled in between may turn
    // green.
    const drawing = makeEmf([
      [39, 1, 0, green, 0],
      [37, 0x8000_0008],
      [37, 1],
      ...inversion,
      [37, 0x8000_0004],
      [43, 50, 50, 80, 80],
      [37, 1],
      ...inversion,
    ])
    const url = await imageUrl(drawing, 'a.emf')
    expect(
      await colorsAt(url!, [
        [0.02, 0.02],
        [0.3, 0.3],
        [0.7, 0.7],
      ]),
    ).toEqual(['none', 'none', '0 255 0'])
  },
)

it('changes nothing by adding a black bitmap', async () => {
  // The bitmap is a single black point stretched over 50 by 50, which includes the place checked;
  // the box begins at 60. Adding black leaves a ground as it is, so a black square here would be
  // wrong.
  const place = [0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 80, 40, 120, 4, 0, 0x00ee_0086, 50, 50] as const
  const drawing = makeEmf([
    [43, 60, 60, 100, 100],
    [81, ...place, 40, 1, 1, 0x18_0001, 0, 4, 0, 0, 0, 0, 0],
  ])
  const url = await imageUrl(drawing, 'a.emf')
  expect(await colorsAt(url!, [[0.2, 0.2]])).toEqual(['none'])
})

it('joins the thousands of triangles that areas of one colour are made of', async () => {
  const triangle = (y: number) => {
    const corners = [
      [0, y],
      [100, y],
      [0, y + 1],
    ].flatMap(([x, y]) => [x!, y!, 0xff00, 0])
    return [118, 0, 0, 0, 0, 3, 1, 2, ...corners, 0, 1, 2] as const
  }
  const empty = [118, 0, 0, 0, 0, 3, 1, 2, ...new Array(12).fill(9), 0, 1, 2] as const
  // Odd entries have all three corners at 9, 9 and cover nothing. Even ones have y from 0 to 98 in
  // steps of 2, so 50 triangles come 100 times each. All of it has to end up in one path.
  const triangles = Array.from({ length: 10_000 }, (_, at) => (at % 2 ? empty : triangle(at % 100)))
  const url = (await imageUrl(makeEmf(triangles), 'a.emf'))!
  expect(atob(url.split(',')[1]!).match(/<path/g)).toHaveLength(1)
  expect(await colorsAt(url, [[0.02, 0.5]])).toEqual(['255 0 0'])
})

it('hands over a large bitmap of a WMF packed, in the colours it has', async () => {
  const side = 400
  const header = [40, side, side, 0x18_0001, 0, 0, 0, 0, 0, 0].flatMap(longWords)
  // Two bytes a word, three a point, from the lowest row up: blue, green, red.
  const half = (side * side) / 4
  // Three words hold two points, so 40,000 such groups fill half of the 160,000 points. 0x8000,
  // 0x00ff, 0xff80 are the bytes 00 80 ff twice: blue 0, green 128, red 255. A row has 1,200
  // bytes, a multiple of four, and needs no filling.
  const pixels = [
    ...new Array(half).fill([0x8000, 0x00ff, 0xff80]),
    ...new Array(half).fill([0x00ff, 0xff00, 0x0000]),
  ].flat()
  const drawing = makeWmf([
    [0x0f43, ...longWords(0x00cc_0020), 0, side, side, 0, 0, 100, 50, 0, 0, ...header, ...pixels],
  ])
  const url = await imageUrl(drawing, 'a.wmf')
  // Unpacked, the points take 480,000 bytes, so an address below 160,000 characters shows that
  // they were compressed.
  expect(url!.length).toBeLessThan(side * side)
  expect(
    await colorsAt(url!, [
      [0.25, 0.2],
      [0.25, 0.8],
      [0.75, 0.5],
    ]),
  ).toEqual(['0 0 255', '255 128 0', 'none'])
})

it('writes the texts of a drawing as texts, never as markup', async () => {
  const text = '</text><a x="'
  // The control character has to be dropped, since XML 1.0 can't hold it. With it the text has 15
  // bytes, and the zero that `wordsOf` adds is not in the count.
  const drawing = makeWmf([[0x0521, text.length + 1, ...wordsOf(`${text}\u0001`), 50, 10]])
  const url = await imageUrl(drawing, 'a.wmf')
  const svg = new DOMParser().parseFromString(atob(url!.split(',')[1]!), 'image/svg+xml')
  expect([...svg.querySelectorAll('text')].map(element => element.textContent)).toEqual([text])
})

it('knows a drawing that is named as a picture', async () => {
  const drawing =
    '<?xml version="1.0"?><svg xmlns="http://www.w3.org/2000/svg"><path d="M0 0h9"/></svg>'
  // The name claims a PNG, so the type has to come from the content, where an XML declaration
  // stands before the root element.
  const image = await shownImage(new TextEncoder().encode(drawing), 'word/media/image1.png')
  expect(image?.type).toBe('image/svg+xml')
})

it('turns a TIFF into a picture that browsers know', async () => {
  const pixels = Uint8Array.of(255, 0, 0, 255, 0, 0, 255, 255)
  const url = await imageUrl(new Uint8Array(encodeImage(pixels, 2, 1)), 'a.TIFF')
  expect(url).toMatch(/^data:image\/png;/)
  expect(
    await colorsAt(url!, [
      [0.1, 0.5],
      [0.9, 0.5],
    ]),
  ).toEqual(['255 0 0', '0 0 255'])
})

it('shows a scan of 54 million points smaller, and says the size of a photo that fills the memory', async () => {
  // These are 53,760,000 points. With one bit each they unpack to 6,720,000 bytes and are shrunk
  // by 3, as the root of 5.376 is rounded up. With 24 bits they need 161,280,000 bytes, just above
  // what `readTiff` unpacks.
  const [width, height] = [6400, 8400]
  const tiff = (depth: number, samples: number, pixels: Uint8Array) =>
    makeTiff({ 256: width, 257: height, 258: depth, 259: 1, 262: 1, 277: samples }, pixels)
  // White above, black below
  const scan = new Uint8Array((width / 8) * height).fill(255, 0, (width / 8) * (height / 2))
  const url = (await imageUrl(tiff(1, 1, scan), 'a.tiff'))!
  expect(url).toMatch(/^data:image\/png;/)
  expect(
    await colorsAt(url, [
      [0.5, 0.49],
      [0.5, 0.51],
    ]),
  ).toEqual(['255 255 255', '0 0 0'])
  // Four bytes of pixels are enough, because the size is refused before anything is unpacked. The
  // note shown instead must name the width.
  const photo = (await imageUrl(tiff(8, 3, new Uint8Array(4)), 'b.tiff'))!
  expect(new TextDecoder('latin1').decode(await (await fetch(photo)).arrayBuffer())).toContain(
    '6400',
  )
})

it('shows a TIFF whose next page is the same one again', async () => {
  const bytes = new Uint8Array(encodeImage(new Uint8Array(4), 1, 1))
  const view = new DataView(bytes.buffer)
  const isLittleEndian = bytes[0] === 0x49
  const page = view.getUint32(4, isLittleEndian)
  // A page is a count of two bytes, fields of 12 bytes each and then the position of the next
  // page. Pointing that at the page itself makes a ring, which a reader that follows it blindly
  // never leaves.
  const next = page + 2 + 12 * view.getUint16(page, isLittleEndian)
  view.setUint32(next, page, isLittleEndian)
  expect(await imageUrl(bytes, 'a.tiff')).toMatch(/^data:image\/png;/)
})

it('shows a TIFF that claims to have more values than there is room for', async () => {
  const bytes = new Uint8Array(encodeImage(new Uint8Array(4), 1, 1))
  const view = new DataView(bytes.buffer)
  const isLittleEndian = bytes[0] === 0x49
  const bitsOfSample = 258
  let field = view.getUint32(4, isLittleEndian) + 2
  // The search has no end of its own: it relies on the encoder having written this field.
  while (view.getUint16(field, isLittleEndian) !== bitsOfSample) field += 12
  // The number of values stands four bytes into a field.
  view.setUint32(field + 4, 0x7fff_ffff, isLittleEndian)
  expect(await imageUrl(bytes, 'a.tiff')).toMatch(/^data:image\/png;/)
})

it('shows a drawing that clips over and over, and none that can only stop the browser', async () => {
  const clips = Array.from({ length: 5000 }, (_, at) => [30, at % 10, 0, 100, 100] as const)
  const drawing = makeEmf([...clips, [43, 0, 0, 90, 90]])
  const url = await imageUrl(drawing, 'a.emf')
  const svg = Uint8Array.from(atob(url!.split(',')[1]!), letter => letter.charCodeAt(0))
  expect(redrawSvg(svg)).toBeDefined()
  // Groups nested 5,000 deep with nothing to draw in them; such a file must get no address at all.
  const endless = `<svg>${'<g>'.repeat(5000)}${'</g>'.repeat(5000)}</svg>`
  expect(await imageUrl(new TextEncoder().encode(endless), 'a.svg')).toBeUndefined()
})

// The bytes 1, 2, 3 are no picture, so the type follows the ending, in capitals or not. An unknown
// ending gets the general type, and its signs must not find their way into the address.
it.each([
  ['word/media/image1.JPG', 'data:image/jpeg;base64,AQID'],
  ['word/media/image1.png', 'data:image/png;base64,AQID'],
  ['word/media/image1.x);y', 'data:application/octet-stream;base64,AQID'],
])('gives %s as it is', async (part, url) => {
  expect(await imageUrl(Uint8Array.of(1, 2, 3), part)).toBe(url)
})

function wordsOf(text: string): number[] {
  // `Uint16Array` throws for an odd number of bytes, hence the zero at the end. The padding counts
  // characters, so it only fits text whose letters take one byte each in UTF-8.
  const bytes = new TextEncoder().encode(text.padEnd(text.length + (text.length % 2), '\0'))
  return [...new Uint16Array(bytes.buffer)]
}
