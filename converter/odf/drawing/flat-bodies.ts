import { quarterHandle } from '../../drawing/geometry/quarter-handle.ts'
import { ptFromEmu } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import { cubeFaces, shadeAttribute } from './cube-faces.ts'
import { boundsOf } from './geometry/segments.ts'
import { readSvgPath } from './geometry/svg-path.ts'
import { viewOfScene } from './scene-view.ts'
import { turnedFaces } from './turned-faces.ts'

/** More of them can't be told apart. */
const mostBodies = 100
/** 1/100 mm. All balls are seen as if they had this radius; how large they are drawn, the scene's place tells. */
const ballRadius = 2500

/** The shapes that come nearest to the bodies of a scene (`dr3d:scene`): their outlines, seen from the front, or faces. */
export function flatBodies(scene: XmlElement): XmlElement[] {
  return elements(scene)
    .slice(0, mostBodies)
    .flatMap(body => {
      const place = {
        ...scene.attributes,
        'draw:style-name': body.attributes['draw:style-name'],
        // It's ours alone, never a file's.
        [shadeAttribute]: undefined,
      }
      if (body.name === 'dr3d:sphere') return makeElement('draw:ellipse', withinBox(place, scene))
      if (body.name === 'dr3d:cube') return cubeFaces(body, scene, place)
      const path = body.attributes['svg:d'] ?? ''
      if (body.name === 'dr3d:rotate') {
        const faces = turnedFaces(path, scene, place)
        if (faces) return faces
        if (Math.abs(uprightShare(scene)) < leastUpright) {
          return makeElement('draw:path', { ...place, ...profileFromAbove(path) })
        }
        return makeElement('draw:polygon', {
          ...place,
          ...turnedProfile(path, isUpsideDown(scene)),
        })
      }
      if (body.name !== 'dr3d:extrude') return []
      const upright = isUpsideDown(scene) ? undefined : mirrorDown(scene)
      return makeElement('draw:path', { ...place, 'svg:d': path, 'draw:transform': upright })
    })
}

/** The scene's place is that of the box around a ball, whose front is nearer than the ball's own outline. */
function withinBox(
  place: Readonly<Record<string, string | undefined>>,
  scene: XmlElement,
): Readonly<Record<string, string | undefined>> {
  const { project } = viewOfScene(scene)
  // How large a length of 1 is seen in front and behind
  const [front, back] = [project([1, 0, ballRadius])[0], project([1, 0, -ballRadius])[0]]
  const share = Math.sqrt(back / front)
  const sizes = [
    ['svg:x', 'svg:width'],
    ['svg:y', 'svg:height'],
  ] as const
  const inner = sizes.flatMap(([start, length]) => {
    const size = readEmu(place[length]) ?? 0
    const from = (readEmu(place[start]) ?? 0) + (size * (1 - share)) / 2
    return [
      [start, `${ptFromEmu(from)}pt`],
      [length, `${ptFromEmu(size * share)}pt`],
    ]
  })
  return { ...place, ...Object.fromEntries(inner) }
}

/** Heights count upwards in a scene, unless it is turned over. */
const isUpsideDown = (scene: XmlElement): boolean => uprightShare(scene) < 0

/** Below that, more is seen of a body's top than of its side. */
const leastUpright = 0.5

/** How much is left of a scene's height when it is seen from the front: 0 for one that lies, -1 for one on its head. */
const uprightShare = (scene: XmlElement): number => viewOfScene(scene).turn([0, 1, 0])[1]

/** The control points of its quarters, as x and y. */
const unitCircle = [
  ...[-1, 0],
  ...[-1, -quarterHandle, -quarterHandle, -1, 0, -1],
  ...[quarterHandle, -1, 1, -quarterHandle, 1, 0],
  ...[1, quarterHandle, quarterHandle, 1, 0, 1],
  ...[-quarterHandle, 1, -1, quarterHandle, -1, 0],
]

/** `way` is 1 or -1: a hole runs the other way round. */
function circle(radius: number, way: number): string {
  const numbers = unitCircle.map((share, at) => share * radius * (at % 2 ? way : 1))
  return `M${numbers.slice(0, 2).join(' ')}C${numbers.slice(2).join(' ')}Z`
}

/** A disc, or a ring for a profile that keeps away from its axis. */
function profileFromAbove(path: string): Record<string, string> {
  const distances = readSvgPath(path).flatMap(segment =>
    segment.kind === 'close' ? [] : Math.abs(segment.to.x),
  )
  const outer = distances.reduce((most, distance) => Math.max(most, distance), 0)
  const inner = distances.reduce((least, distance) => Math.min(least, distance), outer)
  return {
    'svg:d': circle(outer, 1) + (inner > 0 && inner < outer ? circle(inner, -1) : ''),
    'svg:viewBox': `${-outer} ${-outer} ${2 * outer} ${2 * outer}`,
  }
}

/** What a profile leaves behind when it is turned about the axis at its left. */
function turnedProfile(path: string, isUpsideDown: boolean): Record<string, string> {
  const profile = readSvgPath(path).flatMap(segment => (segment.kind === 'close' ? [] : segment.to))
  const points = [...profile, ...profile.map(({ x, y }) => ({ x: -x, y })).reverse()].map(
    ({ x, y }) => ({ x, y: isUpsideDown ? y : -y }),
  )
  const box = boundsOf(points.map(to => ({ kind: 'line', to })))
  return {
    'draw:points': points.map(({ x, y }) => `${x},${y}`).join(' '),
    'svg:viewBox': `${box.left} ${box.top} ${box.width} ${box.height}`,
  }
}

function mirrorDown({ attributes }: XmlElement): string {
  const [top, height] = [readEmu(attributes['svg:y']) ?? 0, readEmu(attributes['svg:height']) ?? 0]
  return `scale (1 -1) translate (0pt ${ptFromEmu(2 * top + height)}pt)`
}
