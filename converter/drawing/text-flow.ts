import { eastAsianLetters } from '../fonts/east-asian-letters.ts'
import { elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import type { FigureText } from './figure.ts'
import { textTurnOf } from './text-turn.ts'

/**
 * How text is shown that runs up or down: in lines that are turned, or in columns of upright letters from the right.
 */
export type TextFlow = 'turned' | 'columns'

const withoutRoom = /^(?:w:tbl|w:drawing|w:pict|w:object)$/

/** Whether an element holds no tables or drawings, which can't be shown among turned or bent letters. */
export const isTextAlone = (element: XmlElement): boolean =>
  !withoutRoom.test(element.name) && elements(element).every(isTextAlone)

/**
 * Undefined for content that has to stay in usual lines: turned text can't have drawings, nor columns list numbers.
 * `letters` says whether East Asian letters turn with their line, as all others do, or stand upright in columns.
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
