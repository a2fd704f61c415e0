import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'

/** By the number formats of fields, what Word files call them. */
const fieldFormats = new Map([
  ['i', ' \\* roman'],
  ['I', ' \\* ROMAN'],
  ['a', ' \\* alphabetic'],
  ['A', ' \\* ALPHABETIC'],
  ['1', ' \\* Arabic'],
])

/** What was ticked or chosen in a form. */
export function answerOf(mark: XmlElement): string {
  const values = (name: string) =>
    childrenNamed(mark, 'field:param')
      .filter(({ attributes }) => attributes['field:name'] === name)
      .map(({ attributes }) => attributes['field:value'] ?? '')
  const kind = mark.attributes['field:type'] ?? ''
  if (kind.endsWith('FORMCHECKBOX')) return values('Checkbox_Checked')[0] === 'true' ? '☒' : '☐'
  if (!kind.endsWith('FORMDROPDOWN')) return ''
  return values('Dropdown_ListEntry')[Number(values('Dropdown_Selected')[0] ?? 0)] ?? ''
}

/** The code that Word files have for a field whose text depends on its page. Undefined for all other elements. */
export function fieldCode({ name, attributes }: XmlElement): string | undefined {
  const format = fieldFormats.get(attributes['style:num-format'] ?? '') ?? ''
  if (name === 'text:page-number') return `${pageCode(attributes)}${format}`
  if (name === 'text:page-count') return `NUMPAGES${format}`
  if (name !== 'text:chapter') return undefined
  const part = chapterParts.get(attributes['text:display'] ?? '') ?? ''
  return `STYLEREF ${attributes['text:outline-level'] ?? 1}${part}`
}

/** The contents of a field's runs, without a result: the reader of modern files works that out. */
export function openField(code: string): XmlElement[] {
  const mark = (type: string) => makeElement('w:fldChar', { 'w:fldCharType': type })
  const text = makeElement('w:instrText', {}, [code])
  return [mark('begin'), text, mark('separate'), mark('end')]
}

/** Texts with a cover may count from the page behind it, and others name the next page at the foot of each. */
function pageCode(attributes: XmlElement['attributes']): string {
  const other = otherPages.get(attributes['text:select-page'] ?? '') ?? 0
  const distance = other + (Number.parseInt(attributes['text:page-adjust'] ?? '', 10) || 0)
  if (distance === 0) return 'PAGE'
  return `= {PAGE} ${distance < 0 ? '-' : '+'} ${Math.abs(distance)}`
}

const otherPages: ReadonlyMap<string, number> = new Map([
  ['previous', -1],
  ['next', 1],
])

/** Which part of a heading a field shows, if not its text */
const chapterParts = new Map([
  ['number', ' \\n'],
  ['plain-number', ' \\s'],
])
