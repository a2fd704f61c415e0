import type { Size } from '#common/size.ts'
import type { SlideAttrsJson } from '../../document-json.ts'
import type { Fill, Line, ShapeFigure } from '../../drawing/figure.ts'
import { pictureOnSlide } from '../../drawing/picture/draw-fill.ts'
import { paintOf } from '../../drawing/read-fill.ts'
import { strokeConfig } from '../../drawing/stroke-config.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { round } from '../../round.ts'

/** What the engine stores of how a shape is painted. */
export const paintAttrs = (
  { line, fill, box }: ShapeFigure,
  images: DrawnImages,
): SlideAttrsJson<'shape'> => ({ ...strokeAttrs(line), ...fillAttrs(fill, box, images) })

/** Shapes differ in what they have by default, so all is said. */
export function strokeAttrs(line: Line | undefined): SlideAttrsJson<'shape'> {
  return line ? { stroke: true, stroke_config: strokeConfig(line) } : { stroke: false }
}

/** The engine fills with a colour, or stretches a picture over the shape. */
function fillAttrs(fill: Fill, size: Size, images: DrawnImages): SlideAttrsJson<'shape'> {
  if (!fill) return { fill: false }
  const picture = pictureOnSlide(fill, size, images)
  if (picture) return { fill: true, fill_config: { fill: picture } }
  const { color, opacity } = paintOf(fill)!
  return { fill: true, fill_config: { fill: color, 'fill-opacity': round(opacity) } }
}
