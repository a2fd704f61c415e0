import { makeElement } from './xml/make-element.ts'
import type { XmlElement } from './xml/xml-element.ts'

/** What old and open files say of a text as a whole. */
export interface TextSettings {
  /** 1/20 pt from one tab stop to the next, where a paragraph has none of its own */
  readonly tabStep: number | undefined
  readonly hasEvenPages: boolean
  /** Of the spaces between two paragraphs only the larger counts. */
  readonly joinsSpaces: boolean
}

/** The same in the form of modern files. */
export function makeSettings({ tabStep, hasEvenPages, joinsSpaces }: TextSettings): XmlElement {
  return makeElement('w:settings', {}, [
    tabStep ? makeElement('w:defaultTabStop', { 'w:val': tabStep }) : undefined,
    hasEvenPages ? makeElement('w:evenAndOddHeaders') : undefined,
    joinsSpaces
      ? undefined
      : makeElement('w:compat', {}, [makeElement('w:doNotUseHTMLParagraphAutoSpacing')]),
  ])
}
