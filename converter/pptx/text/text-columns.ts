import type { MarkJson, NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { drawnLineHeight } from '../../fonts/line-height.ts'
import { type LineStart, lineStarts } from '../../fonts/line-starts.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { markerRoom } from './count-lines.ts'
import { continuedLists } from './lists.ts'
import { usualSize } from './marks.ts'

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
  readonly line: number
  readonly starts: readonly LineStart[]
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
  const paragraphs = text.paragraphs.map(paragraph => measure(paragraph, width))
  const needed = paragraphs.reduce((sum, paragraph) => sum + heightOf(paragraph), 0)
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

/** pt; the engine's lines are as high as those of such a text at least */
const leastSize = 11

/** The fonts of all texts are named. */
const usual = { family: 'Arial', size: usualSize }

function measure(paragraph: NodeJson, width: number): MeasuredParagraph {
  const { attrs = {}, content = [] } = paragraph
  const length = (name: keyof SlideAttrsJson<'paragraph'>) => Number(attrs[name] ?? 0)
  const marker = markerSpace(attrs)
  const room = Math.max(width - length('indentLeft') - marker - length('indentRight'), 10)
  const first = length('indentFirst') - length('indentLeft')
  // A marker and the tab behind it end where the other lines begin.
  const tab = first < 0 || marker ? content.slice(0, 2).findIndex(({ type }) => type === 'tab') : -1
  const starts = lineStarts(content.slice(tab + 1), room, usual, tab < 0 ? first : 0)
  const looks = [attrs.textMarks as MarkJson[] | undefined, ...content.map(({ marks }) => marks)]
  const sizes = looks.map(marks => markedSize(marks) ?? 0)
  return {
    paragraph,
    before: length('paddingTop'),
    after: length('paddingBottom'),
    line: drawnLineHeight(Number(attrs.lineHeight ?? 1), Math.max(...sizes, leastSize)),
    starts: starts.map(({ node, offset }) => ({ node: node + tab + 1, offset })),
  }
}

/** px between where the engine has the paragraph begin and its text */
const markerSpace = ({ listId, listLevel }: Record<string, unknown>): number =>
  listId ? markerRoom * (Number(listLevel ?? 0) + 1) : 0

const heightOf = ({ before, after, line, starts }: MeasuredParagraph): number =>
  before + line * (starts.length + 1) + after

/** A line that lacks less than this share of its height still fits. */
const tolerance = 0.2

function fill(paragraphs: readonly MeasuredParagraph[], height: number): NodeJson[][] {
  const columns: NodeJson[][] = [[]]
  let used = 0
  for (const measured of paragraphs) {
    const { before, after, line, starts } = measured
    const count = starts.length + 1
    let from = 0
    if (used > 0) used += before
    for (let at = 0; at < count; at++) {
      if (used > 0 && used + line * (1 - tolerance) > height) {
        if (at > from) columns.at(-1)!.push(linesOf(measured, from, at))
        columns.push([])
        from = at
        used = 0
      }
      used += line
    }
    const isAtTop = columns.length > 1 && columns.at(-1)!.length === 0
    const lines = linesOf(measured, from, count)
    // Nothing keeps a text from the top of its column.
    columns.at(-1)!.push(isAtTop ? { ...lines, attrs: { ...lines.attrs, paddingTop: 0 } } : lines)
    used += after
  }
  return columns
}

/** The lines of a paragraph from one up to another, as a paragraph of their own. */
function linesOf({ paragraph, starts }: MeasuredParagraph, from: number, to: number): NodeJson {
  if (from === 0 && to > starts.length) return paragraph
  const { attrs = {}, content = [] } = paragraph
  const shown = { ...attrs }
  if (to <= starts.length) shown.paddingBottom = 0
  if (from > 0) {
    shown.indentLeft = Number(attrs.indentLeft ?? 0) + markerSpace(attrs)
    shown.indentFirst = shown.indentLeft
    shown.paddingTop = 0
    delete shown.listId
    delete shown.listLevel
  }
  const lines = between(content, starts[from - 1], starts[to - 1])
  // The next line begins elsewhere anyway.
  if (to <= starts.length && lines.at(-1)?.type === 'hard_break') lines.pop()
  return { ...paragraph, attrs: shown, content: lines }
}

function between(
  content: readonly NodeJson[],
  start: LineStart = { node: 0, offset: 0 },
  end: LineStart = { node: content.length, offset: 0 },
): NodeJson[] {
  return content.slice(start.node, end.node + 1).flatMap((node, index) => {
    const at = start.node + index
    const from = at === start.node ? start.offset : 0
    const to = at === end.node ? end.offset : Number.POSITIVE_INFINITY
    if (to === 0) return []
    return node.text === undefined ? [node] : [{ ...node, text: node.text.slice(from, to) }]
  })
}
