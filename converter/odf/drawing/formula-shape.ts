import { equationText } from '../../docx/equations/equation-text.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { presetGeometry } from './geometry/shape-geometry.ts'
import { noFill } from './paint/fill.ts'
import { type Place, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'
import type { ShapeSource } from './shape-source.ts'

const emuPerPoint = 12_700
const raise = 30_000

/** Slides and sheets have no formulas: they show one as a line of text that fits into its frame. */
export function makeFormulaShape(
  frame: XmlElement,
  place: Place,
  equation: XmlElement,
  { parts }: ShapeSource,
): XmlElement {
  const pieces = equationText(equation)
  const length = pieces.reduce((sum, { text }) => sum + text.length, 0)
  const size = Math.min(place.height * 0.7, place.width / Math.max(1, length * 0.55)) / emuPerPoint
  const runs = pieces.map(({ text, script }) => {
    const baseline = script && (script === 'super' ? raise : -raise)
    const look = makeElement('a:rPr', { sz: Math.max(600, Math.round(size * 100)), baseline }, [
      makeElement('a:latin', { typeface: 'Cambria' }),
    ])
    return makeElement('a:r', {}, [look, makeElement('a:t', {}, [text])])
  })
  const room = { lIns: 0, tIns: 0, rIns: 0, bIns: 0, anchor: 'ctr', wrap: 'none' }
  return makeElement('p:sp', {}, [
    makeNames('p:nvSpPr', frame, parts),
    makeElement('p:spPr', {}, [transformElement(place), presetGeometry('rect'), noFill]),
    makeElement('p:txBody', {}, [
      makeElement('a:bodyPr', room),
      makeElement('a:p', {}, [makeElement('a:pPr', { algn: 'ctr' }), ...runs]),
    ]),
  ])
}
