import { turnOf } from './convex-outline.ts'
import { readSvgPath } from './geometry/svg-path.ts'

/** A circle of the body: how far it is from the axis, and where on it (1/100 mm). */
export interface Ring {
  readonly radius: number
  readonly height: number
}

/** Of a body: each is looked at from all sides. */
const mostRings = 200

export interface TurnedBody {
  /** in the order of its profile */
  readonly rings: readonly Ring[]
  /** the widest rings at both ends of the axis */
  readonly foot: Ring
  readonly top: Ring
}

/** Undefined for a profile whose body can't be drawn so. */
export function readBody(path: string): TurnedBody | undefined {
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
export function isOpenAt(end: Ring, rings: readonly Ring[]): boolean {
  return rings.every(({ height, radius }) => height !== end.height || radius === end.radius)
}

/** The ring between both ends that is nearest to their middle */
export function middleOf({ rings, foot, top }: TurnedBody): Ring | undefined {
  const way = ({ height }: Ring) => Math.abs(height - (foot.height + top.height) / 2)
  const between = rings.filter(({ height }) => height > foot.height && height < top.height)
  return between.toSorted((a, b) => way(a) - way(b))[0]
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
