import { brightnessOf } from '../../drawing/color/brightness.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readColor } from '../lengths.ts'
import { dot, readVector, type Vector } from './scene-view.ts'

/** Programs have no more in a scene. */
const mostLamps = 8
/** How bright the light is that is everywhere, and that of a lamp, where the file doesn't say it: 1 is white. */
const usualBrightness = { everywhere: 0.4, lamp: 0.8 } as const

/** How much light falls on a face with this normal: that of lamps, and what is everywhere. Above 1 it shines. */
export function lightOf(scene: XmlElement): (normal: Vector) => number {
  const brightness = (color: string | undefined, usual: number) => {
    const hex = readColor(color)
    return hex ? brightnessOf(`#${hex}`) : usual
  }
  const everywhere = brightness(scene.attributes['dr3d:ambient-color'], usualBrightness.everywhere)
  const lamps = childrenNamed(scene, 'dr3d:light')
    .slice(0, mostLamps)
    .filter(({ attributes }) => attributes['dr3d:enabled'] !== 'false')
  return normal =>
    lamps.reduce((sum, { attributes }) => {
      const direction = readVector(attributes['dr3d:direction']) ?? [0, 0, 1]
      const lit = Math.max(0, dot(normal, direction)) / (Math.hypot(...direction) || 1)
      return sum + lit * brightness(attributes['dr3d:diffuse-color'], usualBrightness.lamp)
    }, everywhere)
}
