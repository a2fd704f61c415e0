import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import { boundsOf, readSvgPath } from './geometry/svg-path.ts'

/** More of them can't be told apart. */
const mostBodies = 100

/** The shapes that come nearest to the bodies of a scene (`dr3d:scene`): their outlines, seen from the front. */
export function flatBodies(scene: XmlElement): XmlElement[] {
  return elements(scene)
    .slice(0, mostBodies)
    .flatMap(body => {
      const place = { ...scene.attributes, 'draw:style-name': body.attributes['draw:style-name'] }
      if (body.name === 'dr3d:sphere') return makeElement('draw:ellipse', place)
      if (body.name === 'dr3d:cube') return makeElement('draw:rect', place)
      const path = body.attributes['svg:d'] ?? ''
      if (body.name === 'dr3d:rotate') {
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

/** Heights count upwards in a scene, unless it is turned over. */
function isUpsideDown({ attributes }: XmlElement): boolean {
  const matrix = /\(([^()]*)\)/.exec(attributes['dr3d:transform'] ?? '')?.[1]
  return Number(matrix?.trim().split(/[\s,]+/)[4] ?? 1) < 0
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
  return `scale (1 -1) translate (0pt ${(2 * top + height) / 12_700}pt)`
}
