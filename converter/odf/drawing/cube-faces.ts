import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readColor } from '../lengths.ts'

/** In 1/100 mm: to the right, up and towards whoever looks at the scene */
type Vector = readonly [x: number, y: number, z: number]

/** What a face leaves of its colour, in percent */
export const shadeAttribute = 'dr3d:shade'

const usualEdge = 2500
const usualCamera = 16_000

/** By their normals, with two directions that span them. */
const faces: readonly (readonly [normal: Vector, across: Vector, up: Vector])[] = [
  [
    [0, 0, 1],
    [1, 0, 0],
    [0, 1, 0],
  ],
  [
    [0, 1, 0],
    [0, 0, 1],
    [1, 0, 0],
  ],
  [
    [1, 0, 0],
    [0, 1, 0],
    [0, 0, 1],
  ],
]
const corners = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const

/** Those faces of a cube (`dr3d:cube`) that are seen, as outlines that share the scene's place (`place`). */
export function cubeFaces(
  cube: XmlElement,
  scene: XmlElement,
  place: Readonly<Record<string, string | undefined>>,
): XmlElement[] {
  const { attributes } = scene
  const turn = readTurn(attributes['dr3d:transform'])
  const camera: Vector = [0, 0, readVector(attributes['dr3d:vrp'])?.[2] || usualCamera]
  const isParallel = attributes['dr3d:projection'] === 'parallel'
  const least = readVector(cube.attributes['dr3d:min-edge']) ?? fill(-usualEdge)
  const most = readVector(cube.attributes['dr3d:max-edge']) ?? fill(usualEdge)
  const [middle, half] = [combine(least, 0.5, most, 0.5), combine(most, 0.5, least, -0.5)]
  const at = (direction: Vector): Vector =>
    turn([0, 1, 2].map(axis => middle[axis]! + direction[axis]! * half[axis]!) as unknown as Vector)
  /** as seen on the page, where heights count downwards */
  const project = ([x, y, z]: Vector) => {
    const scale = isParallel ? 1 : camera[2] / Math.max(1, camera[2] - z)
    return [x * scale, -y * scale] as const
  }
  const light = lightOf(scene)
  const seen = faces.flatMap(([normal, across, up]) =>
    [1, -1].flatMap(side => {
      const front = combine(normal, side, normal, 0)
      const turned = turn(front)
      const view = isParallel ? camera : combine(camera, 1, at(front), -1)
      if (dot(turned, view) <= 0) return []
      const outline = corners.map(([a, b]) =>
        project(at(combine(front, 1, combine(across, a, up, b), 1))),
      )
      return [{ outline, shade: light(turned) }]
    }),
  )
  const points = seen.flatMap(({ outline }) => outline)
  const [left, top] = [0, 1].map(axis => Math.min(...points.map(point => point[axis]!)))
  const [right, bottom] = [0, 1].map(axis => Math.max(...points.map(point => point[axis]!)))
  return seen.map(({ outline, shade }) =>
    makeElement('draw:polygon', {
      ...place,
      'svg:viewBox': `${left} ${top} ${right! - left!} ${bottom! - top!}`,
      'draw:points': outline.map(point => point.join(',')).join(' '),
      [shadeAttribute]: Math.round(shade * 100),
    }),
  )
}

const fill = (value: number): Vector => [value, value, value]
const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
const combine = (a: Vector, shareA: number, b: Vector, shareB: number): Vector => [
  a[0] * shareA + b[0] * shareB,
  a[1] * shareA + b[1] * shareB,
  a[2] * shareA + b[2] * shareB,
]

/** "(1 0 0)" */
function readVector(text: string | undefined): Vector | undefined {
  const [x, y, z] = readNumbers(text)
  return x !== undefined && y !== undefined && z !== undefined ? [x, y, z] : undefined
}

function readNumbers(text = ''): number[] {
  const list = /\(([^()]*)\)/.exec(text)?.[1] ?? ''
  return list
    .trim()
    .split(/[\s,]+/)
    .map(Number.parseFloat)
    .filter(Number.isFinite)
}

/** "matrix (1 0 0 0 1 0 0 0 1 0cm 0cm 0cm)": where each of the three directions leads. */
function readTurn(text: string | undefined): (vector: Vector) => Vector {
  const [a, b, c, d, e, f, g, h, i] = readNumbers(text)
  if (i === undefined) return vector => vector
  return ([x, y, z]) => [
    a! * x + d! * y + g! * z,
    b! * x + e! * y + h! * z,
    c! * x + f! * y + i * z,
  ]
}

/** How much light falls on a face with this normal: that of lamps, and what is everywhere. */
function lightOf(scene: XmlElement): (normal: Vector) => number {
  const brightness = (color: string | undefined, usual: number) => {
    const hex = readColor(color)
    return hex ? Number.parseInt(hex.slice(2, 4), 16) / 255 : usual
  }
  const everywhere = brightness(scene.attributes['dr3d:ambient-color'], 0.4)
  const lamps = childrenNamed(scene, 'dr3d:light')
    .slice(0, 8)
    .filter(({ attributes }) => attributes['dr3d:enabled'] !== 'false')
  return normal =>
    lamps.reduce((sum, { attributes }) => {
      const direction = readVector(attributes['dr3d:direction']) ?? [0, 0, 1]
      const lit = Math.max(0, dot(normal, direction)) / (Math.hypot(...direction) || 1)
      return Math.min(1, sum + lit * brightness(attributes['dr3d:diffuse-color'], 0.8))
    }, everywhere)
}
