import { reduceFigure } from '../affordable-figure.ts'
import { type Figure, isPicture, type ShapeFigure } from '../figure.ts'
import { boxOfArea, drawFigures } from '../picture/draw-figures.ts'
import type { DrawingSurroundings } from '../placed-drawing.ts'

/**
 * The engine draws pictures inside a text box, but no shapes: one picture shows all that stand together. Shapes with
 * paragraphs stay out of it, as `makeTextBox` adds these to the text around them.
 */
export function figuresInBox(
  figures: readonly Figure[],
  surroundings: DrawingSurroundings,
): readonly Figure[] {
  const drawn = figures.filter(isDrawn)
  if (drawn.every(({ fill, text }) => isPicture(fill) && !text)) return figures
  const affordable = drawn.map(figure => reduceFigure(figure, surroundings.paint))
  const picture = drawFigures(affordable, surroundings)
  if (!picture) return figures
  const whole: ShapeFigure = {
    kind: 'shape',
    box: boxOfArea(picture.area),
    outline: { type: 'rect' },
    fill: { name: picture.name },
  }
  return [whole, ...figures.filter(figure => !isDrawn(figure))]
}

function isDrawn(figure: Figure): figure is ShapeFigure {
  if (figure.kind !== 'shape') return false
  const content = figure.text?.content
  return !(content && 'name' in content && content.name === 'w:txbxContent')
}
