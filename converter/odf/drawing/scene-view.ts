import type { XmlElement } from '../../xml/xml-element.ts'

/** In 1/100 mm: to the right, up and towards whoever looks at the scene */
export type Vector = readonly [x: number, y: number, z: number]

/** On the page, where heights count downwards */
export type Spot = readonly [x: number, y: number]

/** How a scene (`dr3d:scene`) shows the bodies in it. */
export interface SceneView {
  /** from a body's own directions to the scene's */
  readonly turn: (vector: Vector) => Vector
  readonly project: (place: Vector) => Spot
  /** Whether somebody sees the front of a face at that place. Both are turned. */
  readonly isSeen: (normal: Vector, place: Vector) => boolean
}

/** 1/100 mm between a scene and whoever looks at it, where the file doesn't say it */
const usualCamera = 16_000

export function viewOfScene({ attributes }: XmlElement): SceneView {
  const camera: Vector = [0, 0, readVector(attributes['dr3d:vrp'])?.[2] || usualCamera]
  const isParallel = attributes['dr3d:projection'] === 'parallel'
  return {
    turn: readTurn(attributes['dr3d:transform']),
    project: ([x, y, z]) => {
      const scale = isParallel ? 1 : camera[2] / Math.max(1, camera[2] - z)
      return [x * scale, -y * scale]
    },
    isSeen: (normal, place) => dot(normal, isParallel ? camera : combine(camera, 1, place, -1)) > 0,
  }
}

/** The box around places on the page, as `svg:viewBox` has it. */
export function boxAround(spots: readonly Spot[]): string {
  const [left, top] = [0, 1].map(axis => Math.min(...spots.map(spot => spot[axis]!)))
  const [right, bottom] = [0, 1].map(axis => Math.max(...spots.map(spot => spot[axis]!)))
  return `${left} ${top} ${right! - left!} ${bottom! - top!}`
}

export const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
export const combine = (a: Vector, shareA: number, b: Vector, shareB: number): Vector => [
  a[0] * shareA + b[0] * shareB,
  a[1] * shareA + b[1] * shareB,
  a[2] * shareA + b[2] * shareB,
]

/** "(1 0 0)" */
export function readVector(text: string | undefined): Vector | undefined {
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
