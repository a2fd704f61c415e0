import { sum } from 'es-toolkit'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { leastExcess } from '../../fitting/fitting-rules.ts'
import { engineSize } from '../../fonts/line-height.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { round } from '../../round.ts'
import type { TextBodyJson } from '../text/read-text-body.ts'

/** What makes a row as high as it is. */
export interface CellText {
  readonly text: TextBodyJson
  /** px that its lines have */
  readonly width: number
  /** px of the cell's height that its lines lack */
  readonly borders: number
}

type Cells = NodeJson[]

export interface FittedRows {
  readonly rows: readonly Cells[]
  /** px that each is drawn high */
  readonly heights: readonly number[]
}

/** How much closer letters are drawn, as shares of their size */
const squeezes = [0.01, 0.02, 0.03]
/** the same in fonts that the device has */
const unseen = 0.02

/**
 * Rows are as high as their text. Where a font that stands in for another, or a part of a pixel, gives a cell a line
 * more than its author saw, the table would run over what lies below. As many rows as it takes get back the height
 * that the file says, where letters that are a little closer are enough for that.
 * @param heights px, by row; 1 where the file leaves them out
 * @param height px of the whole table
 */
export function fitRows(
  rows: readonly Cells[],
  heights: readonly number[],
  height: number,
  texts: ReadonlyMap<NodeJson, CellText>,
): FittedRows {
  const textHeights = rows.map(cells =>
    cells.reduce((most, cell) => Math.max(most, cellHeight(texts.get(cell))), 0),
  )
  const drawn = heights.map((one, at) => Math.max(one, textHeights[at]!))
  let excess = sum(drawn) - height
  if (excess <= leastExcess) return { rows, heights: drawn }
  const unsaid = heights.filter(one => one <= 1).length
  const share = Math.max(1, (height - sum(heights)) / unsaid)
  const fitted = rows.flatMap((cells, at) => {
    const room = heights[at]! > 1 ? heights[at]! : share
    const gain = drawn[at]! - room
    const row = gain > leastExcess ? fitRow(cells, room, texts) : undefined
    return row ? [{ ...row, at, gain }] : []
  })
  const result = [...rows]
  for (const { at, cells, gain } of fitted.sort((a, b) => a.effort - b.effort)) {
    if (excess <= leastExcess) break
    result[at] = cells
    drawn[at]! -= gain
    excess -= gain
  }
  return { rows: result, heights: drawn }
}

/** px */
function cellHeight(cell: CellText | undefined, content?: readonly NodeJson[]): number {
  if (!cell) return 0
  return (content ? layOutText(content, cell.width) : cell.text).height + cell.borders
}

/** Nothing for a row that was higher for its author, too. */
function fitRow(
  cells: Cells,
  room: number,
  texts: ReadonlyMap<NodeJson, CellText>,
): { readonly cells: Cells; readonly effort: number } | undefined {
  let effort = 0
  const fitted: NodeJson[] = []
  for (const cell of cells) {
    const known = texts.get(cell)
    const fits = (content?: NodeJson[]) => cellHeight(known, content) <= room + leastExcess
    if (!known || fits()) {
      fitted.push(cell)
      continue
    }
    const at = squeezes.findIndex(one => bears(known.text, one) && fits(squeeze(known.text, one)))
    if (at < 0) return undefined
    effort = Math.max(effort, at)
    fitted.push({ ...cell, content: squeeze(known.text, squeezes[at]!) })
  }
  return { cells: fitted, effort }
}

/** Lines in a font that the device has are too long by a hair's breadth at most. Arabic letters are joined. */
const bears = ({ hasStandIn, hasArabic }: TextBodyJson, closer: number): boolean =>
  !hasArabic && (hasStandIn || closer <= unseen)

const squeeze = ({ paragraphs }: TextBodyJson, by: number): NodeJson[] =>
  paragraphs.map(paragraph => ({
    ...paragraph,
    content: paragraph.content?.map(node => ({ ...node, marks: squeezedMarks(node.marks, by) })),
  }))

function squeezedMarks(marks: readonly MarkJson[] = [], closer: number): MarkJson[] {
  const size = markedSize(marks) ?? engineSize
  const spacing = Number(markValue(marks, 'letter_spacing') ?? 0) - closer * size
  const others = marks.filter(({ _ }) => _ !== 'letter_spacing')
  return [...others, { _: 'letter_spacing', value: round(spacing) }]
}

const markValue = (marks: readonly MarkJson[] | undefined, name: MarkJson['_']): unknown =>
  marks?.find(({ _ }) => _ === name)?.value
