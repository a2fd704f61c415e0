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

/** Of a field that says something else on each page. */
export function fieldCode({ name, attributes }: XmlElement): string | undefined {
  const format = fieldFormats.get(attributes['style:num-format'] ?? '') ?? ''
  if (name === 'text:page-number') return `PAGE${format}`
  if (name === 'text:page-count') return `NUMPAGES${format}`
  if (name !== 'text:chapter') return undefined
  const part = chapterParts.get(attributes['text:display'] ?? '') ?? ''
  return `STYLEREF ${attributes['text:outline-level'] ?? 1}${part}`
}

/** Which part of a heading a field shows, if not its text */
const chapterParts = new Map([
  ['number', ' \\n'],
  ['plain-number', ' \\s'],
])
