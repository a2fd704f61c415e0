import { angleFromDegrees } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeRunLook } from '../drawing/text/run-look.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'

/** `c:txPr`: how the words of a part of a chart look. */
export function makeTextLook(look: Properties, styles: OdfStyles): XmlElement {
  const usual = makeRunLook('a:defRPr', look, styles)
  return makeElement('c:txPr', {}, [
    makeTextTurn(look),
    makeElement('a:p', {}, [makeElement('a:pPr', {}, [usual])]),
  ])
}

/** `a:bodyPr`. One without a turn leaves that to the place of the text. */
export function makeTextTurn(look: Properties): XmlElement {
  const degrees = Number(look.get('style:rotation-angle') ?? Number.NaN)
  const rot = Number.isFinite(degrees) ? angleFromDegrees(-degrees) : undefined
  return makeElement('a:bodyPr', { rot })
}
