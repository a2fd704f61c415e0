import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { lowestLine } from '../../fonts/line-height.ts'
import { randomId } from '../../random-id.ts'
import { round } from '../../round.ts'
import type { EquationBox, EquationLook, Stroke } from './equation-box.ts'

/** px from the drawing's left and top; `y` is the text's baseline. */
interface PlacedText {
  readonly text: string
  readonly look: EquationLook
  readonly x: number
  readonly y: number
  readonly width: number
}

/** px between two texts, below which the second just follows the first */
const leastGap = 1.5

/**
 * A part of an equation is a drawing in its line. Its texts stand in one text box: each baseline is a
 * paragraph, hardly higher than nothing, with tab stops where its texts begin.
 */
export function drawEquation(box: EquationBox): NodeJson {
  const width = round(box.width)
  const height = round(box.ascent + box.descent)
  const texts: PlacedText[] = []
  const paths: object[] = []
  const colors = new Set<unknown>()
  const place = ({ text, look, strokes, parts, width }: EquationBox, x: number, y: number) => {
    if (text && look) {
      texts.push({ text, look, x, y, width })
      colors.add(look.marks.find(({ _ }) => _ === 'color')?.value)
    }
    for (const stroke of strokes ?? []) paths.push(...outline(stroke, x, y))
    for (const part of parts ?? []) place(part.box, x + part.x, y + part.y)
  }
  place(box, 0, box.ascent)
  const color = colors.size === 1 ? [...colors][0] : undefined
  const config = {
    type: customGeometryType,
    custGeomDefinition: { pathList: [{ w: width, h: height, fill: 'none', paths }] },
    ...{ width, height, fill: 'none', stroke: color ?? '#000000' },
    ...{ 'stroke-width': paths.length ? 1 : 0 },
    ...{ paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: round(-box.descent) },
  }
  const textBox = {
    type: 'text_box',
    attrs: { anchor: 't', lIns: 0, tIns: 0, rIns: 0, bIns: 0 },
    content: paragraphs(texts),
  }
  return { type: 'shape', attrs: { id: randomId(), config }, content: [textBox] }
}

function outline({ points, isCurved }: Stroke, x: number, y: number): object[] {
  const [first, ...others] = points.map(point => ({
    x: round(x + point[0]),
    y: round(y + point[1]),
  }))
  const start = { action: 'moveTo', point: first }
  if (!isCurved) return [start, ...others.map(point => ({ action: 'lnTo', point }))]
  const curves = Array.from({ length: others.length / 3 }, (_, at) => ({
    action: 'cubicBezTo',
    points: others.slice(at * 3, at * 3 + 3),
  }))
  return [start, ...curves]
}

function paragraphs(texts: readonly PlacedText[]): NodeJson[] {
  const baselines = new Map<string, PlacedText[]>()
  for (const text of texts) {
    const key = `${Math.round(text.y)} ${text.look.font.size} ${text.look.font.name}`
    const others = baselines.get(key)
    if (others) others.push(text)
    else baselines.set(key, [text])
  }
  const lines = Array.from(baselines.values(), row => {
    const { size, name } = row[0]!.look.font
    const index = row.find(({ look }) => look.size < size / 0.75)
    const line = lowestLine(size, name, index && toldSize(index.look))
    return { row, line, top: row[0]!.y - line.ascent }
  })
  lines.sort((a, b) => a.top - b.top)
  let end = 0
  return lines.map(({ row, line, top }) => {
    const above = Math.max(0, Math.round(top - end))
    end += above + line.height
    return paragraph(row, line.factor, above)
  })
}

/** px; the engine draws indices smaller than that. */
function toldSize({ marks }: EquationLook): number {
  return Number(marks.find(({ _ }) => _ === 'font_size')?.value) / 0.75
}

function paragraph(row: readonly PlacedText[], lineHeight: number, paddingTop: number): NodeJson {
  const tabStops: object[] = []
  const content: NodeJson[] = []
  let end = 0
  for (const { text, look, x, width } of row.toSorted((a, b) => a.x - b.x)) {
    if (x - end > leastGap) {
      tabStops.push({ pos: round(x), type: 'left', leader: 'none' })
      content.push({ type: 'tab', marks: look.marks as MarkJson[] })
      end = x
    }
    content.push({ type: 'text', text, marks: look.marks as MarkJson[] })
    end += width
  }
  return {
    type: 'paragraph',
    attrs: { lineHeight, paddingTop, paddingBottom: 0, tabStops },
    content,
  }
}
