import { type Box, type Figure, isPicture, type ShapeFigure } from '../../drawing/figure.ts'
import { drawFigures } from '../../drawing/picture/draw-figures.ts'
import { fillingPicture } from '../../drawing/picture/draw-picture.ts'
import type { AnchoredSource, SheetDrawing } from './anchored-source.ts'
import { areaOf, boxAt, stretchArea } from './drawing-boxes.ts'
import { type Position, widen } from './position.ts'

/**
 * Makes one picture of the shapes. `frame` is the box that they were laid out for, which is stretched to the cells at
 * `pos`. Without it the picture fills these cells.
 */
export function drawShapes(
  all: readonly Figure[],
  frame: Box | undefined,
  pos: Position,
  source: AnchoredSource,
): SheetDrawing | undefined {
  if (!source.paint.addDrawing(pos)) return undefined
  const figures = all
    .filter(figure => figure.kind === 'shape')
    .map(figure => source.paint.reduce(figure, pos))
    .filter(({ outline, text }) => text || outline.definition?.pathList?.length !== 0)
  const [only] = figures
  if (!only) return undefined
  if (figures.length === 1 && isPicture(only.fill) && isPlain(only)) {
    const fill = only.fill.darkens ? { ...only.fill, opacity: markerOpacity } : only.fill
    return { type: 'img', path: fillingPicture(fill, only.box, source.images), pos }
  }
  const shown = boxAt(pos, source.grid)
  const stretchesTexts = frame !== undefined && frame.width > shown.width
  const picture = drawFigures(figures, { ...source, stretchesTexts, drawsShadows: true })
  if (!picture) return undefined
  const area = frame && stretchArea(picture.area, frame, shown)
  const place = area ? widen(pos, { frame: areaOf(shown), area }, source.grid) : pos
  return { type: 'img', path: picture.name, pos: place }
}

/** Of strokes that darken what they cover: cells are painted apart, so they have to shine through instead. */
const markerOpacity = 0.5

const isPlain = ({ box, line, outline, shadow, softEdge }: ShapeFigure): boolean =>
  outline.type === 'rect' && !(box.deg || box.flipH || box.flipV || line || shadow || softEdge)
