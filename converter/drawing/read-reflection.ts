import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { Reflection } from './figure.ts'
import { readDegrees, readPx, readShare } from './read-values.ts'

/** The least height of a reflection, in heights of its figure: below 0, as it is upside down. */
const flattest = -0.8

/** Reads `a:effectLst`. Only reflections straight below the figure are shown, as nearly all are. */
export function readReflection(effects: XmlElement | undefined): Reflection | undefined {
  const reflection = childElement(effects, 'a:reflection')
  if (!reflection) return undefined
  const { dir, dist, sy, kx, algn = 'b', stA = '100000', endPos = '100000' } = reflection.attributes
  const distance = readPx(dist)
  const isBelow = algn.startsWith('b') && (distance === 0 || readDegrees(dir) === 90)
  // Flatter or slanted ones lie on the ground before the figure instead of standing below it.
  if (!isBelow || readShare(sy) > flattest || readDegrees(kx)) return undefined
  return { distance, opacity: readShare(stA), reach: readShare(endPos) }
}
