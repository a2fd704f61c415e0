import { pxFromPt } from '#common/css-units.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { drawEquation } from '../../equations/draw-equation.ts'
import type { EquationLook } from '../../equations/equation-box.ts'
import { EquationLayout } from '../../equations/equation-layout.ts'
import type { EquationPiece, PieceLook } from '../../equations/equation-pieces.ts'
import { equationText } from '../../equations/equation-text.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { drawnSize, fontOf, marksOf, usualSize } from './marks.ts'
import type { TextRun } from './read-runs.ts'
import { type RunProperties, readRunProperties } from './run-properties.ts'
import type { TextSource } from './text-source.ts'

/**
 * The runs of an equation (`a14:m`) in a text that looks like `usual`. `shrink` applies the text's own shrinking to a
 * look.
 */
export function equationRuns(
  holder: XmlElement,
  usual: RunProperties,
  source: TextSource,
  shrink: (look: RunProperties) => RunProperties,
): TextRun[] {
  const runOf = ({ own, slant, isBold, share = 1 }: PieceLook): RunProperties => {
    const run = { ...usual, ...readRunProperties(own, source.colors) }
    // Fonts made for formulas have lines several times as high as their letters.
    const latin = slant ? 'Cambria' : run.latin?.replace(/ Math$/, '')
    return shrink({
      ...run,
      runsLeft: false,
      latin,
      size: (run.size ?? usualSize) * share,
      // Letters of formulas say by themselves how they look.
      ...(slant && { italic: slant === 'italic', bold: isBold ?? false }),
    })
  }
  const lookOf = (look: PieceLook, scale: number): EquationLook => {
    const run = runOf(look)
    const size = pxFromPt(drawnSize(run)) * scale
    return { marks: marksOf(run), font: drawnFont(fontOf(run)), size }
  }
  const toRun = ({ text, look, drawn }: EquationPiece): TextRun => {
    const run = runOf(look)
    if (!drawn) return { text, look: run }
    const node = drawEquation(drawn.box, lookOf(look, 1), drawn.instead())
    return { text: '', look: run, drawn: node }
  }
  return elements(holder).flatMap(equation => {
    const layout = new EquationLayout(lookOf, equation.name === 'm:oMathPara')
    return equationText(equation, layout).map(toRun)
  })
}
