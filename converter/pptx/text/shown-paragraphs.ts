import type { PaintBudget } from '../../drawing/paint-budget.ts'
import { childrenNamed, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'

/** Letters of the smallest text that one can read fill a slide with less. */
const mostLetters = 50_000
/** Each run takes as long as so many letters, however short it is. A tab parts a run in two, with itself between them. */
const lettersOfRun = 20
const lettersOfTab = 2 * lettersOfRun
/** Those of equations are placed one by one. */
const lettersOfPiece = 50

/** A line takes as long as so many letters, besides its own. */
const lettersOfLine = 100
/** px, about: slides have large ones */
const usualLetter = 12
/** Small ones */
const linesOfSlide = 100

/** The text, or as much of it as its page has room for beside the others, in lines that are `width` px wide. */
export function affordableText(body: XmlElement, width: number, paint: PaintBudget): XmlElement {
  const paragraphs = childrenNamed(body, 'a:p')
  const runs = paragraphs.flatMap(elements)
  const letters = runs.reduce((sum, run) => sum + countLetters(run), 0)
  const breaks = runs.filter(({ name }) => name === 'a:br').length
  const lines = (letters * usualLetter) / Math.max(width, usualLetter) + breaks + paragraphs.length
  const count = letters + lettersOfRun * (runs.length + paragraphs.length)
  const weight = count + lettersOfLine * lines
  const taken = paint.takeLetters(weight)
  if (taken === weight) return body
  const others = body.children.filter(child => !isElement(child) || child.name !== 'a:p')
  const shown = shownParagraphs(body, (count * taken) / weight)
  return { ...body, children: [...others, ...shown] }
}

/** Cells have room for usual texts from their table. Those that are higher than slides take their own. */
export function affordableCellText(body: XmlElement, width: number, paint: PaintBudget) {
  const lines = (countLetters(body) * usualLetter) / Math.max(width, usualLetter)
  return lines > linesOfSlide ? affordableText(body, width, paint) : body
}

/** The paragraphs of a text body, as far as they can be seen on a slide. */
export function shownParagraphs(body: XmlElement, most = mostLetters): XmlElement[] {
  const shown: XmlElement[] = []
  let room = most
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

function countLetters(element: XmlElement): number {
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
  return share < 1 ? text.slice(0, Math.floor(share * text.length)) : text
}
