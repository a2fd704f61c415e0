/*
 * Checks how a connector's end is resolved to a point in the coordinates of the box's parent,
 * starting either from a node or from geometry info that is handed over directly.
 */
import { expect, it } from 'vitest'
import { resolveConnectionPoint } from './connection-point.ts'
import { TransformedGeometryInfo } from './transformed-geometry-info.ts'

const transform = { left: 100, top: 50, width: 40, height: 20, deg: 90, skewY: 0 }

const infoOf = (type: string, h: number) =>
  TransformedGeometryInfo.create(type, { w: 40, h }, undefined, undefined, undefined, undefined, {
    transform,
  })!
const info = infoOf('rect', 20)

const boxWith = (connectable: boolean, geometryInfo: unknown) => ({
  type: { connectable },
  is: (name: string) => name === 'Box',
  queryChildNode: (name: string) =>
    name === 'SvgElement' ? { getState: () => geometryInfo } : null,
})

it('finds a connection site on the slide', () => {
  // The middle of the right edge, (40, 10), a quarter turn on.
  const point = resolveConnectionPoint({ node: boxWith(true, info), cxnIndex: 3 })!
  // Turned about the box's top left corner, (40, 10) becomes (-10, 40); adding the box's place
  // (100, 50) gives (90, 90).
  expect(point.x).toBeCloseTo(90)
  expect(point.y).toBeCloseTo(90)
})

it('finds none on boxes that take no connectors, have no outline or no such site', () => {
  // The first two fail before a site is looked up: the type isn't connectable, then the state is
  // no `TransformedGeometryInfo`. The third has an outline, but no site 9.
  expect(resolveConnectionPoint({ node: boxWith(false, info), cxnIndex: 3 })).toBeNull()
  expect(resolveConnectionPoint({ node: boxWith(true, undefined), cxnIndex: 3 })).toBeNull()
  expect(resolveConnectionPoint({ geometryInfo: info, cxnIndex: 9 })).toBeNull()
  // Where the head of an arrow begins depends on its height.
  expect(resolveConnectionPoint({ geometryInfo: infoOf('arrow_up', 0), cxnIndex: 1 })).toBeNull()
})
