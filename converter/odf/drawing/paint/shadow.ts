/*
 * Builds a shadow from the drawing properties only where `draw:shadow` is "visible"; lengths that
 * can't be read count as 0, and opacity as full.
 */
import { castShadow } from '../../../art/shadow-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readEmu, readShare } from '../../lengths.ts'
import type { Properties } from '../../odf-styles.ts'

/** `a:effectLst` for a shape that throws a shadow. */
export function makeShadow(properties: Properties): XmlElement | undefined {
  // The empty name reads `draw:shadow` itself; the blur has another prefix, so it bypasses this.
  const get = (name: string) => properties.get(`draw:shadow${name}`)
  if (get('') !== 'visible') return undefined
  return castShadow({
    right: readEmu(get('-offset-x')) ?? 0,
    down: readEmu(get('-offset-y')) ?? 0,
    blur: readEmu(properties.get('loext:shadow-blur')) ?? 0,
    color: readColor(get('-color')) ?? '808080',
    opacity: readShare(get('-opacity')) ?? 1,
  })
}
