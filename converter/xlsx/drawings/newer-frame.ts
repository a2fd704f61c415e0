import { descendant, elements, type XmlElement } from '../../xml/xml-element.ts'

/** What newer programs show at a place of a drawing, and which others replace by words. */
export function findNewerFrame(
  content: XmlElement,
): { readonly frame: XmlElement; readonly shown: readonly XmlElement[] } | undefined {
  const [choice] = content.name === 'mc:AlternateContent' ? elements(content) : []
  const [frame] = choice ? elements(choice) : []
  const data = descendant(frame, 'a:graphic', 'a:graphicData')
  return frame && data && { frame, shown: elements(data) }
}
