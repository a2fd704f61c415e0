import { makeColor } from '../../../drawing/color/solid-fill.ts'
import { angleFromDegrees } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readEmu } from '../../lengths.ts'
import { readAngle } from './gradient.ts'

/** Lines across each other, by the word for how many directions they have */
const directions: ReadonlyMap<string, number> = new Map([
  ['double', 2],
  ['triple', 3],
])

/** EMU: 1 mm */
const usualDistance = 36_000

/**
 * Modern patterns are a few small tiles. That of a hatch (`prst="hatch"`) says besides how far its lines are apart,
 * how they are turned and how many directions they have.
 */
export function makeHatch(hatch: XmlElement | undefined, ground: string | undefined): XmlElement {
  const { attributes = {} } = hatch ?? {}
  const pattern = {
    prst: 'hatch',
    dist: readEmu(attributes['draw:distance']) ?? usualDistance,
    ang: angleFromDegrees(180 - (readAngle(attributes['draw:rotation']) % 180)),
    lines: directions.get(attributes['draw:style'] ?? '') ?? 1,
  }
  return makeElement('a:pattFill', pattern, [
    makeElement('a:fgClr', {}, [makeColor(readColor(attributes['draw:color']) ?? '000000')]),
    makeElement('a:bgClr', {}, [makeColor(ground ?? 'ffffff', ground ? 1 : 0)]),
  ])
}
