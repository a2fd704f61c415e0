import { makeElement } from '../../xml/make-element.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

/**
 * Whether a gap belongs between two neighbours: behind ":" and the like where these are written as names, and between
 * names or numbers of which one is a word. Words in a formula are elements of their own, and the spaces between them are lost.
 */
export function areApart(before: XmlElement, after: XmlElement): boolean {
  const [name, next] = [nameIn(before, -1), nameIn(after, 0)]
  if (/^[:;,]$/.test(name)) return true
  return name !== '' && next !== '' && (isWord(name) || isWord(next))
}

const isWord = (name: string) => /^\p{L}{2}/u.test(name)

/**
 * The name or number that an element is, or that its row has at this end. Signs count only where they are words, as
 * functions may be (`<mo>sin</mo>`).
 */
function nameIn(element: XmlElement | undefined, end: 0 | -1): string {
  let inner = element
  while (inner?.name === 'math:mrow') inner = elements(inner).at(end)
  const text = inner && signNames.has(inner.name) ? ownText(inner).trim() : ''
  return inner?.name !== 'math:mo' || isWord(text) ? text : ''
}

const signNames = new Set(['math:mi', 'math:mn', 'math:mo'])

/** A quarter of the text's size */
export const gap = () => makeElement('m:r', {}, [makeElement('m:t', {}, ['\u2005'])])
