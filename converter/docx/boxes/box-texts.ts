import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { chosenContent } from '../text/chosen-content.ts'

/** The texts of a drawing's boxes (`w:txbxContent`), each with those inside it. */
export function boxTexts(element: XmlElement): XmlElement[] {
  return element.name === 'w:txbxContent' ? [element] : drawnElements(element).flatMap(boxTexts)
}

/** How many boxes a drawing has, with those inside other boxes. */
export function countBoxes(element: XmlElement): number {
  const own = element.name === 'w:txbxContent' ? 1 : 0
  return drawnElements(element).reduce((sum, child) => sum + countBoxes(child), own)
}

/** The children of an element. Where it holds several forms of one drawing, those of the form that is read. */
export function drawnElements(element: XmlElement): XmlElement[] {
  return elements(element.name === 'mc:AlternateContent' ? chosenContent(element) : element)
}
