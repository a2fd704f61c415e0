import { sum } from 'es-toolkit'
import { markerIndent } from '#common/text/lines/marker-room.ts'
import type { NodeJson } from '../../document-json.ts'
import { type DrawnLine, engineLook, layOutText } from '../../measuring/lay-out-text.ts'
import { continuedLists } from './lists.ts'

export type ListMap = Record<string, unknown>

/** What stands in one column of a text. */
export interface TextColumn {
  readonly paragraphs: NodeJson[]
  readonly listMap?: ListMap
}

/** px */
interface ColumnRoom {
  readonly width: number
  readonly height: number
}

/** px, of a paragraph in lines of a certain width */
interface MeasuredParagraph {
  readonly paragraph: NodeJson
  readonly before: number
  readonly after: number
  readonly lines: readonly DrawnLine[]
}

/**
 * Spreads a text over `most` columns, each of which is filled before the next one begins. Where that is too much for
 * them, all get as much longer as it takes. A long paragraph goes on in the next column.
 */
export function spreadOverColumns(
  text: TextColumn,
  { width, height }: ColumnRoom,
  most: number,
): TextColumn[] {
  const paragraphs = text.paragraphs.map(one => measure(one, width, text.listMap))
  const needed = sum(paragraphs.map(heightOf))
  let room = Math.max(height, needed / most, 1)
  let columns = fill(paragraphs, room)
  while (columns.length > most) {
    room *= 1.02
    columns = fill(paragraphs, room)
  }
  const earlier: NodeJson[] = []
  return columns.map(column => {
    const listMap = continuedLists(text.listMap, earlier)
    earlier.push(...column)
    return { paragraphs: column, ...(listMap && { listMap }) }
  })
}

function measure(
  paragraph: NodeJson,
  width: number,
  lists: ListMap | undefined,
): MeasuredParagraph {
  const { attrs } = paragraph
  const { lines } = layOutText([paragraph], width, { ...engineLook, lists })
  const length = (name: 'paddingTop' | 'paddingBottom') => Number(attrs?.[name] ?? 0)
  return { paragraph, before: length('paddingTop'), after: length('paddingBottom'), lines }
}

const heightOf = ({ before, after, lines }: MeasuredParagraph): number =>
  before + sum(lines.map(({ height }) => height)) + after

/** A line that lacks less than this share of its height still fits. */
const tolerance = 0.2

function fill(paragraphs: readonly MeasuredParagraph[], height: number): NodeJson[][] {
  const columns: NodeJson[][] = [[]]
  let used = 0
  for (const measured of paragraphs) {
    const { before, after, lines } = measured
    let from = 0
    if (used > 0) used += before
    for (const [at, line] of lines.entries()) {
      if (used > 0 && used + line.height * (1 - tolerance) > height) {
        if (at > from) columns.at(-1)!.push(linesOf(measured, from, at))
        columns.push([])
        from = at
        used = 0
      }
      used += line.height
    }
    const isAtTop = columns.length > 1 && columns.at(-1)!.length === 0
    const rest = linesOf(measured, from, lines.length)
    // Nothing keeps a text from the top of its column.
    columns.at(-1)!.push(isAtTop ? { ...rest, attrs: { ...rest.attrs, paddingTop: 0 } } : rest)
    used += after
  }
  return columns
}

/** The lines of a paragraph from one up to another, as a paragraph of their own. */
function linesOf({ paragraph, lines }: MeasuredParagraph, from: number, to: number): NodeJson {
  if (from === 0 && to === lines.length) return paragraph
  const { attrs = {}, content = [] } = paragraph
  const shown = { ...attrs }
  if (to < lines.length) shown.paddingBottom = 0
  if (from > 0) {
    const marker = attrs.listId ? markerIndent * (Number(attrs.listLevel ?? 0) + 1) : 0
    shown.indentLeft = Number(attrs.indentLeft ?? 0) + marker
    shown.indentFirst = shown.indentLeft
    shown.paddingTop = 0
    delete shown.listId
    delete shown.listLevel
  }
  const part = between(content, lines[from]!, lines[to] ?? { node: content.length, offset: 0 })
  // The next line begins elsewhere anyway.
  if (to < lines.length && part.at(-1)?.type === 'hard_break') part.pop()
  return { ...paragraph, attrs: shown, content: part }
}

type LineStart = Pick<DrawnLine, 'node' | 'offset'>

function between(content: readonly NodeJson[], start: LineStart, end: LineStart): NodeJson[] {
  return content.slice(start.node, end.node + 1).flatMap((node, index) => {
    const at = start.node + index
    const from = at === start.node ? start.offset : 0
    const to = at === end.node ? end.offset : Number.POSITIVE_INFINITY
    if (to === 0) return []
    return node.text === undefined ? [node] : [{ ...node, text: node.text.slice(from, to) }]
  })
}
