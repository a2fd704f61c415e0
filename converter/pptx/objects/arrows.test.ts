/*
 * Converts small decks of one connector line and checks how its heads, its body and its box come
 * out. A helper builds the connector, `convertDeck` turns it into nodes, and the tests read the
 * outline that the resulting shape carries. In that outline, filled paths are heads and an
 * unfilled one is the line itself. Widths are stored in units of which 9525 make a pixel, so the
 * line of 38100 is 4 px wide, and the expected corners are multiples of that.
 */
import { expect, it } from 'vitest'
import type { GeometryDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { convertDeck, nodesOfType, place } from '../testing/convert-deck.ts'

/** A line of 4 px from the upper left to the right. */
const line = (ends: string, geometry = '<a:prstGeom prst="line"/>') =>
  `<p:cxnSp><p:spPr>${place(0, 0, 100, 0)}${geometry}
    <a:ln w="38100"><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill>${ends}</a:ln></p:spPr></p:cxnSp>`

/** The corners of what is filled. */
function headOf(ends: string) {
  const { objects } = convertDeck({ slides: [line(ends)] })
  const [shape] = nodesOfType(objects()[0]!, 'shape')
  const { pathList } = shape!.attrs!.custGeomDefinition as GeometryDefinition
  // The heads are filled areas of the shape, so the fill has to take the colour of the line.
  expect(shape!.attrs!.fill_config).toMatchObject({ fill: '#ff0000' })
  return pathList!
    .filter(({ fill }) => fill === 'norm')
    .map(({ paths }) => paths.flatMap(({ point }) => (point ? [[point.x, point.y]] : [])))
}

// A head without sizes is 3 line widths long and wide: 3 * 4 = 12 px back from the tip, and 6 px
// to either side. A small length is 2 widths, hence 100 - 8 = 92, and a large width is 5, hence 10
// px to either side.
it.each([
  [
    'as long and wide as three lines',
    '<a:tailEnd type="triangle"/>',
    [
      [100, 0],
      [88, 6],
      [88, -6],
    ],
  ],
  [
    'of a size of its own',
    '<a:tailEnd type="triangle" w="lg" len="sm"/>',
    [
      [100, 0],
      [92, 10],
      [92, -10],
    ],
  ],
  [
    'at the beginning',
    '<a:headEnd type="triangle"/>',
    [
      [0, 0],
      [12, 6],
      [12, -6],
    ],
  ],
])('gives a line a head %s', (_, ends, corners) => {
  const [head, ...others] = headOf(ends)
  expect(others).toEqual([])
  // As sets of strings, the corners may come in another order or run the other way round.
  expect(new Set(head!.map(String))).toEqual(new Set(corners.map(String)))
})

it('draws the open head of a dashed line without gaps', () => {
  const [head] = headOf('<a:prstDash val="sysDot"/><a:tailEnd type="arrow"/>')
  // Both of its lines are 4 px thick.
  const reaches = [0, 1].map(axis => head!.map(point => Number(point[axis])))
  // The middles of both strokes span 12 by 12 px. Their thickness adds a pointed tip of about 4.5
  // px and 0.9 px at the back, which makes 17.4, and 1.8 px above and below, which makes 15.6.
  expect(reaches.map(all => Math.max(...all) - Math.min(...all)).map(Math.round)).toEqual([17, 16])
})

it('gives a round line its head, which the line enters in the middle', () => {
  // A quarter of a circle, from the top to the right.
  const arc = '<a:prstGeom prst="arc"/>'
  const { objects } = convertDeck({
    slides: [
      line('<a:tailEnd type="triangle"/>', arc).replace(place(0, 0, 100, 0), place(0, 0, 100, 100)),
    ],
  })
  const [shape] = nodesOfType(objects()[0]!, 'shape')
  const { pathList } = shape!.attrs!.custGeomDefinition as GeometryDefinition
  const [body, head] = pathList!
  expect(body!.paths.map(({ action }) => action)).toEqual(['moveTo', 'cubicBezTo'])
  const corners = head!.paths.flatMap(({ point }) => (point ? [point] : []))
  // The arc fills only the upper right quarter of its box, so it ends halfway down the right side.
  expect(corners[0]).toEqual({ x: 100, y: 50 })
  const middle = (key: 'x' | 'y') => (Number(corners[1]![key]) + Number(corners[2]![key])) / 2
  const lineEnd = body!.paths[1]!.points!.at(-1)!
  // The line reaches a pixel into the head.
  expect(Math.hypot(middle('x') - Number(lineEnd.x), middle('y') - Number(lineEnd.y))).toBeCloseTo(
    1,
    1,
  )
  // The middle of the head's back must lie on the circle around (50, 50) itself. A head along the
  // tangent would have it at (100, 38), which is 51.4 px away and more than this check allows.
  expect(Math.hypot(middle('x') - 50, middle('y') - 50)).toBeCloseTo(50, 0)
})

it('gives the open line around a filled shape its head, too', () => {
  const filled = line(
    '<a:tailEnd type="triangle"/>',
    '<a:prstGeom prst="arc"/><a:solidFill><a:srgbClr val="00FF00"/></a:solidFill>',
  ).replace(place(0, 0, 100, 0), place(0, 0, 100, 100))
  const shapes = convertDeck({ slides: [filled] })
    .objects()
    .flatMap(one => nodesOfType(one, 'shape'))
  // The area comes first and the line with its head second, as a shape of its own: one shape has
  // only one fill, and here the area is green and the head red.
  expect(shapes.map(({ attrs }) => attrs?.fill_config)).toMatchObject([
    { fill: '#00ff00' },
    { fill: '#ff0000' },
  ])
})

it('draws a line flat that an older program stored one of its units high', () => {
  // 1588 units are a sixth of a pixel, which has to count as no height at all.
  const stored = line('').replace('cy="0"', 'cy="1588"')
  const [drawn] = convertDeck({ slides: [stored] }).objects()
  expect(drawn?.attrs?.transform).toMatchObject({ width: 100, height: 0 })
})

it('leads a connector around whatever stands between two shapes at one height', () => {
  const bend =
    '<a:prstGeom prst="bentConnector3"><a:avLst><a:gd name="adj1" fmla="val -14400000"/></a:avLst></a:prstGeom>'
  // The box is as narrow as the one above is low, but here the width matters: the bend is a share
  // of it. 1588 * -144 is -228672 units, or -24 px. Flattened to a width of 0, the connector would
  // lose its detour.
  const stored = line('<a:tailEnd type="triangle"/>', bend).replace(
    place(0, 0, 100, 0),
    '<a:xfrm><a:off x="0" y="0"/><a:ext cx="1588" cy="952500"/></a:xfrm>',
  )
  const [shape] = nodesOfType(convertDeck({ slides: [stored] }).objects()[0]!, 'shape')
  const { pathList } = shape!.attrs!.custGeomDefinition as GeometryDefinition
  const across = pathList![0]!.paths.flatMap(({ point }) => (point ? [Number(point.x)] : []))
  expect(Math.min(...across)).toBeCloseTo(-24, 0)
})
