import { clamp } from 'es-toolkit'
import type { XmlElement } from '../xml/xml-element.ts'

/** Runs of spaces are written with a count, which may be any number. No line is as long. */
const mostSpaces = 1000

/** The spaces that `text:s` stands for */
export function countedSpaces({ attributes }: XmlElement): string {
  return ' '.repeat(clamp(Number(attributes['text:c'] ?? 1) || 1, 1, mostSpaces))
}

/** The white space of a paragraph, which counts once: none does at the beginning or after other white space. */
export class WhiteSpace {
  /** whether what comes next begins the paragraph or stands after white space */
  #followsSpace = true

  /** What is shown of a text; the empty one where it is white space that doesn't count. */
  join(written: string): string {
    const joined = written.replace(/[ \t\r\n]+/g, ' ')
    const text = this.#followsSpace ? joined.replace(/^ /, '') : joined
    if (joined !== '') this.#followsSpace = joined.endsWith(' ')
    return text
  }

  /** After anything that isn't written as words, white space counts. */
  passOther(): void {
    this.#followsSpace = false
  }
}
