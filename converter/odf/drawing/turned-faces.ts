import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { shadeAttribute } from './cube-faces.ts'
import { readSvgPath } from './geometry/svg-path.ts'
import { lightOf } from './scene-light.ts'
import { boxAround, type SceneView, type Spot, type Vector, viewOfScene } from './scene-view.ts'

/** A circle of the body: how far it is from the axis, and where on it (1/100 mm). */
interface Ring {
  readonly radius: number
  readonly height: number
}

/** Of a body: each is looked at from all sides. */
const mostRings = 200
/** Rings are drawn as polygons with so many corners. */
const cornersOfRing = 48
const directions = Array.from(
  { length: cornersOfRing },
  (_, at) => (at / cornersOfRing) * 2 * Math.PI,
)
/** Percent of its colour that the inside of a bowl keeps */
const insideShade = 40

interface TurnedBody {
  /** in the order of its profile */
  readonly rings: readonly Ring[]
  /** the widest rings at both ends of the axis */
  readonly foot: Ring
  readonly top: Ring
}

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
  const outline = outlineOf(rings.flatMap(ring => spotsOf(ring, view)))
  const side = sideNormals(body, turn).map(light).join(' ')
  const ends = [foot, top].flatMap(end => {
    const normal = turn([0, end === top ? 1 : -1, 0])
    if (end.radius === 0 || !isSeen(normal, turn([0, end.height, 0]))) return []
    return face(spotsOf(end, view), isOpenAt(end, rings) ? insideShade : light(normal))
  })
  return [face(outline, side), ...ends]
}

/** Undefined for a profile whose body can't be drawn so. */
function readBody(path: string): TurnedBody | undefined {
  const rings = readSvgPath(path).flatMap(segment =>
    segment.kind === 'close' ? [] : { radius: Math.abs(segment.to.x), height: segment.to.y },
  )
  if (rings.length < 2 || rings.length > mostRings || isClosed(path, rings) || hasDents(rings))
    return undefined
  const heights = rings.map(({ height }) => height)
  return {
    rings,
    foot: widestAt(Math.min(...heights), rings),
    top: widestAt(Math.max(...heights), rings),
  }
}

function widestAt(height: number, rings: readonly Ring[]): Ring {
  const there = rings.filter(ring => ring.height === height)
  const tip = { radius: 0, height }
  return there.reduce((most, ring) => (ring.radius > most.radius ? ring : most), tip)
}

/** A bowl or a tube has a rim there, and no lid. */
function isOpenAt(end: Ring, rings: readonly Ring[]): boolean {
  return rings.every(({ height, radius }) => height !== end.height || radius === end.radius)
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

/** The ring between both ends that is nearest to their middle */
function middleOf({ rings, foot, top }: TurnedBody): Ring | undefined {
  const way = ({ height }: Ring) => Math.abs(height - (foot.height + top.height) / 2)
  const between = rings.filter(({ height }) => height > foot.height && height < top.height)
  return between.toSorted((a, b) => way(a) - way(b))[0]
}

/** Parts of the side, from left to right, that each have a light of their own */
const stretches = 8

/** The normals of the side that is seen, from left to right. It counts as straight from the body's wider end to its middle. */
function sideNormals(body: TurnedBody, turn: SceneView['turn']): Vector[] {
  const { foot, top } = body
  const [from, other] = foot.radius > top.radius ? [foot, top] : [top, foot]
  const to = middleOf(body) ?? other
  const way = Math.sign(to.height - from.height)
  const [outwards, up] = [way * (to.height - from.height), way * (from.radius - to.radius)]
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

/** Such a profile makes a ring. */
function isClosed(path: string, rings: readonly Ring[]): boolean {
  const [first, last] = [rings[0]!, rings.at(-1)!]
  return /z\s*$/i.test(path) || (first.radius === last.radius && first.height === last.height)
}

/** Whether a profile, closed along its axis, turns both ways. */
function hasDents(rings: readonly Ring[]): boolean {
  const [first, last] = [rings[0]!, rings.at(-1)!]
  const corners = [{ ...first, radius: 0 }, ...rings, { ...last, radius: 0 }]
  const around = corners.filter((ring, at) => {
    const next = corners[(at + 1) % corners.length]!
    return ring.radius !== next.radius || ring.height !== next.height
  })
  const turns = around.map((ring, at) => {
    const [next, third] = [1, 2].map(step => around[(at + step) % around.length]!)
    return turnOf(
      [ring.radius, ring.height],
      [next!.radius, next!.height],
      [third!.radius, third!.height],
    )
  })
  const size = Math.max(...around.map(({ radius, height }) => Math.max(radius, Math.abs(height))))
  // Points on a curve are rounded.
  const slack = size * size * 1e-4
  return turns.some(turn => turn > slack) && turns.some(turn => turn < -slack)
}

/** Above 0 where the way from `a` to `c` turns left at `b`. */
const turnOf = (a: Spot, b: Spot, c: Spot): number =>
  (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])

/** The shortest line around all of them. */
function outlineOf(spots: readonly Spot[]): Spot[] {
  const sorted = spots.toSorted((a, b) => a[0] - b[0] || a[1] - b[1])
  const half = (list: readonly Spot[]) => {
    const line: Spot[] = []
    for (const spot of list) {
      while (line.length > 1 && turnOf(line.at(-2)!, line.at(-1)!, spot) <= 0) line.pop()
      line.push(spot)
    }
    return line.slice(0, -1)
  }
  return [...half(sorted), ...half(sorted.toReversed())]
}
