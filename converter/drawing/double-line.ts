import { isArrowhead, type Line, type ShapeFigure } from './figure.ts'

/** px; nobody sees what is between thinner lines */
const leastWidth = 3

const straight = /^(?:line|straightConnector1)$/

/** One of the lines that a wider one consists of, in widths of the whole: how far from its middle, and how wide */
type Stroke = readonly [aside: number, width: number]

/** By their names in files. Those at the left or outside come first. */
const strokesOf: ReadonlyMap<string, readonly Stroke[]> = new Map([
  [
    'dbl',
    [
      [-1 / 3, 1 / 3],
      [1 / 3, 1 / 3],
    ],
  ],
  [
    'thickThin',
    [
      [-0.2, 0.6],
      [0.4, 0.2],
    ],
  ],
  [
    'thinThick',
    [
      [-0.4, 0.2],
      [0.2, 0.6],
    ],
  ],
  [
    'tri',
    [
      [-5 / 12, 1 / 6],
      [0, 1 / 3],
      [5 / 12, 1 / 6],
    ],
  ],
])

/** The engine's strokes are single: a straight line or a frame of several is a figure for each. */
export function splitDoubleLine(figure: ShapeFigure, kind: string | undefined): ShapeFigure[] {
  const { line, outline } = figure
  const strokes = strokesOf.get(kind ?? '')
  const hasHeads = isArrowhead(line?.start) || isArrowhead(line?.end)
  if (!strokes || !line || line.width < leastWidth || hasHeads) return [figure]
  if (outline.type === 'rect')
    return [{ ...figure, line: undefined }, ...frames(figure, line, strokes)]
  if (!straight.test(outline.type)) return [figure]
  // Only the first line keeps the text.
  const bare = { ...figure, text: undefined }
  return strokes.map((stroke, at) => besideLine(at === 0 ? figure : bare, line, stroke))
}

function besideLine(figure: ShapeFigure, line: Line, [aside, width]: Stroke): ShapeFigure {
  const { box } = figure
  const falls = Boolean(box.flipH) === Boolean(box.flipV)
  const angle = Math.atan2(falls ? box.height : -box.height, box.width) + (box.deg * Math.PI) / 180
  const distance = aside * line.width
  return {
    ...figure,
    box: {
      ...box,
      left: box.left - Math.sin(angle) * distance,
      top: box.top + Math.cos(angle) * distance,
    },
    line: { ...line, width: width * line.width },
  }
}

const frames = (
  { kind, box, outline }: ShapeFigure,
  line: Line,
  strokes: readonly Stroke[],
): ShapeFigure[] =>
  strokes.map(([aside, width]) => {
    const inwards = aside * line.width
    return {
      kind,
      outline,
      fill: undefined,
      box: {
        ...box,
        left: box.left + inwards,
        top: box.top + inwards,
        width: Math.max(0, box.width - 2 * inwards),
        height: Math.max(0, box.height - 2 * inwards),
      },
      line: { ...line, width: width * line.width },
    }
  })
