import { property } from './word-elements.ts'
import { makeElement } from './xml/make-element.ts'
import type { XmlElement } from './xml/xml-element.ts'

/** What a person ticks, chooses or writes in a form, in the numbers that binary and RTF files have for it. */
export interface FormBlank {
  /** `tickBox` or `choiceList`; the person writes into any other */
  readonly kind: number
  /** 1 for a ticked box, the place of what is chosen, or `unanswered` */
  readonly answer: number
  /** what counts until there is an answer */
  readonly usual: number
  /** to choose from */
  readonly entries: readonly string[]
}

export const tickBox = 1
export const choiceList = 2
/** The person hasn't answered yet. */
export const unanswered = 25

/** Describes a blank as `w:ffData`; undefined for one whose answer is text. */
export function makeFormData({ kind, answer, usual, entries }: FormBlank): XmlElement | undefined {
  const chosen = answer === unanswered ? usual : answer
  if (kind === tickBox) {
    const state = property('w:checked', chosen === 1 ? 1 : 0)
    return makeElement('w:ffData', {}, [makeElement('w:checkBox', {}, [state])])
  }
  if (kind !== choiceList) return undefined
  const list = entries.map(text => property('w:listEntry', text))
  return makeElement('w:ffData', {}, [
    makeElement('w:ddList', {}, [property('w:result', chosen), ...list]),
  ])
}
