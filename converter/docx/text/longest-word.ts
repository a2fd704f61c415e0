import type { XmlElement } from '../../xml/xml-element.ts'
import { textIn } from './text-in.ts'

/** px that the longest word of a paragraph takes at least, in letters of that height */
export const leastWidthOf = (paragraph: XmlElement, letterHeight: number): number =>
  leastWidth * letterHeight * longestWord(textIn(paragraph).slice(0, lettersRead))

/** The share of their height that the letters of a word are wide, at least */
const leastWidth = 0.4

/** Lines also end between letters of East Asia. */
const wordEnds = /\s+|(?=[\u2e80-\ua4cf\uf900-\ufaff\uff00-\uffef])/

/** Letters in which a paragraph's longest word is looked for where it only has to be about right */
const lettersRead = 1000

/** Letters of the longest word */
export const longestWord = (text: string): number =>
  text.split(wordEnds).reduce((most, { length }) => Math.max(most, length), 0)
