import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { EmbeddedFormula } from '../drawing/drawing-parts.ts'
import { readPt } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import { inOwnLetters } from './own-letters.ts'

/** Spaces by their width, in terms of the letters' size */
const spaces: readonly (readonly [width: number, space: string])[] = [
  [0, ''],
  [1 / 6, '\u2006'],
  [1 / 4, '\u2005'],
  [1 / 3, '\u2004'],
  [1 / 2, '\u2002'],
  [1, '\u2003'],
]

/** A space may be that much wider than the room which it stands for. */
const tolerance = 1.1

/** A formula among letters, with the room beside it that its frame has. */
export function formulaInText({ equation, size }: EmbeddedFormula, frame: Properties): XmlElement {
  const room = (side: string) => {
    const margin = readPt(sideOf(frame, 'frame:margin', side)) ?? 0
    const share = margin / size
    const [, space] = spaces.findLast(([width]) => width <= share * tolerance) ?? spaces[0]!
    return space ? [makeElement('m:r', {}, [makeElement('m:t', {}, [space])])] : []
  }
  const children = [...room('left'), ...equation.children, ...room('right')]
  return inOwnLetters({ equation: { ...equation, children }, size })
}

/** Whether a formula stands in the middle of a line of its own. */
export const isDisplayed = ({ attributes }: XmlElement, frame: Properties) =>
  attributes['text:anchor-type'] !== 'as-char' && frame.get('style:horizontal-pos') === 'center'
