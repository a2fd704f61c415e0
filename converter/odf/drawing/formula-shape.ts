import { drawnFont } from '#common/fonts/drawn-font.ts'
import { ptFromEmu } from '../../drawing/units.ts'
import type { EquationBox } from '../../equations/equation-box.ts'
import { EquationLayout } from '../../equations/equation-layout.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { hundredthsOfPt } from '../lengths.ts'
import { makeTextFrame } from './graphic-frame.ts'
import type { Place } from './place.ts'
import type { ShapeSource } from './shape-source.ts'

/**
 * 1/100 pt. A formula whose frame is too small for it stays readable, and leaves the frame. Modern files have no letters above
 * 4000 pt.
 */
const [smallest, largest] = [600, 400_000]

/** A formula on a slide or sheet, in the size in which it fits into its frame. */
export function makeFormulaShape(
  frame: XmlElement,
  place: Place,
  equation: XmlElement,
  { parts }: ShapeSource,
): XmlElement {
  const { width, ascent, descent } = layOut(equation)
  const share = Math.min(place.width / width, place.height / (ascent + descent))
  const size = Math.min(largest, Math.max(smallest, hundredthsOfPt(ptFromEmu(share))))
  const look = makeElement('a:pPr', { algn: 'ctr' }, [makeElement('a:defRPr', { sz: size })])
  const formula = makeElement('a14:m', {}, [makeElement('m:oMathPara', {}, [equation])])
  const room = { lIns: 0, tIns: 0, rIns: 0, bIns: 0, anchor: 'ctr', wrap: 'none' }
  const body = makeElement('p:txBody', {}, [
    makeElement('a:bodyPr', room),
    makeElement('a:p', {}, [look, formula]),
  ])
  return makeTextFrame(frame, place, [body], parts)
}

/** In terms of the text's size: a formula without letters still has room for one. */
const leastLength = 0.5

/** In terms of the text's size */
function layOut(equation: XmlElement): EquationBox {
  const px = 100
  const font = drawnFont('Cambria')
  const isDisplay = true
  const layout = new EquationLayout(({ slant }, scale) => {
    return { marks: slant === 'italic' ? [{ _: 'em' }] : [], font, size: px * scale }
  }, isDisplay)
  const { width, ascent, descent } = layout.layOut(equation)
  return {
    width: Math.max(width / px, leastLength),
    ascent: Math.max(ascent / px, leastLength),
    descent: descent / px,
  }
}
