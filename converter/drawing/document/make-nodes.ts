import { randomId } from '#common/random-id.ts'
import type { AttrsJson, DrawingJson, NodeJson } from '../../document-json.ts'
import { toThousandths } from '../../round.ts'
import type { Line, PictureSource, ShapeFigure } from '../figure.ts'
import type { DrawingSurroundings } from '../placed-drawing.ts'
import { paintOf } from '../read-fill.ts'
import { boxConfig, lineConfig, outlineConfig } from './drawing-config.ts'
import { makeTextBox } from './text-box.ts'

export function makeShape(figure: ShapeFigure, surroundings: DrawingSurroundings): NodeJson {
  const fill = paintOf(figure.fill)
  const config: DrawingJson = {
    ...boxConfig(figure.box),
    ...outlineConfig(figure.outline),
    ...lineConfig(figure.line),
    fill: fill?.color ?? 'none',
    'fill-opacity': toThousandths(fill?.opacity ?? 1),
  }
  return {
    type: 'shape',
    attrs: { id: randomId(), config } satisfies AttrsJson<'shape'>,
    content: [makeTextBox(figure.text, figure.box.width, surroundings)],
  }
}

export const makeTextAlone = (figure: ShapeFigure, surroundings: DrawingSurroundings): NodeJson =>
  makeShape(
    { ...figure, outline: { type: 'rect' }, fill: undefined, line: undefined },
    surroundings,
  )

export function makeConnector({ box, outline, line }: ShapeFigure): NodeJson {
  const config: DrawingJson = {
    ...boxConfig(box),
    ...outlineConfig(outline),
    ...lineConfig(line),
    fill: 'none',
  }
  return {
    type: 'connector',
    attrs: { id: randomId(), config } satisfies AttrsJson<'connector'>,
  }
}

export function makePicture(
  { box, outline }: ShapeFigure,
  source: PictureSource,
  line?: Line,
): NodeJson {
  const config: DrawingJson = {
    ...boxConfig(box),
    ...(outline.type !== 'rect' && outlineConfig(outline)),
    ...(line ? lineConfig(line) : { 'stroke-width': 0 }),
  }
  config.file_id = source.name
  if (source.crop) config.crop = source.crop
  if (source.darkens) config.darkens = true
  return {
    type: 'picture',
    attrs: { id: randomId(), config } satisfies AttrsJson<'picture'>,
  }
}
