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

/** in terms of the size of the lower text */
const nearBaseline = 0.25
/** px that texts may reach beyond the drawing, as another device's fonts do, before they are cut off */
const overhang = 4
/** px between two texts, below which the second just follows the first */
const leastGap = 1.5

/**
 * A part of an equation is a drawing in its line. Its texts stand in one text box: each baseline is a
 * paragraph, hardly higher than nothing, with tab stops where its texts begin. `look` is that of its signs.
 */
export function drawEquation(box: EquationBox, look: EquationLook): NodeJson {
  const width = round(box.width)
  const height = round(box.ascent + box.descent)
  const texts: PlacedText[] = []
  const paths: object[] = []
  const place = ({ text, look, strokes, parts, width }: EquationBox, x: number, y: number) => {
    if (text && look) texts.push({ text, look, x, y, width })
    for (const stroke of strokes ?? []) paths.push(...outline(stroke, x, y))
    for (const part of parts ?? []) place(part.box, x + part.x, y + part.y)
  }
  place(box, 0, box.ascent)
  const looks = texts.length > 0 ? texts.map(text => text.look) : [look]
  const ground = commonValue(looks, 'background_color')
  const color = commonValue(looks, 'color') ?? markValue(look, 'color') ?? '#000000'
  const lines = { w: width, h: height, fill: 'none', paths }
  const config = {
    type: customGeometryType,
    custGeomDefinition: { pathList: ground ? [rectangle(width, height), lines] : [lines] },
    ...{ width, height, fill: ground ?? 'none', stroke: color },
    ...{ 'stroke-width': paths.length ? round(Math.max(1, look.size / 16)) : 0 },
    ...{ paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: round(-box.descent) },
  }
  const textBox = {
    type: 'text_box',
    attrs: { anchor: 't', lIns: 0, tIns: 0, rIns: -overhang, bIns: -overhang },
    content: paragraphs(ground ? texts.map(withoutGround) : texts),
  }
  return { type: 'shape', attrs: { id: randomId(), config }, content: [textBox] }
}

function markValue({ marks }: EquationLook, name: string): unknown {
  return marks.find(({ _ }) => _ === name)?.value
}

/** Undefined where they differ. */
function commonValue(looks: readonly EquationLook[], mark: string): unknown {
  const first = markValue(looks[0]!, mark)
  return looks.every(look => markValue(look, mark) === first) ? first : undefined
}

/** That of a text would cover what is drawn above and below it. */
function withoutGround(text: PlacedText): PlacedText {
  const marks = text.look.marks.filter(({ _ }) => _ !== 'background_color')
  return { ...text, look: { ...text.look, marks } }
}

function rectangle(w: number, h: number) {
  const corners = [
    [w, 0],
    [w, h],
    [0, h],
  ] as const
  const paths = [
    { action: 'moveTo', point: { x: 0, y: 0 } },
    ...corners.map(([x, y]) => ({ action: 'lnTo', point: { x, y } })),
    { action: 'close' },
  ]
  return { w, h, stroke: false, paths }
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
  let end = 0
  return rowsOf(texts).map(row => {
    const largest = row.reduce((most, text) => (text.look.size > most.look.size ? text : most))
    const { size, name } = largest.look.font
    const index = row.find(({ look }) => look.marks.some(({ _ }) => _ === 'subscript'))
    const line = lowestLine(size, name, index && toldSize(index.look))
    const baseline = (row[0]!.y + row.at(-1)!.y) / 2
    const above = Math.max(0, Math.round(baseline - line.ascent - end))
    end += above + line.height
    return paragraph(row, line.factor, above)
  })
}

/** px; the engine draws indices smaller than that. */
function toldSize({ marks }: EquationLook): number {
  return Number(marks.find(({ _ }) => _ === 'font_size')?.value) / 0.75
}

/** Texts whose baselines are next to each other share one: two lines can't be that close. */
function rowsOf(texts: readonly PlacedText[]): PlacedText[][] {
  const rows: PlacedText[][] = []
  for (const text of texts.toSorted((a, b) => a.y - b.y)) {
    const row = rows.at(-1)
    if (row && text.y - row[0]!.y < nearBaseline * text.look.size) row.push(text)
    else rows.push([text])
  }
  return rows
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
