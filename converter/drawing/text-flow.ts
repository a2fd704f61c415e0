import { eastAsianLetters } from '../fonts/east-asian-letters.ts'
import { elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import type { FigureText } from './figure.ts'
import { textTurnOf } from './text-turn.ts'

/** How text is shown that runs up or down its room: in columns, it begins at the right. */
export type TextFlow = 'turned' | 'columns'

const withoutRoom = /^(?:w:tbl|w:drawing|w:pict|w:object)$/

/** Whether nothing stands in it that turned or bent letters have no room for. */
export const isTextAlone = (element: XmlElement): boolean =>
  !withoutRoom.test(element.name) && elements(element).every(isTextAlone)

/**
 * Undefined for content that stays in upright lines: turned text has no drawings, and columns have no numbers.
 * `letters` says what East Asian ones do, as the others always turn.
 */
export function flowOf(
  content: readonly XmlElement[],
  letters: 'turned' | 'upright',
): TextFlow | undefined {
  let isEastAsian = false
  let isNumbered = false
  const visit = (element: XmlElement) => {
    if (element.name === 'w:t') isEastAsian ||= eastAsianLetters.test(ownText(element))
    isNumbered ||= element.name === 'w:numPr'
    for (const child of elements(element)) visit(child)
  }
  if (!content.every(isTextAlone)) return undefined
  content.forEach(visit)
  if (letters === 'turned' || !isEastAsian) return 'turned'
  return isNumbered ? undefined : 'columns'
}

/** How a text box shows `w:txbxContent` whose lines run as `vert` says. */
export function directionOf(
  content: XmlElement,
  vert: string | undefined,
): Pick<FigureText, 'turn' | 'inColumns'> {
  const flow = vert === 'eaVert' ? flowOf([content], 'upright') : undefined
  if (flow === 'columns') return { inColumns: true }
  const turn = flow ? 90 : textTurnOf(vert)
  return turn ? { turn } : {}
}
