import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/* All lengths are 1/20 pt. */

/** the lowest line that modern files can have */
export const thinLine = 20
/** Attributes of `w:spacing` */
export const leastLine = { 'w:line': thinLine, 'w:lineRule': 'exact' }
/** Less than this is left out: nobody sees it. */
const leastRoom = 30

/**
 * Room that belongs to no paragraph: an empty one that is `height` high, or none where that is next to nothing. It is a
 * thin line with space on one `side`. In texts that join the spaces of neighbours, that space is joined with the one of the
 * paragraph there. `properties` are what else the empty paragraph has.
 */
export function makeRoom(
  side: 'before' | 'after',
  height: number,
  ...properties: readonly XmlElement[]
): XmlElement[] {
  if (height < leastRoom) return []
  const spacing = makeElement('w:spacing', {
    'w:before': 0,
    'w:after': 0,
    [`w:${side}`]: height - thinLine,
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
