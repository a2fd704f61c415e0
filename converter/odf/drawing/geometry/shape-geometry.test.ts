/*
 * Sends one arrow through `readShapeGeometry` and compares the size of its first path and the
 * points in it. The cases differ in view box, stretch point and width, which shows when the box
 * grows and which coordinates move with it.
 */
import { expect, it } from 'vitest'
import { xml } from '../../../drawing/testing/drawing-fixtures.ts'
import { childrenNamed, descendant, elements } from '../../../xml/xml-element.ts'
import { readShapeGeometry } from './shape-geometry.ts'

/** The corners of an arrow's first path, in the units of its own space. */
function outlineOf(attributes: string, width: number, height: number) {
  // The formula follows the box: `f0` is 80 in a width of 100 and 280 in one of 300.
  const geometry = xml(`<draw:enhanced-geometry ${attributes}>
    <draw:equation draw:name="f0" draw:formula="right-20"/></draw:enhanced-geometry>`)
  const made = readShapeGeometry(geometry, { x: 0, y: 0, width, height, turn: 0 })
  const [path] = childrenNamed(descendant(made, 'a:pathLst'), 'a:path')
  const points = elements(path!).flatMap(command =>
    childrenNamed(command, 'a:pt').map(({ attributes: { x, y } }) => `${x},${y}`),
  )
  return `${path!.attributes.w}x${path!.attributes.h}: ${points.join(' ')}`
}

/**
 * The tip's plain 100 becomes 300 in the stretched box, as it is the right end of the written one.
 * In a box of 21600 it isn't, and stays.
 */
const arrow = 'draw:enhanced-path="M 0 0 L ?f0 0 100 50 ?f0 100 0 100 Z N"'
const space = 'svg:viewBox="0 0 100 100"'
const stretches = 'draw:path-stretchpoint-x="50"'

it.each([
  ['fills its place', space, 300, '100x100: 0,0 80,0 100,50 80,100 0,100'],
  ['keeps its head', `${space} ${stretches}`, 300, '300x100: 0,0 280,0 300,50 280,100 0,100'],
  ['has no room', `${space} ${stretches}`, 50, '100x100: 0,0 80,0 100,50 80,100 0,100'],
  [
    'has the space of its kind',
    'draw:type="mso-spt100"',
    100,
    '21600x21600: 0,0 21580,0 100,50 21580,100 0,100',
  ],
])('draws an arrow that %s', (_, attributes, width, expected) => {
  expect(outlineOf(`${attributes} ${arrow}`, width, 100)).toBe(expected)
})
