/*
 * Draws one shape at a time in the browser and checks where its dark pixels land. `shapeWith` and
 * `paragraph` build the figure; `inkOf` sends it through `reduceFigure` and `drawFigures`, paints
 * the resulting SVG on a canvas and gives the bounds of the ink. These are px of the figure, so 0
 * is the left or top side of the shape, and ink before that side has negative numbers.
 */
import { expect, it } from 'vitest'
import { reduceFigure } from '../affordable-figure.ts'
import { uprightBox } from '../box.ts'
import type { Shadow, ShapeFigure } from '../figure.ts'
import { surroundingsWith, xml } from '../testing/drawing-fixtures.ts'
import { drawFigures } from './draw-figures.ts'

/** A shape 40 px wide and 20 px high, without room beside its text. */
const shapeWith = (body: string, text: string, anchor: 't' | 'ctr' = 't'): ShapeFigure => ({
  kind: 'shape',
  box: uprightBox(40, 20),
  outline: { type: 'rect' },
  fill: { color: '#ffffff', opacity: 1 },
  text: {
    content: xml(`<xdr:txBody><a:bodyPr ${body}/>${text}</xdr:txBody>`),
    anchor,
    insets: { left: 0, top: 0, right: 0, bottom: 0 },
  },
})

const paragraph = (text: string, align = 'l') =>
  `<a:p><a:pPr algn="${align}"/><a:r><a:rPr sz="1500"/><a:t>${text}</a:t></a:r></a:p>`

/** What is painted of a picture: where it begins and ends, and what of that is as black as letters. */
async function inkOf(figure: ShapeFigure) {
  const surroundings = surroundingsWith()
  const affordable = reduceFigure(figure, surroundings.paint)
  const { name, area } = drawFigures([affordable], { ...surroundings, drawsShadows: true })!
  const [width, height] = [Math.ceil(area.right - area.left), Math.ceil(area.bottom - area.top)]
  const image = new Image()
  image.src = `data:image/svg+xml,${encodeURIComponent(name)}`
  // Until the image is decoded, `drawImage` would have nothing to paint.
  await image.decode()
  const context = new OffscreenCanvas(width, height).getContext('2d')!
  context.drawImage(image, 0, 0, width, height)
  const { data } = context.getImageData(0, 0, width, height)
  // Each pixel has four bytes, red first and alpha last. Red alone tells black from the white
  // fill, and alpha keeps out transparent pixels, whose red is 0 too.
  const places = Array.from({ length: width * height }, (_, at) => at).filter(
    at => data[4 * at]! < 100 && data[4 * at + 3]! > 200,
  )
  // With `area.left` at -30 and a width of 100, pixel 205 is in column 5, so at -25. Without ink,
  // the bounds are infinite.
  const columns = places.map(at => area.left + (at % width))
  const rows = places.map(at => area.top + Math.floor(at / width))
  return {
    left: Math.min(...columns),
    right: Math.max(...columns),
    top: Math.min(...rows),
    bottom: Math.max(...rows),
  }
}

it('shows the words that go beyond their shape, to the sides where office programs have them', async () => {
  const word = 'IIIIIIIIIIIIIIII'
  const toTheRight = await inkOf(shapeWith('wrap="none"', paragraph(`${word} ${word}`)))
  expect(toTheRight.left).toBeGreaterThanOrEqual(0)
  expect(toTheRight.right).toBeGreaterThan(120)
  const toBoth = await inkOf(shapeWith('wrap="none"', paragraph(`${word} ${word}`, 'ctr')))
  expect(toBoth.left).toBeLessThan(-40)
  // Left and right add up to twice the middle: ink from -60 to 100 gives 40, the width of the
  // shape.
  expect(Math.abs(toBoth.left + toBoth.right - 40)).toBeLessThan(6)

  // Letters of 15pt are 20 px high, so four lines need at least 80 px where the shape has 20.
  const lines = paragraph('I').repeat(4)
  const down = await inkOf(shapeWith('', lines))
  expect(down.bottom).toBeGreaterThan(80)
  const upAndDown = await inkOf(shapeWith('', lines, 'ctr'))
  expect(upAndDown.top).toBeLessThan(-20)
  const turned = await inkOf(shapeWith('vert="vert" wrap="none"', paragraph(`${word} ${word}`)))
  expect(turned.bottom).toBeGreaterThan(100)

  const cut = await inkOf(shapeWith('vertOverflow="clip"', lines))
  expect(cut.bottom).toBeLessThan(20)
})

// With clipping, `placeText` widens the room to the whole box, so that the digit isn't cut at the
// diamond's smaller text area.
it.each(['', 'vertOverflow="clip" horzOverflow="clip"'])(
  'stands a whole number in the middle of a diamond without room for it (%s)',
  async body => {
    const shape = shapeWith(body, paragraph('8', 'ctr'), 'ctr')
    const insets = { left: 9.6, top: 4.8, right: 9.6, bottom: 4.8 }
    // The insets take 19.2 of 24 px, too much for a digit of 20 px letters to fit between them.
    const ink = await inkOf({
      ...shape,
      box: uprightBox(24, 24),
      outline: { type: 'diamond' },
      text: { ...shape.text!, insets },
    })
    expect(Math.abs(ink.left + ink.right - 24)).toBeLessThan(3)
    expect(ink.bottom - ink.top).toBeGreaterThan(12)
  },
)

it('stands the widest line in the middle, by which the others are aligned', async () => {
  const shape = shapeWith('anchorCtr="1"', paragraph('I') + paragraph('IIII'))
  // The single letter begins where the wider line does, so the ink is as wide as that line and has
  // its middle at 100.
  const ink = await inkOf({ ...shape, box: uprightBox(200, 60) })
  expect(Math.abs(ink.left + ink.right - 200)).toBeLessThan(6)
})

it('stands letters below each other in columns from the right', async () => {
  const shape = shapeWith('vert="wordArtVertRtl"', paragraph('III'))
  const ink = await inkOf({ ...shape, box: uprightBox(40, 80) })
  expect(ink.left).toBeGreaterThan(20)
  expect(ink.bottom - ink.top).toBeGreaterThan(40)
  // What a column has no room for stands in the next one.
  const long = shapeWith('vert="wordArtVert"', paragraph('IIIIII'))
  // One column would end its narrow letters before 20 px, so ink beyond that is in a second one.
  expect((await inkOf({ ...long, box: uprightBox(80, 50) })).right).toBeGreaterThan(20)
})

it('throws the shadow of a shape, which needs more room than the shape', async () => {
  const shadow: Shadow = {
    color: '#000000',
    opacity: 1,
    distance: 10,
    deg: 90,
    blur: 0,
    turns: false,
  }
  const { text: _, ...shape } = shapeWith('', '')
  // Moved down by 10, the shadow covers rows 10 to 29, but the white shape hides those up to 19.
  expect(await inkOf({ ...shape, shadow })).toEqual({ left: 0, right: 39, top: 20, bottom: 29 })
  const grown = await inkOf({ ...shape, shadow: { ...shadow, distance: 0, growth: 0.2 } })
  // Growth makes 40 by 20 px into 48 by 24: 4 more at each side, 2 above and below.
  expect(grown).toEqual({ left: -4, right: 43, top: -2, bottom: 21 })
})
