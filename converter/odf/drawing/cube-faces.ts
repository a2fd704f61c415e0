import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { lightOf } from './scene-light.ts'
import { boxAround, combine, readVector, type Vector, viewOfScene } from './scene-view.ts'

/** What a face leaves of its colour, in percent; several numbers for a round one, from left to right */
export const shadeAttribute = 'dr3d:shade'

/** 1/100 mm from the middle of a cube to its faces, where the file doesn't say it */
const usualEdge = 2500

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
  const { turn, project, isSeen } = viewOfScene(scene)
  const least = readVector(cube.attributes['dr3d:min-edge']) ?? cornerAt(-usualEdge)
  const most = readVector(cube.attributes['dr3d:max-edge']) ?? cornerAt(usualEdge)
  const [middle, half] = [combine(least, 0.5, most, 0.5), combine(most, 0.5, least, -0.5)]
  const at = ([x, y, z]: Vector): Vector =>
    turn([middle[0] + x * half[0], middle[1] + y * half[1], middle[2] + z * half[2]])
  const light = lightOf(scene)
  const seen = faces.flatMap(([normal, across, up]) =>
    [1, -1].flatMap(side => {
      const front: Vector = [normal[0] * side, normal[1] * side, normal[2] * side]
      const turned = turn(front)
      if (!isSeen(turned, at(front))) return []
      const outline = corners.map(([a, b]) =>
        project(at(combine(front, 1, combine(across, a, up, b), 1))),
      )
      return [{ outline, shade: light(turned) }]
    }),
  )
  const box = boxAround(seen.flatMap(({ outline }) => outline))
  return seen.map(({ outline, shade }) =>
    makeElement('draw:polygon', {
      ...place,
      'svg:viewBox': box,
      'draw:points': outline.map(point => point.join(',')).join(' '),
      [shadeAttribute]: Math.min(100, Math.round(shade * 100)),
    }),
  )
}

const cornerAt = (value: number): Vector => [value, value, value]
