import { lineSide } from '../../line-side.ts'
import { property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { HtmlLook } from './html-look.ts'

interface ParagraphStart {
  /** 1/20 pt that the first line begins behind the others, or before them */
  readonly firstLine: number
  /** Above it is as much space as browsers leave. */
  readonly hasUsualSpace: boolean
}

/** The `w:pPr` of a paragraph that looks so. */
export function paragraphProperties(
  look: HtmlLook,
  { firstLine, hasUsualSpace }: ParagraphStart,
): XmlElement {
  const { before, after, line, borders, ground, tabs, runsLeft } = look
  const align = lineSide(look.align, runsLeft)
  return makeElement('w:pPr', {}, [
    makeElement('w:spacing', {
      ...(hasUsualSpace ? { 'w:beforeAutospacing': '1' } : { 'w:before': before }),
      ...(after === undefined ? { 'w:afterAutospacing': '1' } : { 'w:after': after }),
      ...line,
    }),
    makeElement('w:ind', {
      'w:left': look.indent,
      'w:right': look.indentRight,
      ...(firstLine < 0 ? { 'w:hanging': -firstLine } : { 'w:firstLine': firstLine }),
    }),
    align ? property('w:jc', align === 'justify' ? 'both' : align) : undefined,
    runsLeft ? makeElement('w:bidi') : undefined,
    borders && makeElement('w:pBdr', {}, borders),
    ground,
    tabs,
  ])
}
