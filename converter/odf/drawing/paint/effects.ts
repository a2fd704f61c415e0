/*
 * Turns the shadow, glow and soft edge properties of a shape into one effect list. Each helper
 * reads its own properties and yields nothing when its effect is absent, so makeEffects can simply
 * join the results.
 */
import { castShadow } from '../../../art/shadow-element.ts'
import { makeColor } from '../../../drawing/color/solid-fill.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readEmu, readShare } from '../../lengths.ts'
import type { Properties } from '../../properties.ts'

/** `a:effectLst` for a shape that throws a shadow, glows or fades at its edges. */
export function makeEffects(properties: Properties): XmlElement | undefined {
  const effects = [
    ...(makeShadow(properties)?.children ?? []),
    ...makeGlow(properties),
    ...makeSoftEdge(properties),
  ]
  // Without effects there is no element at all, rather than an empty list.
  return effects.length > 0 ? makeElement('a:effectLst', {}, effects) : undefined
}

function makeShadow(properties: Properties): XmlElement | undefined {
  const get = (name: string) => properties.get(`draw:shadow${name}`)
  // Offsets and colours alone don't make a shadow: the property has to say "visible".
  if (get('') !== 'visible') return undefined
  return castShadow({
    right: readEmu(get('-offset-x')) ?? 0,
    down: readEmu(get('-offset-y')) ?? 0,
    blur: readEmu(properties.get('loext:shadow-blur')) ?? 0,
    color: readColor(get('-color')) ?? '808080',
    opacity: readShare(get('-opacity')) ?? 1,
  })
}

function makeGlow(properties: Properties): XmlElement[] {
  const radius = readEmu(properties.get('loext:glow-radius'))
  const color = readColor(properties.get('loext:glow-color'))
  // A radius of 0 counts as no glow, as does a missing colour.
  if (!radius || !color) return []
  // Files give transparency, the opposite of opacity: 0.3 becomes 0.7, and none given means
  // opaque.
  const opacity = 1 - (readShare(properties.get('loext:glow-transparency')) ?? 0)
  return [makeElement('a:glow', { rad: radius }, [makeColor(color, opacity)])]
}

function makeSoftEdge(properties: Properties): XmlElement[] {
  const radius = readEmu(properties.get('loext:softedge-radius'))
  return radius ? [makeElement('a:softEdge', { rad: radius })] : []
}
