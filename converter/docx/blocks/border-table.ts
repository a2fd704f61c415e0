import { mapValues } from 'es-toolkit'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { CellBorders } from '../styles/borders.ts'
import type { ParagraphBorders } from '../styles/paragraph-borders.ts'
import type { LinesAndGaps } from '../styles/unequal-lines.ts'
import { edgeAttrs } from '../tables/cell-edges.ts'
import type { WordsAcross } from '../text/paragraph-builder.ts'
import type { SharedBorders } from './shared-borders.ts'

/** px that the table's column is wide at least. Where the text has no room for it, the table reaches beyond both its sides. */
const leastWidth = 30

/**
 * The table that draws borders around `paragraphs`. Pages end between rows, so each paragraph has one. `width` is that of
 * the text around the table, and `words` where its words are, if that is known.
 */
export function borderTable(
  borders: SharedBorders,
  paragraphs: readonly NodeJson[],
  width: number,
  words?: WordsAcross,
): NodeJson {
  const { left, right, distances, lines } = borders
  // A cell's text begins behind its left line, but ends where it would without the right one.
  const reach = distances.left + (lines.left?.width ?? 0)
  const inner = width - left - right + reach + distances.right
  const lacking = Math.max(0, leastWidth - inner)
  const last = paragraphs.length - 1
  const rows = paragraphs.map((paragraph, index) =>
    rowAround(paragraph, {
      left: lines.left,
      top: index === 0 ? lines.top : undefined,
      right: lines.right,
      bottom: index === last ? lines.bottom : lines.between,
    }),
  )
  const attrs: AttrsJson<'table'> = {
    colgroup: [{ width: round(inner + lacking) }],
    indent: round(left - reach - lacking / 2),
    ...(words && { wordsLeft: round(words.left), wordsRight: round(words.right) }),
  }
  return { type: 'table', attrs, content: rows }
}

function rowAround(paragraph: NodeJson, edges: ParagraphBorders): NodeJson {
  const { backgroundColor, ...others } = paragraph.attrs ?? {}
  const innerLines = innerLinesOf(edges)
  const attrs: AttrsJson<'table_cell'> = {
    verticalAlign: 'top',
    ...edgeAttrs(edges),
    ...(innerLines && { innerLines }),
    backgroundColor,
  }
  // A ground of its own would cover the inner lines.
  const content = innerLines ? { ...paragraph, attrs: others } : paragraph
  const cell: NodeJson = { type: 'table_cell', attrs, content: [content] }
  // Rows grow with their text.
  return { type: 'table_row', attrs: { height: 1 }, content: [cell] }
}

/** Borders of several lines have all but the first one further in. */
function innerLinesOf(
  edges: ParagraphBorders,
): Partial<Record<keyof CellBorders, LinesAndGaps>> | undefined {
  const { left, top, right, bottom } = mapValues(edges, border => border?.inner)
  return left || top || right || bottom ? { left, top, right, bottom } : undefined
}
