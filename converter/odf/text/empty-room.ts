import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/* All lengths are 1/20 pt. */

/** the line of the empty paragraph */
const ownLine = 20
const leastLine = { 'w:line': ownLine, 'w:lineRule': 'exact' }
/** Less isn't missed. */
const leastRoom = 30

/**
 * Room that belongs to no paragraph: an empty one that is `height` high, or none. Where spaces are joined, it is
 * with that of the paragraph before or after it. `properties` are what else it has.
 */
export function makeRoom(
  joined: 'before' | 'after',
  height: number,
  ...properties: readonly XmlElement[]
): XmlElement[] {
  if (height < leastRoom) return []
  const spacing = makeElement('w:spacing', {
    'w:before': 0,
    'w:after': 0,
    [`w:${joined}`]: height - ownLine,
    ...leastLine,
  })
  return [makeElement('w:p', {}, [makeElement('w:pPr', {}, [spacing, ...properties])])]
}

/** A paragraph that only holds a run, and takes next to no room. */
export const holdRun = (run: XmlElement): XmlElement =>
  makeElement('w:p', {}, [
    makeElement('w:pPr', {}, [
      makeElement('w:spacing', { 'w:before': 0, 'w:after': 0, ...leastLine }),
    ]),
    run,
  ])
