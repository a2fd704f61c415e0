/*
 * Checks how the stored look of a shape becomes drawing elements: fills, patterns, outlines,
 * lines, shadows, turns, places and text. The tests build a `Shape` in memory from option numbers
 * with `shapeWith`, pass it to the converter in question, and read names and attributes back out
 * of the resulting XML. Colours and pictures come from the shared `source`, which a test spreads
 * and overrides when it needs a picture. Nothing is changed between tests, so they can run in any
 * order.
 */
import { expect, it } from 'vitest'
import { BinaryView } from '../container/binary-view.ts'
import { bmpFile } from '../images/bmp.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, childrenNamed, descendant, elements } from '../xml/xml-element.ts'
import { anchoredShape } from './anchored-shape.ts'
import { lineElement } from './line-element.ts'
import { outlineElement } from './outline-element.ts'
import { fillElement } from './paint-elements.ts'
import { placeElement } from './place-element.ts'
import { shadowElement } from './shadow-element.ts'
import type { Shape } from './shape.ts'
import { ShapeOptions } from './shape-options.ts'
import { uprightBox } from './shape-place.ts'
import { textShape } from './text-shape.ts'

/**
 * Takes options by their number in the file, so a test sets only what it is about. `data` is given
 * in 16-bit words, because the lists of an outline are made of them: a 32-bit value takes two, the
 * lower one first.
 */
const shapeWith = (
  preset: number,
  values: Readonly<Record<number, number>>,
  data: Readonly<Record<number, readonly number[]>> = {},
): Shape => {
  // Object keys come back as strings, whereas `ShapeOptions` looks options up by number, so the
  // ids must be converted.
  const numbers = Object.entries(values).map(([id, value]): [number, number] => [Number(id), value])
  const views = Object.entries(data).map(([id, words]): [number, BinaryView] => [
    Number(id),
    new BinaryView(new Uint8Array(Uint16Array.from(words).buffer)),
  ])
  // The maps go straight into `ShapeOptions` without `readOptions`, so flags have to be written
  // here with both halves: the upper one for which bits count, the lower one for their values.
  const options = new ShapeOptions(new Map(numbers), new Map(views))
  return { id: 0, preset, flipH: false, flipV: false, options, members: [], isBackground: false }
}

/**
 * Angles are stored in 65,536ths of a degree, so 30 degrees is 1,966,080; `fraction` undoes this.
 */
const degrees = (angle: number) => angle * 65_536
const source = {
  colors: ['ffffff', '000000'],
  pictureId: () => undefined,
  pictureOf: () => undefined,
}

// From red to blue: the angle in the file, the focus, the clockwise angle, and the colors on the way.
it.each([
  [-90, 100, 0, ['0 ff0000', '100000 0000ff']],
  [-45, 0, 315, ['0 0000ff', '100000 ff0000']],
  [0, 0, 90, ['0 0000ff', '100000 ff0000']],
  [0, 50, 90, ['0 ff0000', '50000 0000ff', '50000 0000ff', '100000 ff0000']],
  [-90, 50, 0, ['0 0000ff', '50000 ff0000', '50000 ff0000', '100000 0000ff']],
])('turns a gradient of %s degrees with its focus at %s', (angle, focus, ang, expected) => {
  // Stored colours have red in the lowest byte: 0x0000ff reads as "ff0000" and 0xff0000 as
  // "0000ff".
  const shape = shapeWith(1, {
    384: 7,
    385: 0x0000ff,
    387: 0xff0000,
    395: degrees(angle),
    396: focus,
  })
  const fill = fillElement(shape, source)
  // The XML counts angles in 60,000ths of a degree, clockwise: 315 degrees is 18,900,000.
  expect(childElement(fill, 'a:lin')?.attributes.ang).toBe(String(ang * 60_000))
  const stops = childrenNamed(childElement(fill, 'a:gsLst'), 'a:gs').map(
    stop => `${stop.attributes.pos} ${elements(stop)[0]?.attributes.val}`,
  )
  expect(stops).toEqual(expected)
})

it('fills a shape with the picture that it stores itself, as cells of tables do', () => {
  // The two words make the four bytes that `ownPictureId` is expected to see. Option 390 has a
  // number as well as data here, which `ShapeOptions` keeps apart.
  const shape = shapeWith(1, { 384: 3, 390: 4 }, { 390: [0xf01e, 0] })
  const ownPictureId = (picture: BinaryView) => `${picture.length} bytes`
  const fill = fillElement(shape, { ...source, ownPictureId })
  expect(childElement(fill, 'a:blip')?.attributes['r:embed']).toBe('4 bytes')
})

it('turns the way of colours with their shape only where the file says so', () => {
  // Bit 0x20 decides, and it counts only if 0x20 is also set in the upper half. The first value
  // leaves it open, the second counts it but has it clear, and the third counts and sets it; only
  // the last lets the colours turn.
  const turns = (flags: number) =>
    fillElement(shapeWith(1, { 384: 7, 447: flags }), source).attributes.rotWithShape
  expect([0x10_0010, 0x30_0010, 0x30_0030].map(turns)).toEqual(['0', '0', '1'])
})

it('runs colours from the middle to the outline of a shape', () => {
  const pathOf = (preset: number) =>
    childElement(fillElement(shapeWith(preset, { 384: 6 }), source), 'a:path')?.attributes.path
  expect([1, 3].map(pathOf)).toEqual(['rect', 'shape'])
})

it('lets a fill fade from one end to the other', () => {
  // Opacities are 65,536ths too: 0x8000 is a half, or 50000 in the XML. Neither end has full
  // opacity, for which `shownColor` would leave `a:alpha` out.
  const fill = fillElement(shapeWith(1, { 384: 7, 386: 0x8000, 388: 0 }), source)
  const opacities = childrenNamed(childElement(fill, 'a:gsLst'), 'a:gs').map(
    stop => descendant(stop, 'a:srgbClr', 'a:alpha')?.attributes.val,
  )
  // Sorted, so that the test doesn't depend on which end of the gradient comes first.
  expect(opacities.sort()).toEqual(['0', '50000'])
})

it.each([
  ['a scheme', 0x0800_0000, 'ffffff'],
  ['the shape, darker by half', 0x1080_01f0, '800000'],
  ['the system', 0x0500_0000, 'ffffff'],
])('takes a color of %s', (_, color, expected) => {
  // In the second case, 0xf0 refers to the shape's own red, 1 picks the change that darkens, and
  // 0x80 is its amount: 255 * 128 / 255 = 128, hence "800000". The colour of the system can't be
  // read, so the white of `storedPaint.fillEnd` takes its place.
  const shape = shapeWith(1, { 384: 7, 385: 0x0000ff, 387: color })
  // With angle and focus left out, the gradient starts with its second colour, so the first stop
  // has the one under test.
  const [last] = elements(descendant(fillElement(shape, source), 'a:gsLst', 'a:gs')!)
  expect(last?.attributes.val).toBe(expected)
})

// Rows from the top, in a bitmap whose first colour is black
it.each([
  ['ltUpDiag', [0x11, 0x22, 0x44, 0x88, 0x11, 0x22, 0x44, 0x88]],
  ['ltDnDiag', [0x88, 0x44, 0x22, 0x11, 0x88, 0x44, 0x22, 0x11]],
  ['wdUpDiag', [0x07, 0x0e, 0x1c, 0x38, 0x70, 0xe0, 0xc1, 0x83]],
  ['dkHorz', [0xff, 0xff, 0, 0, 0xff, 0xff, 0, 0]],
  ['pct13', [0x80, 0x08, 0x80, 0x08, 0x80, 0x08, 0x80, 0x08]],
])('knows the pattern %s by its dots', (name, rows) => {
  // The head takes 40 bytes and two colours of four bytes follow. The first stays zero, which is
  // black; the second, at 44, is set to white.
  const head = new DataView(new ArrayBuffer(48))
  head.setInt32(0, 40, true)
  head.setInt32(4, 8, true)
  head.setUint16(14, 1, true)
  head.setUint32(44, 0xffffff, true)
  // Bitmaps store their lowest row first and fill each row up to four bytes. A set bit in `rows`
  // means a black dot, but black is colour 0, so the bits are inverted: 0x11 is stored as 0xee.
  const dots = rows.toReversed().flatMap(row => [~row & 255, 0, 0, 0])
  const bytes = bmpFile(new Uint8Array(head.buffer), Uint8Array.from(dots))
  const shape = shapeWith(1, { 384: 1, 390: 1 })
  const pictureOf = () => ({ bytes, extension: 'bmp' })
  expect(fillElement(shape, { ...source, pictureOf }).attributes.prst).toBe(name)
})

// Twice as wide as high
it.each([
  [2, {}, ['adj val 16667']],
  [13, {}, ['adj1 val 50000', 'adj2 val 50000']],
  [13, { 327: 10_800, 328: 2700 }, ['adj1 val 75000', 'adj2 val 100000']],
  [40, { 327: -1580, 329: 23_180 }, ['adj1 val -7315', 'adj2 val 50000', 'adj3 val 107315']],
  [
    77,
    { 327: 12_600, 328: 5400, 329: 2700, 330: 9720 },
    ['adj1 val 10000', 'adj2 val 25000', 'adj3 val 25000', 'adj4 val 41667'],
  ],
  [54, { 327: 2700, 328: 16_200 }, ['adj1 val 25000', 'adj2 val 75000']],
  [47, {}, ['adj1 val 18750', 'adj2 val -8333', 'adj3 val 112500', 'adj4 val -38333']],
])('gives the shape %s its form by %o', (preset, values, expected) => {
  // The size matters because some adjust values are shares of the shorter side. For shape 13 with
  // 10,800 and 2,700, the head takes the remaining 10,800 of 21,600, half the width, which is 100
  // or 100000 of the height; the shaft is 1 - 2 * 2,700 / 21,600 = 75000.
  const outline = outlineElement(shapeWith(preset, values), { width: 200, height: 100 })
  const guides = childrenNamed(childElement(outline, 'a:avLst'), 'a:gd')
  expect(guides.map(({ attributes }) => `${attributes.name} ${attributes.fmla}`)).toEqual(expected)
})

it.each([
  [177, 'flowChartOffpageConnector'],
  [182, 'leftRightUpArrow'],
  [183, 'sun'],
])('draws the shape %s as %s', (preset, name) => {
  const outline = outlineElement(shapeWith(preset, {}), { width: 1, height: 1 })
  expect(outline.attributes.prst).toBe(name)
})

// The third point has 0x8000 in the upper word of its x, which makes it the result of guide 0:
// option 327 times 1 / 2, so 60 becomes 30. The parts then read as one move, two lines, a close
// and an end.
it('works an outline out that is made of formulas', () => {
  // 100 wide and high, with a corner at half the adjust value
  const shape = shapeWith(
    0,
    { 320: 0, 321: 0, 322: 100, 323: 100, 327: 60 },
    {
      325: [3, 3, 8, 0, 0, 0, 0, 100, 0, 0, 0, 0, 0x8000, 100, 0],
      326: [4, 4, 2, 0x4000, 0x0002, 0x6001, 0x8000],
      342: [1, 1, 8, 0x2001, 327, 1, 2],
    },
  )
  const path = descendant(outlineElement(shape, { width: 1, height: 1 }), 'a:pathLst', 'a:path')!
  const points = elements(path).map(command => {
    const point = elements(command)[0]?.attributes
    return point ? `${command.name} ${point.x},${point.y}` : command.name
  })
  expect(points).toEqual(['a:moveTo 0,0', 'a:lnTo 100,0', 'a:lnTo 30,100', 'a:close'])
})

// The second point asks for guides 3 and 2, but there are none. `readPoints` must reject the
// outline rather than take these as huge negative coordinates.
it('draws the preset where a file has left out the formulas of an outline', () => {
  const points = [2, 2, 8, 0, 0, 0, 0, 3, 0x8000, 2, 0x8000]
  const outline = outlineElement(shapeWith(1, {}, { 325: points }), { width: 1, height: 1 })
  expect(outline.attributes.prst).toBe('rect')
})

// Without even a list head, `readShapePath` ignores the parts and `joinPoints` makes closed lines:
// "m0,0l90,90xe".
it('joins the points of an outline whose list of parts is empty', () => {
  const shape = shapeWith(0, {}, { 325: [2, 2, 4, 0, 0, 90, 90], 326: [] })
  expect(outlineElement(shape, { width: 1, height: 1 }).name).toBe('a:custGeom')
})

// Only coordinates are checked for a failed result, so a broken guide that no point uses doesn't
// cost the shape its outline.
it('needs only those formulas whose results its outline has', () => {
  // The first one has a number that was too large for it.
  const guides = [2, 2, 8, 0, 0x7fff, 1, 0, 0, 60, 40, 0]
  const outlineWith = (guide: number) => {
    const points = [2, 2, 8, 0, 0, 0, 0, guide, 0x8000, 100, 0]
    const shape = shapeWith(0, { 322: 100, 323: 100 }, { 325: points, 342: guides })
    return outlineElement(shape, { width: 1, height: 1 }).name
  }
  expect([outlineWith(0), outlineWith(1)]).toEqual(['a:prstGeom', 'a:custGeom'])
})

// A box, an ellipse
it.each([
  [1, {}, [undefined, 'a:miter']],
  [1, { 470: 2, 471: 0 }, ['rnd', 'a:round']],
  [3, {}, [undefined, 'a:round']],
  [3, { 470: 0, 471: 1 }, ['sq', 'a:bevel']],
  [3, { 471: 2 }, [undefined, 'a:round']],
])('ends and joins the line of the shape %s by %o', (preset, values, expected) => {
  // The join is the third child of the line. Where the options say nothing of it, it depends on
  // the preset: a box gets a miter, an ellipse a round one.
  const line = lineElement(shapeWith(preset, values), source)
  expect([line.attributes.cap, elements(line)[2]?.name]).toEqual(expected)
})

it('has a filled shape throw its shadow', () => {
  // The offset is 0 across and 12,700 down, so the distance is 12,700 and the direction 90
  // degrees, or 5400000. Option 575 both counts and sets bit 2, which turns the shadow on.
  const shape = shapeWith(1, { 513: 0x0000ff, 516: 32_768, 517: 0, 518: 12_700, 575: 0x2_0002 })
  const { colors } = source
  const shadow = childElement(
    shadowElement(shape, fillElement(shape, source), colors),
    'a:outerShdw',
  )!
  expect(shadow.attributes).toMatchObject({ dist: '12700', dir: '5400000' })
  expect(elements(shadow)[0]!.attributes.val).toBe('ff0000')
  // The same shape without a fill gets no shadow element at all.
  expect(shadowElement(shape, makeElement('a:noFill'), colors)).toBeUndefined()
})

it('leads an arc from point to point, which a file leaves to programs', () => {
  // The corners of the ellipse's box, then where the arc starts and ends: from the left to the
  // top, a quarter turn clockwise with radius 100.
  const points = [
    [0, 0],
    [200, 200],
    [0, 100],
    [100, 0],
  ]
  // The four points stand there twice, followed by the centre, because `joinPoints` recognises
  // such an arc by exactly nine points. It makes an open line of the first four and an area
  // without a line of the rest. The head's 0xfff0 marks pairs of 16-bit numbers.
  const shape = shapeWith(
    19,
    { 322: 100, 323: 100 },
    { 325: [9, 9, 0xfff0, ...points.flat(), ...points.flat(), 100, 100] },
  )
  const [line] = elements(
    childElement(outlineElement(shape, { width: 1, height: 1 }), 'a:pathLst')!,
  )
  expect(elements(line!).map(({ name }) => name)).toEqual(['a:moveTo', 'a:arcTo'])
  expect(elements(line!)[1]?.attributes).toMatchObject({ wR: '100', hR: '100', swAng: '5400000' })
  // An arc is a mere line unless its options ask for a fill.
  expect(fillElement(shape, source).name).toBe('a:noFill')
})

it('fills the place of an arc with a quarter of its ellipse', () => {
  const [line] = elements(
    childElement(outlineElement(shapeWith(19, {}), { width: 1, height: 1 }), 'a:pathLst')!,
  )
  const [start, curve] = elements(line!)
  // The start is worked out from an angle, so it may miss zero by a rounding error.
  expect(Number(elements(start!)[0]?.attributes.x)).toBeCloseTo(0)
  expect(curve?.attributes).toMatchObject({ wR: '21600', hR: '21600', swAng: '5400000' })
})

// Mirroring reverses the sense of the turn: 30 degrees become 360 - 30 = 330.
it('turns a mirrored shape the other way round', () => {
  const shape = shapeWith(1, { 4: degrees(30) })
  const box = { left: 0, top: 0, width: 1, height: 1 }
  const turns = [false, true].map(flipH => placeElement({ ...shape, flipH }, box).attributes.rot)
  expect(turns).toEqual([String(30 * 60_000), String(330 * 60_000)])
})

it('has the place that it takes up where it lies on its side, as from 45° to 135°', () => {
  const box = { left: 0, top: 0, width: 4, height: 2 }
  // A lying box swaps its sides around the same centre: 4 by 2 at 0,0 becomes 2 by 4 at 1,-1. The
  // lower limit of the range belongs to it and the upper one doesn't, as 45 and 135 show, and
  // likewise 315.
  const widthAt = (angle: number) => uprightBox(box, shapeWith(1, { 4: degrees(angle) })).width
  expect([0, 45, 134, 135, 270, 315].map(widthAt)).toEqual([4, 2, 2, 4, 2, 4])
})

// Square, none
it.each([
  [2, '0'],
  [3, '1'],
])('has a shape that text keeps out of in way %s behind it: %s', (wrap, behindDoc) => {
  // `isBehindText` is set in both cases, so only the way of wrapping decides: text that flows
  // around the shape overrules it.
  const place = { originH: 2, originV: 2, wrap, textSide: 0, isBehindText: true, order: 1 }
  const anchor = { ...place, box: { left: 0, top: 0, width: 1440, height: 720 } }
  const drawing = anchoredShape(shapeWith(1, {}), anchor, {
    paint: source,
    textOf: () => undefined,
  })
  expect(childElement(drawing, 'wp:anchor')?.attributes).toMatchObject({ behindDoc })
})

it.each([
  ['down, by its lines', { 136: 3 }, 'vert'],
  ['up, by its lines', { 136: 2 }, 'vert270'],
  ['up, by its letters', { 137: 3 }, 'vert270'],
  ['from left to right', {}, undefined],
])('has the text of an old shape run %s', (_, look, vert) => {
  const box = { left: 0, top: 0, width: 914_400, height: 457_200 }
  const textOf = () => [makeElement('w:p')]
  // The value 3 means opposite directions in the two options: downwards in 136, upwards in 137.
  const figure = textShape(shapeWith(202, look), box, { paint: source, textOf })
  expect(childElement(figure, 'wps:bodyPr')?.attributes.vert).toBe(vert)
})

it('has a text stand at the foot of its shape whose last line ends there by its letters', () => {
  const box = { left: 0, top: 0, width: 914_400, height: 457_200 }
  const textOf = () => [makeElement('w:p')]
  const figure = textShape(shapeWith(202, { 135: 7 }), box, { paint: source, textOf })
  expect(childElement(figure, 'wps:bodyPr')?.attributes.anchor).toBe('b')
})

it('has letters instead of a shape, with what they throw', () => {
  // Stored with the closing zero, at which `ShapeOptions.text` cuts the string.
  const letters = { 192: [...'Hi\0'].map(sign => sign.charCodeAt(0)) }
  // Offsets are in units of 12,700 to the point, so these are 1 and -2 points.
  const look = { 385: 0xffffff, 448: 0x0000ff, 517: 12_700, 518: -25_400, 575: 0x20002 }
  const shape = shapeWith(136, look, letters)
  const box = { left: 0, top: 0, width: 914_400, height: 457_200 }
  const figure = textShape(shape, box, { paint: source, textOf: () => undefined })
  expect(childElement(figure, 'v:textpath')?.attributes.string).toBe('Hi')
  expect(childElement(figure, 'v:shadow')?.attributes).toMatchObject({
    on: 't',
    offset: '1pt,-2pt',
  })
  expect(descendant(figure, 'wps:spPr', 'a:ln', 'a:solidFill', 'a:srgbClr')?.attributes.val).toBe(
    'ff0000',
  )
})
