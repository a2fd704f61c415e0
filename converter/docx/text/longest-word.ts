import type { XmlElement } from '../../xml/xml-element.ts'
import { textIn } from './text-in.ts'

/** px that the longest word of a paragraph takes at least, in letters of that height */
export const leastWidthOf = (paragraph: XmlElement, letterHeight: number): number =>
  leastWidth * letterHeight * longestWord(paragraph)

/** The share of their height that the letters of a word are wide, at least */
const leastWidth = 0.4

/** Lines also end between letters of East Asia. */
const wordEnds = /\s+|(?=[\u2e80-\ua4cf\uf900-\ufaff\uff00-\uffef])/

/** Letters in which a paragraph's longest word is looked for */
const lettersRead = 1000

/** Letters of the longest word */
export const longestWord = (paragraph: XmlElement): number =>
  Math.max(
    ...textIn(paragraph)
      .slice(0, lettersRead)
      .split(wordEnds)
      .map(word => word.length),
  )
