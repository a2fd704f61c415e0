import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeRunLook } from '../drawing/text/run-look.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'

/** `c:txPr`: how the words of a part of a chart look. */
export function makeTextLook(look: Properties, styles: OdfStyles): XmlElement {
  const turn = Number(look.get('style:rotation-angle') ?? 0) || 0
  const usual = makeRunLook('a:defRPr', look, styles, undefined)
  return makeElement('c:txPr', {}, [
    makeElement('a:bodyPr', { rot: turn ? Math.round(-turn * 60_000) : undefined }),
    makeElement('a:p', {}, [makeElement('a:pPr', {}, [usual])]),
  ])
}
