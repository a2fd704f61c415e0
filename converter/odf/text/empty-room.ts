import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** 1/20 pt that an empty paragraph is high by itself; less room isn't missed. */
const leastRoom = 30

/**
 * Room that belongs to no paragraph: an empty one that is `height` 1/20 pt high, or none. Where spaces are joined, it is
 * with that of the paragraph before or after it. `properties` are what else it has.
 */
export function makeRoom(
  joined: 'before' | 'after',
  height: number,
  ...properties: readonly XmlElement[]
): XmlElement[] {
  if (height < leastRoom) return []
  const line = { 'w:line': 20, 'w:lineRule': 'exact' }
  const spacing = makeElement('w:spacing', {
    'w:before': 0,
    'w:after': 0,
    [`w:${joined}`]: height - leastRoom,
    ...line,
  })
  return [makeElement('w:p', {}, [makeElement('w:pPr', {}, [spacing, ...properties])])]
}
