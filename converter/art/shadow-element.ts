import { fullTurn } from '../drawing/box.ts'
import { makeColor } from '../drawing/color/solid-fill.ts'
import { angleFromDegrees } from '../drawing/units.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { option, shadowedFlag } from './option-numbers.ts'
import type { Shape } from './shape.ts'
import { readStoredColor } from './stored-color.ts'

const usualColor = '808080'
/** EMU: 2 pt */
const usualDistance = 25_400

/**
 * `a:effectLst` for a shape that throws a shadow. Undefined for one without a fill: there, its letters throw the
 * shadow, which isn't drawn here.
 */
export function shadowElement(
  shape: Shape,
  fill: XmlElement,
  colors: readonly string[],
): XmlElement | undefined {
  return fill.name === 'a:noFill' ? undefined : wholeShadow(shape, colors)
}

/** The shadow of all that is seen of a shape or picture. `colors` are those that files name by number. */
export function wholeShadow({ options }: Shape, colors: readonly string[]): XmlElement | undefined {
  if (!options.flag(option.shadowFlags, shadowedFlag)) return undefined
  const stored = options.number(option.shadowColor)
  const color = stored === undefined ? undefined : readStoredColor(stored, options, colors)
  return castShadow({
    right: options.number(option.shadowRight) ?? usualDistance,
    down: options.number(option.shadowDown) ?? usualDistance,
    blur: 0,
    color: color ?? usualColor,
    opacity: options.fraction(option.shadowOpacity) ?? 1,
  })
}

export interface CastShadow {
  /** EMU, as the next two */
  readonly right: number
  readonly down: number
  readonly blur: number
  /** "rrggbb" */
  readonly color: string
  /** 0 to 1 */
  readonly opacity: number
}

export function castShadow({ right, down, blur, color, opacity }: CastShadow): XmlElement {
  const degrees = (Math.atan2(down, right) * 180) / Math.PI
  const attributes = {
    dist: Math.round(Math.hypot(right, down)),
    dir: angleFromDegrees(fullTurn(degrees)),
    blurRad: blur,
    rotWithShape: 0,
  }
  return makeElement('a:effectLst', {}, [
    makeElement('a:outerShdw', attributes, [makeColor(color, opacity)]),
  ])
}
