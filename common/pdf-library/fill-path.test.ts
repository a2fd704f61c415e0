/*
 * Draws measured paths on a real canvas and reads single points back, to see which of them are
 * filled as whole-px rectangles and which by their outline. The last two tests use paths whose
 * line count and lengths are those of a rectangle, though their shape is another.
 */
import { expect, it } from 'vitest'
import { fillPath } from './fill-path.ts'
import { MeasuredPath } from './measured-path.ts'

it('leaves no light line between rectangles that share an edge, upright or turned', () => {
  const context = Object.assign(document.createElement('canvas'), {
    width: 90,
    height: 90,
  }).getContext('2d')!
  // Scaled by 1.1, the shared edge at 27 lies at 29.7, inside a px. Both rectangles have to round
  // it to 30. The second turn swaps x and y.
  const turns = [
    { a: 1.1, d: -1.1, f: 88 },
    { a: 0, b: 1.1, c: 1.1, d: 0 },
  ]
  for (const turn of turns) {
    context.resetTransform()
    context.clearRect(0, 0, 90, 90)
    context.setTransform(turn)
    for (const left of [4, 27]) fillPath(context, rectangle(left, 8, 23, 30))
    const { data } = context.getImageData(8, 8, 40, 40)
    // Every fourth byte is an alpha. One between 0 and 255 would be a px covered in part.
    const alphas = new Set(data.filter((_, index) => index % 4 === 3))
    expect([...alphas].filter(alpha => alpha !== 0 && alpha !== 255)).toEqual([])
    expect(alphas).toContain(255)
  }
})

it('keeps the round side of a shape whose curve has its handles at the corners', () => {
  const context = document.createElement('canvas').getContext('2d')!
  const path = new MeasuredPath()
  path.moveTo(10, 10)
  // Counted through its handles, this has four lines, 80 across and 80 down, as a square has. The
  // curve itself only reaches x = 40, so the point at 48, 12 stays empty.
  path.bezierCurveTo(50, 10, 50, 50, 10, 50)
  path.closePath()
  fillPath(context, path)
  const alphaAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3]
  expect([alphaAt(30, 30), alphaAt(48, 12)]).toEqual([255, 0])
})

it('takes two corners that nothing closes for no rectangle', () => {
  const context = document.createElement('canvas').getContext('2d')!
  const path = new MeasuredPath()
  for (const [x, side] of [
    [10, 20],
    [90, -20],
  ] as const) {
    // The second start comes after two lines, which is what tells this from a rectangle: four
    // lines with 40 across and 40 down would fit the square from 10 to 30. That would paint 12, 28
    // and leave out the second corner.
    path.moveTo(x, x)
    path.lineTo(x + side, x)
    path.lineTo(x + side, x + side)
  }
  fillPath(context, path)
  const alphaAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3]
  expect([alphaAt(28, 12), alphaAt(12, 28), alphaAt(72, 88)]).toEqual([255, 0, 255])
})

function rectangle(x: number, y: number, width: number, height: number): MeasuredPath {
  const path = new MeasuredPath()
  path.moveTo(x, y)
  path.lineTo(x + width, y)
  path.lineTo(x + width, y + height)
  path.lineTo(x, y + height)
  path.closePath()
  return path
}
