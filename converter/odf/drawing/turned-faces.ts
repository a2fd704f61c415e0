import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { convexOutline } from './convex-outline.ts'
import { shadeAttribute } from './cube-faces.ts'
import { lightOf } from './scene-light.ts'
import { boxAround, type SceneView, type Spot, type Vector, viewOfScene } from './scene-view.ts'
import { isOpenAt, middleOf, type Ring, readBody, type TurnedBody } from './turned-body.ts'

/** Rings are drawn as polygons with so many corners. */
const cornersOfRing = 48
const directions = Array.from(
  { length: cornersOfRing },
  (_, at) => (at / cornersOfRing) * 2 * Math.PI,
)
/** Percent of its colour that the inside of a bowl keeps */
const insideShade = 40

/**
 * What is seen of a body that a profile leaves behind when it is turned about the axis at its left: its outline, and
 * the end that faces whoever looks. Only for bodies without dents, such as cones, tubes and bowls.
 */
export function turnedFaces(
  path: string,
  scene: XmlElement,
  place: Readonly<Record<string, string | undefined>>,
): XmlElement[] | undefined {
  const body = readBody(path)
  if (!body) return undefined
  const { rings, foot, top } = body
  const view = viewOfScene(scene)
  const { turn, isSeen } = view
  const brightness = lightOf(scene)
  const light = (normal: Vector) => Math.round(100 * brightness(normal))
  const box = boxOf(body, view)
  const face = (spots: readonly Spot[], shade: number | string) =>
    makeElement('draw:polygon', {
      ...place,
      'svg:viewBox': box,
      'draw:points': spots.map(([x, y]) => `${Math.round(x)},${Math.round(y)}`).join(' '),
      [shadeAttribute]: shade,
    })
  const outline = convexOutline(rings.flatMap(ring => spotsOf(ring, view)))
  const side = sideNormals(body, turn).map(light).join(' ')
  const ends = [foot, top].flatMap(end => {
    const normal = turn([0, end === top ? 1 : -1, 0])
    if (end.radius === 0 || !isSeen(normal, turn([0, end.height, 0]))) return []
    return face(spotsOf(end, view), isOpenAt(end, rings) ? insideShade : light(normal))
  })
  return [face(outline, side), ...ends]
}

/** A scene is as large as the box that its body would fit in. */
function boxOf({ rings, foot, top }: TurnedBody, { turn, project }: SceneView): string {
  const reach = Math.max(...rings.map(({ radius }) => radius))
  const corners = [-reach, reach].flatMap(x =>
    [foot.height, top.height].flatMap(y => [-reach, reach].map(z => project(turn([x, y, z])))),
  )
  return boxAround(corners)
}

function spotsOf({ radius, height }: Ring, { turn, project }: SceneView): Spot[] {
  return directions.map(angle =>
    project(turn([radius * Math.cos(angle), height, radius * Math.sin(angle)])),
  )
}

/** Parts of the side, from left to right, that each have a light of their own */
const stretches = 8

/** The normals of the side that is seen, from left to right. It counts as straight from the body's wider end to its middle. */
function sideNormals(body: TurnedBody, turn: SceneView['turn']): Vector[] {
  const { foot, top } = body
  const [from, other] = foot.radius > top.radius ? [foot, top] : [top, foot]
  const to = middleOf(body) ?? other
  // A side that gets narrower upwards faces up, and one that gets narrower downwards faces down.
  const narrowing = from.radius - to.radius
  const up = Math.sign(to.height - from.height) * narrowing
  const outwards = Math.abs(to.height - from.height)
  const length = Math.hypot(outwards, up) || 1
  return Array.from({ length: stretches + 1 }, (_, at) => {
    // from -1 at the left edge of the body to 1 at its right edge
    const across = (2 * at) / stretches - 1
    const depth = Math.sqrt(1 - across * across)
    const normalAt = (towards: number) =>
      turn([(across * outwards) / length, up / length, (towards * outwards) / length])
    // One place there faces whoever looks, the other one is behind the body.
    const [near, far] = [normalAt(depth), normalAt(-depth)]
    return near[2] > far[2] ? near : far
  })
}
