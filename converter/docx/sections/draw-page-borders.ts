import { sum } from 'es-toolkit'
import { randomId } from '#common/random-id.ts'
import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { AttrsJson, DrawingJson, NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import { mostLayers } from '../drawings/drawing-layer.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import type { PageBorders, Side } from './page-borders.ts'

/** Lays them over the pages that show this header or footer: they are a drawing at its start. */
export function addPageBorders(
  decoration: NodeJson,
  borders: PageBorders,
  { page }: DocxSource,
): void {
  const content = decoration.content ?? []
  const first = content[0]?.type === 'paragraph' ? content[0] : flatParagraph()
  if (first !== content[0]) content.unshift(first)
  first.content = [...drawBorders(borders, page.left), ...(first.content ?? [])]
  decoration.content = content
}

/** A drawing for the lines of each width. It counts from `textStart`, px from the paper's left edge. */
function drawBorders(borders: PageBorders, textStart: number): NodeJson[] {
  const { lines } = borders
  const shifts = new Map<number, number[]>()
  let start = -sum(lines) / 2
  for (const [at, width] of lines.entries()) {
    const isGap = at % 2 === 1
    if (!isGap) shifts.set(width, [...(shifts.get(width) ?? []), start + width / 2])
    start += width
  }
  return Array.from(shifts, ([stroke, ofStroke]) => drawLines(borders, stroke, ofStroke, textStart))
}

/** `shifts` are px from the middle of all lines, inwards. */
function drawLines(
  { isInFront, look, drawn, left, top, width, height }: PageBorders,
  stroke: number,
  shifts: readonly number[],
  textStart: number,
): NodeJson {
  const [w, h] = [round(width), round(height)]
  const paths = shifts.flatMap(shift => pathsAt(shift, drawn, w, h))
  /** how long a dash and the gap after it are, in terms of the line's width */
  const dash = look.style === 'dashed' ? 3 : look.style === 'dotted' ? 1 : 0
  const config: DrawingJson = {
    type: customGeometryType,
    custGeomDefinition: { pathList: [{ w, h, fill: 'none', paths }] },
    width: w,
    height: h,
    fill: 'none',
    paddingLeft: 0,
    paddingTop: 0,
    paddingRight: 0,
    paddingBottom: 0,
    stroke: look.color,
    'stroke-width': round(stroke),
    'stroke-linecap': dash ? undefined : 'square',
    'stroke-dasharray': dash ? `${dash * stroke} ${dash * stroke}` : undefined,
    alignment: 'over-page',
    left: round(left - textStart),
    top: round(top),
    order: isInFront ? mostLayers : -1,
  }
  return {
    type: 'connector',
    attrs: { id: randomId(), config } satisfies AttrsJson<'connector'>,
  }
}

/** The lines at these sides of a box of `width` px by `height` px, moved inwards by `shift` px. */
function pathsAt(shift: number, drawn: readonly Side[], width: number, height: number) {
  const [start, right, bottom] = [round(shift), round(width - shift), round(height - shift)]
  const corners = {
    top: [start, start, right, start],
    right: [right, start, right, bottom],
    bottom: [right, bottom, start, bottom],
    left: [start, bottom, start, start],
  } as const
  return drawn.flatMap(side => {
    const [x1, y1, x2, y2] = corners[side]
    return [
      { action: 'moveTo', point: { x: x1, y: y1 } },
      { action: 'lnTo', point: { x: x2, y: y2 } },
    ]
  })
}
