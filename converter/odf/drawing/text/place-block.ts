import type { ReadingBudget } from '../../../container/reading-budget.ts'
import { emuFromPx } from '../../../drawing/units.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../../xml/xml-element.ts'
import type { OdfStyles } from '../../odf-styles.ts'
import type { Place } from '../place.ts'
import type { ShapeStyle } from '../shape-style.ts'
import { writeDrawnText } from './drawing-text.ts'
import { blockSides, narrowRoom, widthOfLongest } from './place-lines.ts'
import { readWritten, roomIn, setWritten } from './written-text.ts'

const noReferences = {
  addLink: () => undefined,
  addPicture: () => undefined,
  fieldText: () => undefined,
}

interface BlockText {
  /** what holds the text */
  readonly content: XmlElement
  readonly style: ShapeStyle
  readonly styles: OdfStyles
  readonly budget: ReadingBudget
}

/**
 * The same as `placeLines` for a shape in a text document. Its paragraphs are written elsewhere, so only the room around
 * them can change: it gets as narrow as the longest line.
 */
export function placeBlock(
  room: XmlElement,
  side: string | undefined,
  findPlace: () => Place,
  { content, style, styles, budget }: BlockText,
): XmlElement {
  const algn = blockSides.get(side ?? '')
  if (!algn || !elements(content).some(({ children }) => children.length > 0)) return room
  // Letters have the size that the shape names, or that of the document's other texts: the wider result counts.
  const looks = [style.text.lookAt(0), styles.propertiesOf('paragraph', undefined)]
  const bodies = looks.flatMap(look => {
    const text = { ...style.text, lookAt: () => look }
    return writeDrawnText(content, { ...style, text }, styles, { ...noReferences, budget })
  })
  const [body] = bodies
  const whole = body && roomIn(body, findPlace())
  if (!whole || childrenNamed(body, 'a:p').every(paragraph => alignmentOf(paragraph) === algn)) {
    return room
  }
  const lines = bodies.flatMap(each => setWritten(readWritten(each), whole.width).lines)
  const spare = emuFromPx(whole.width - widthOfLongest(lines))
  return spare > 0 ? narrowRoom(room, algn, spare) : room
}

const alignmentOf = (paragraph: XmlElement) =>
  childElement(paragraph, 'a:pPr')?.attributes.algn ?? 'l'
