import { symbolText } from '../../fonts/symbol-fonts.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn, propertyValue, wholeNumber } from '../property-values.ts'
import { findCircledSign } from './circled-sign.ts'
import { codeWords } from './field-code.ts'

interface FieldCode {
  readonly code: string
  /** what the file says of the blank of a form (`w:ffData`) */
  readonly form?: XmlElement
}

/** What a field without a stored result shows, as far as its code or the blank of its form says it. */
export function textWithoutResult({ code, form }: FieldCode): string {
  const words = codeWords(code)
  switch (words[0]?.toUpperCase()) {
    case 'MACROBUTTON':
    case 'GOTOBUTTON':
      // The first word is the field's kind, the second what a click on its text does.
      return words.slice(2).join(' ')
    case 'EQ':
      return findCircledSign(code) ?? ''
    case 'SYMBOL': {
      const space = 0x20
      const sign = String.fromCharCode(Math.min(Number(words[1]) || space, 0xffff))
      const font = words.indexOf('\\f')
      return font < 0 ? sign : symbolText(words[font + 1] ?? '', sign)
    }
    case 'FORMCHECKBOX': {
      const box = childElement(form, 'w:checkBox')
      const state = childElement(box, 'w:checked') ? 'w:checked' : 'w:default'
      return hasOn(box, state) ? '☒' : '☐'
    }
    case 'FORMDROPDOWN': {
      const list = descendant(form, 'w:ddList')
      const chosen =
        wholeNumber(propertyValue(list, 'w:result') ?? propertyValue(list, 'w:default')) ?? 0
      return childrenNamed(list, 'w:listEntry')[chosen]?.attributes['w:val'] ?? ''
    }
    default:
      return ''
  }
}
