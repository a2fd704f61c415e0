import { sum } from 'es-toolkit'
import { usualFont } from '#common/text/engine-measures.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { fitText } from '../../fitting/fit-text.ts'
import type { SetText, Tightness } from '../../fitting/fittable-text.ts'
import { leastExcess, rowRules } from '../../fitting/fitting-rules.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { round } from '../../round.ts'
import type { TextBodyJson } from '../text/read-text-body.ts'

/** The text of a cell, which may make its row higher. */
export interface CellText {
  readonly text: TextBodyJson
  /** px that its lines may be wide */
  readonly width: number
  /** px of the cell's height that its borders take */
  readonly borders: number
}

type Cells = NodeJson[]

/** px that stand for the height of a row where the file leaves it out. No row is lower. */
export const unsaidHeight = 1

export interface FittedRows {
  readonly rows: readonly Cells[]
  /** px, as each row is drawn */
  readonly heights: readonly number[]
}

/**
 * Rows grow with their text. Where that makes a table higher than the file says, rows get back their stored heights,
 * those whose letters have to be squeezed least first, until the table is as high as its author saw it.
 * @param heights px, by row, or `unsaidHeight`
 * @param height px of the whole table
 * @param texts by cell; cells without one don't make their row higher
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
  // Rows without a stored height share what the others leave of the table's. Where all have one, nobody asks for `share`.
  const unsaid = heights.filter(one => one === unsaidHeight).length
  const share = Math.max(1, (height - sum(heights)) / unsaid)
  const fitted = rows.flatMap((cells, at) => {
    const room = heights[at] === unsaidHeight ? share : heights[at]!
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
const cellHeight = (cell: CellText | undefined): number =>
  cell ? cell.text.height + cell.borders : 0

/** Undefined where the text can't be squeezed into `room` px: the author saw a higher row, too. */
function fitRow(
  cells: Cells,
  room: number,
  texts: ReadonlyMap<NodeJson, CellText>,
): { readonly cells: Cells; readonly effort: number } | undefined {
  let effort = 0
  const fitted: NodeJson[] = []
  for (const cell of cells) {
    const known = texts.get(cell)
    if (!known) {
      fitted.push(cell)
      continue
    }
    const { text, borders } = known
    const set = ({ tracking }: Tightness) => squeeze(known, 1 - tracking)
    const squeezed = fitText({ ...text, fit: 'grows', set }, { height: room - borders }, rowRules)
    if (squeezed.height + borders > room + leastExcess) return undefined
    effort = Math.max(effort, squeezed.effort)
    fitted.push(squeezed.effort ? { ...cell, content: squeezed.paragraphs } : cell)
  }
  return { cells: fitted, effort }
}

interface SqueezedText extends SetText {
  readonly paragraphs: NodeJson[]
  /** how much closer its letters are drawn, as a share of their size */
  readonly effort: number
}

function squeeze({ text, width }: CellText, effort: number): SqueezedText {
  if (effort === 0) return { ...text, effort }
  const paragraphs = text.paragraphs.map(paragraph => ({
    ...paragraph,
    content: paragraph.content?.map(node => ({
      ...node,
      marks: squeezedMarks(node.marks, effort),
    })),
  }))
  return { ...text, ...layOutText(paragraphs, width), paragraphs, effort }
}

function squeezedMarks(marks: readonly MarkJson[] = [], closer: number): MarkJson[] {
  const size = markedSize(marks) ?? usualFont.size
  const spacing = Number(markValue(marks, 'letter_spacing') ?? 0) - closer * size
  const others = marks.filter(({ _ }) => _ !== 'letter_spacing')
  return [...others, { _: 'letter_spacing', value: round(spacing) }]
}

const markValue = (marks: readonly MarkJson[] | undefined, name: MarkJson['_']): unknown =>
  marks?.find(({ _ }) => _ === name)?.value
