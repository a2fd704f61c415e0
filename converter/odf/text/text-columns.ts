import { sum } from 'es-toolkit'
import { unbalanced } from '../../own-attributes.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'

/** Shares of columns that differ by less are the same: programs round them. */
const sameShare = 0.01

/** How the text of a section runs in several columns. */
export interface ColumnText {
  /** `style:columns` */
  readonly element: XmlElement
  /** Columns end at the same height, also those of the last page. */
  readonly isBalanced: boolean
  /** The first column stands at the right. Undefined where it does as on the pages. */
  readonly runsLeft: boolean | undefined
}

/** The columns (`style:columns`) of pages or of a section, whose text is `width` twips wide. */
export function makeColumns(
  columns: XmlElement | undefined,
  width: number,
  isBalanced = true,
): XmlElement {
  const count = Number(columns?.attributes['fo:column-count']) || 1
  const own = childrenNamed(columns, 'style:column').map(({ attributes }) => {
    const indents = ['fo:start-indent', 'fo:end-indent'] as const
    const [start, end] = indents.map(name => readTwips(attributes[name]) ?? 0)
    return {
      share: Number.parseFloat(attributes['style:rel-width'] ?? ''),
      start: start!,
      end: end!,
    }
  })
  const gap = readTwips(columns?.attributes['fo:column-gap'])
  const attributes = {
    'w:num': count,
    'w:space': gap ?? (own[0]?.end ?? 0) + (own[1]?.start ?? 0),
    'w:sep': hasLine(columns) ? 1 : undefined,
    [unbalanced]: isBalanced ? undefined : 1,
  }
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

/** Whether a line stands between the columns. Office programs draw those without a style, too. */
function hasLine(columns: XmlElement | undefined): boolean {
  const line = childElement(columns, 'style:column-sep')?.attributes
  return line !== undefined && readTwips(line['style:width']) !== 0
}
