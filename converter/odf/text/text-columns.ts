import { sum } from 'es-toolkit'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'

/** Of a column's share: programs round them. */
const sameShare = 0.01

/** The columns (`style:columns`) of pages or of a section, whose text is `width` twips wide. */
export function makeColumns(columns: XmlElement | undefined, width: number): XmlElement {
  const count = Number(columns?.attributes['fo:column-count']) || 1
  const isParted = childElement(columns, 'style:column-sep') !== undefined
  const attributes = {
    'w:num': count,
    'w:space': readTwips(columns?.attributes['fo:column-gap']) ?? 0,
    'w:sep': isParted ? 1 : undefined,
  }
  const own = childrenNamed(columns, 'style:column').map(({ attributes }) => {
    const indents = ['fo:start-indent', 'fo:end-indent'] as const
    const [start, end] = indents.map(name => readTwips(attributes[name]) ?? 0)
    return {
      share: Number.parseFloat(attributes['style:rel-width'] ?? ''),
      start: start!,
      end: end!,
    }
  })
  const all = sum(own.map(({ share }) => share))
  const isEqual = own.every(({ share }) => Math.abs(share / all - 1 / own.length) < sameShare)
  if (own.length !== count || isEqual || !(all > 0)) return makeElement('w:cols', attributes)
  const made = own.map(({ share, start, end }, index) =>
    makeElement('w:col', {
      'w:w': Math.max(Math.round((share / all) * width) - start - end, 0),
      'w:space': end + (own[index + 1]?.start ?? 0),
    }),
  )
  return makeElement('w:cols', { ...attributes, 'w:equalWidth': 0 }, made)
}
