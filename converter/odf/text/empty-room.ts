import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/* All lengths are 1/20 pt. */

/** the lowest line that modern files can have */
export const thinLine = 20
/** Attributes of `w:spacing` */
export const leastLine = { 'w:line': thinLine, 'w:lineRule': 'exact' }
/** Nobody misses less. */
const leastRoom = 30

/**
 * Room that belongs to no paragraph: an empty one that is `height` high, or none where that is next to nothing. In texts
 * that join the spaces of neighbours, `joined` names the one whose space it is joined with. `properties` are what else the
 * paragraph has.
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
