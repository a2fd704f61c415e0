import { descendant, elements, type XmlElement } from '../../xml/xml-element.ts'

/**
 * What only newer programs can show, such as a slicer. Files have words or a picture beside it for the others. `shown` are
 * the elements in `frame` that describe it.
 */
export function findNewerFrame(
  content: XmlElement,
): { readonly frame: XmlElement; readonly shown: readonly XmlElement[] } | undefined {
  const [choice] = content.name === 'mc:AlternateContent' ? elements(content) : []
  const [frame] = choice ? elements(choice) : []
  const data = descendant(frame, 'a:graphic', 'a:graphicData')
  return frame && data && { frame, shown: elements(data) }
}
