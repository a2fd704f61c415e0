/*
 * Turns the equations in a holder into inline nodes: text where equationText gives text, drawn
 * equations and line breaks elsewhere. The local lookOf serves twice, for EquationLayout and for
 * the marks of the finished pieces. Apart from that, equationAlign tells when an equation has its
 * paragraph to itself and so sets the alignment.
 */
import { pxFromPt } from '#common/css-units.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { drawEquation } from '../../equations/draw-equation.ts'
import type { EquationLook } from '../../equations/equation-box.ts'
import { EquationLayout } from '../../equations/equation-layout.ts'
import type { PieceLook } from '../../equations/equation-pieces.ts'
import { equationText } from '../../equations/equation-text.ts'
import { fontMark } from '../../fonts/font-mark.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'

/** What stands in a line for an equation (`a14:m`). `marksOf` tells how runs with such properties look (`a:rPr`). */
export function readEquation(
  holder: XmlElement,
  marksOf: (properties: XmlElement | undefined) => readonly MarkJson[],
): NodeJson[] {
  const font = drawnFont('Cambria')
  const lookOf = ({ own, slant, isBold }: PieceLook, scale: number): EquationLook => {
    // The equation's font replaces the run's, and a slant of its own overrules the run's `em`,
    // which is added again only for `italic`.
    const given = marksOf(own).filter(({ _ }) => _ !== 'font_family' && !(slant && _ === 'em'))
    const isItalic = slant === 'italic'
    const marks = [fontMark(font), ...given, ...(isItalic ? [em] : []), ...(isBold ? [strong] : [])]
    // `scale` changes only the measured size, not the marks: 18 pt at 0.5 gives 12 px, while the
    // size mark stays at 18.
    const size = markedSize(given) ?? usualFont.size
    return { marks, font, size: pxFromPt(size) * scale }
  }
  return elements(holder).flatMap(equation => {
    const layout = new EquationLayout(lookOf, equation.name === 'm:oMathPara')
    return equationText(equation, layout).map(({ text, look, drawn }): NodeJson => {
      const found = lookOf(look, 1)
      if (drawn) return drawEquation(drawn.box, found, drawn.instead())
      if (text === '\n') return { type: 'hard_break' }
      return { type: 'text', text, marks: found.marks }
    })
  })
}

const em: MarkJson = { _: 'em' }
const strong: MarkJson = { _: 'strong' }

/** The alignment of an equation that has a paragraph to itself. It wins over that of the paragraph. */
export function equationAlign(paragraph: XmlElement): 'left' | 'center' | 'right' | undefined {
  // Properties don't count as content; text or a break beside the equation leaves the paragraph's
  // own alignment in force.
  const [first, ...others] = elements(paragraph).filter(
    ({ name }) => !/^a:(pPr|endParaRPr)$/.test(name),
  )
  const equation =
    others.length === 0 && first?.name === 'a14:m' && childElement(first, 'm:oMathPara')
  if (!equation) return undefined
  const align = descendant(equation, 'm:oMathParaPr', 'm:jc')?.attributes['m:val']
  // A missing value or `centerGroup` ends up centred.
  return align === 'left' || align === 'right' ? align : 'center'
}
