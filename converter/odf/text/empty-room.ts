import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/* All lengths are 1/20 pt. */

/** the least that a line can be high */
export const thinLine = 20
/** As `w:spacing` has it. */
export const leastLine = { 'w:line': thinLine, 'w:lineRule': 'exact' }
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
    [`w:${joined}`]: height - thinLine,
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
