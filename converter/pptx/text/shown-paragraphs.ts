import { startOfText } from '#common/text/code-points.ts'
import { childrenNamed, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'

/** Letters of the smallest text that one can read fill a slide with less. */
const mostLetters = 50_000
/**
 * Each run takes as long as so many letters, however short it is. A tab parts a run in two, with itself between them.
 */
const lettersOfRun = 20
const lettersOfTab = 2 * lettersOfRun
/** Pieces of equations are placed one by one, and take longer than runs. */
const lettersOfPiece = 50

/** The paragraphs of a text body, as far as they can be seen on a slide. */
export function shownParagraphs(body: XmlElement): XmlElement[] {
  const shown: XmlElement[] = []
  let room = mostLetters
  for (const paragraph of childrenNamed(body, 'a:p')) {
    if (room <= 0) break
    const runs: XmlElement[] = []
    for (const run of elements(paragraph)) {
      if (room <= 0) break
      runs.push(cutTexts(run, room))
      room -= countLetters(run) + lettersOfRun
    }
    shown.push(room > 0 ? paragraph : { ...paragraph, children: runs })
    room -= lettersOfRun
  }
  return shown
}

export function countLetters(element: XmlElement): number {
  let count = element.name === 'm:t' ? lettersOfPiece : 0
  for (const child of element.children) {
    count += isElement(child) ? countLetters(child) : weigh(child)
  }
  return count
}

const weigh = (text: string) => text.length + lettersOfTab * (text.split('\t').length - 1)

function cutTexts(element: XmlElement, length: number): XmlElement {
  if (countLetters(element) <= length) return element
  if (element.name === 'a14:m') return { ...element, children: [] }
  const children = element.children.map(child =>
    isElement(child) ? cutTexts(child, length) : cutText(child, length),
  )
  return { ...element, children }
}

function cutText(text: string, length: number): string {
  const share = length / weigh(text)
  return share < 1 ? startOfText(text, Math.floor(share * text.length)) : text
}
