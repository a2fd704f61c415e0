/*
 * Draws a matrix of an equation as one shape in the line of text. Widths are estimated from the
 * number of letters, since nothing is measured here; they give the tab stops of the columns, and
 * those give the place of the closing bracket. The rows become paragraphs of a text box that share
 * these stops, and the brackets become paths of the shape's geometry. All lengths grow with the
 * font's size.
 */
import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { NodeJson } from '../../document-json.ts'
import { lineHeightFactor } from '../../fonts/line-height.ts'
import { randomId } from '../../random-id.ts'
import { round } from '../../round.ts'
import type { EquationMatrix, EquationPiece } from './equation-text.ts'
import type { LineFont } from './run-formats.ts'

/** In terms of the font's size, roughly: a letter, one in an index, the room between columns, the rows. */
const letter = 0.45
const indexLetter = 0.35
/**
 * Half of it stands on each side of a column.
 */
const gap = 0.75
const rowHeight = 1.35
/** what indices make their row higher */
const indexHeight = 0.27
const bracketWidth = 0.35

/**
 * A matrix is a drawing in the line, whose middle is that of the text: a box with brackets at its sides, in
 * which each row is a paragraph with a tab stop for each column. So it reaches below its line.
 */
export function drawMatrix(
  { rows, open, close, isCentred }: EquationMatrix,
  font: LineFont,
  textOf: (piece: EquationPiece) => NodeJson,
): NodeJson {
  // px from pt: 12 pt are 16 px.
  const size = font.size / 0.75
  const start = open ? bracketWidth * size : 0
  const stops: number[] = []
  let end = start
  // Rows may differ in length: the longest one sets the number of columns, and a missing cell has
  // no width.
  for (let column = 0; column < Math.max(...rows.map(row => row.length)); column++) {
    const width = Math.max(...rows.map(row => widthOf(row[column] ?? []))) * size
    const left = end + (gap * size) / 2
    // At 16 px, behind an open bracket, a column of one letter starts at 5.6 + 6 = 11.6 px. Its
    // stop is there, or at 15.2 if centred, and the next column's room begins at 24.8.
    stops.push(isCentred ? left + width / 2 : left)
    end = left + width + (gap * size) / 2
  }
  const width = round(end + (close ? bracketWidth * size : 0))
  const hasIndex = (row: EquationMatrix['rows'][number]) => row.flat().some(({ script }) => script)
  // Two rows, one of them with an index, at 16 px: (2.7 + 0.27) * 16 = 47.52 px.
  const height = round(
    (rows.length * rowHeight + rows.filter(hasIndex).length * indexHeight) * size,
  )
  // The drawing's middle is to stand 0.3 of the size above the foot of the line. Of 47.52 px,
  // 23.76 - 4.8 = 18.96 reach below it, which the negative padding at the bottom lets happen. A
  // low drawing gets none.
  const below = Math.max(0, height / 2 - 0.3 * size)
  const tabStops = stops.map(pos => ({
    pos: round(pos),
    type: isCentred ? 'center' : 'left',
    leader: 'none',
  }))
  const lineHeight = lineHeightFactor(rowHeight * size, font.size, font.name)
  // A tab comes before the first cell, too, as its column also begins at a stop.
  const content = rows.map(
    (row): NodeJson => ({
      type: 'paragraph',
      attrs: { lineHeight, paddingTop: 0, paddingBottom: 0, tabStops },
      content: row.flatMap(cell => [{ type: 'tab' }, ...cell.map(textOf)]),
    }),
  )
  const paths = [
    ...bracket(open, 0, bracketWidth * size, height),
    ...bracket(close, width, width - bracketWidth * size, height),
  ]
  // Without brackets there are no paths, and the stroke is 0 wide so that no outline shows.
  const config = {
    type: customGeometryType,
    custGeomDefinition: { pathList: [{ w: width, h: height, fill: 'none', paths }] },
    ...{ width, height, fill: 'none', stroke: '#000000', 'stroke-width': paths.length ? 1 : 0 },
    ...{ paddingLeft: 2, paddingTop: 0, paddingRight: 2, paddingBottom: round(-below) },
  }
  const box = {
    type: 'text_box',
    attrs: { anchor: 't', lIns: 0, tIns: 0, rIns: 0, bIns: 0 },
    content,
  }
  return { type: 'shape', attrs: { id: randomId(), config }, content: [box] }
}

function widthOf(pieces: readonly EquationPiece[]): number {
  return pieces.reduce(
    (sum, { text, script }) => sum + text.length * (script ? indexLetter : letter),
    0,
  )
}

/** From its outer edge at `outer` px to its ends at `inner` px. */
function bracket(sign: string, outer: number, inner: number, height: number): object[] {
  // `inner` lies right of `outer` for the opening sign and left of it for the closing one, so the
  // same steps draw both, mirrored.
  const point = (x: number, y: number) => ({ x: round(x), y: round(y) })
  const move = (x: number, y: number) => ({ action: 'moveTo', point: point(x, y) })
  const line = (x: number, y: number) => ({ action: 'lnTo', point: point(x, y) })
  const curve = (...points: [number, number][]) => ({
    action: 'cubicBezTo',
    points: points.map(([x, y]) => point(x, y)),
  })
  const middle = (outer + inner) / 2
  switch (sign) {
    case '':
      return []
    case '(':
    case ')':
      return [
        move(inner, 0),
        curve([outer, height * 0.25], [outer, height * 0.75], [inner, height]),
      ]
    case '[':
    case ']':
      return [move(inner, 0), line(middle, 0), line(middle, height), line(inner, height)]
    case '{':
    case '}':
      // The tip reaches `outer` at half the height; the straight stretches run along `middle`.
      return [
        move(inner, 0),
        curve([middle, 0], [middle, 0], [middle, height * 0.15]),
        line(middle, height * 0.4),
        curve([middle, height / 2], [outer, height / 2], [outer, height / 2]),
        curve([outer, height / 2], [middle, height / 2], [middle, height * 0.6]),
        line(middle, height * 0.85),
        curve([middle, height], [middle, height], [inner, height]),
      ]
    // Any other sign is drawn as an upright line.
    default:
      return [move(middle, 0), line(middle, height)]
  }
}
