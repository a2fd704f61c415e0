import type { LineBox } from '#common/text/lines/line-box.ts'
import type { AttrsJson, MarkJson, NodeJson } from '../../document-json.ts'
import { goingOn } from '../../going-on.ts'
import { onPageFrom } from '../../parts-on-pages.ts'
import type { DrawingOver } from '../drawings/drawing-places.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import { textStart } from './paragraph-content.ts'

/** A paragraph as nodes, parted where page breaks stand in it. */
export interface ParagraphParts {
  /** none for a paragraph that only breaks the page */
  readonly parts: readonly NodeJson[]
  /** A break of a page or column stands in it. */
  readonly breaksPage: boolean
  /** Whether the break behind each part but the last ends a column, and no page. */
  readonly endsColumns: readonly boolean[]
  /** What follows begins on a new page. */
  readonly endsInBreak: boolean
}

/** `over` are the drawings that stand over the parts, by the index of these. */
export function partParagraph(
  { content, isEndGone, markFormat }: GatheredParagraph,
  attrs: AttrsJson<'paragraph'>,
  over: readonly (readonly DrawingOver[])[],
): ParagraphParts {
  const { parts, last, endsColumns } = content
  const breaksPage = parts.length > 1
  const endsInBreak = breaksPage && last.length === 0 && !over[parts.length - 1]
  const isBare = parts.every(nodes => nodes.length === 0) && over.length === 0 && !attrs.listId
  if (isBare && (breaksPage || isEndGone))
    return { parts: [], breaksPage, endsColumns, endsInBreak }
  const shown = endsInBreak ? parts.slice(0, -1) : parts
  const start = textStart(shown)
  const nodes = shown.map((nodes, index) => {
    const own = index === start ? attrs : goingOn(attrs, `-${index}`)
    const pageStarts = content.pageStarts[index]!
    const drawings = over[index]?.map(({ node, page }) =>
      onPageFrom(node, page > 0 ? pageStarts[page - 1]! : 0),
    )
    const node = paragraphNode(nodes, drawings ?? [], own, markFormat.marks)
    if (pageStarts.length > 0) node.attrs!.pageStarts = pageStarts
    const footnotes = content.footnotes[index]!
    if (footnotes.length > 0) node.attrs!.footnotes = footnotes
    return node
  })
  return { parts: nodes, breaksPage, endsColumns, endsInBreak }
}

function paragraphNode(
  line: readonly NodeJson[],
  over: readonly NodeJson[],
  attrs: AttrsJson<'paragraph'>,
  endMarks: readonly MarkJson[],
): NodeJson {
  const last = line.at(-1)
  const endsInEmptyLine = !last || last.type === 'hard_break'
  const node: NodeJson = {
    type: 'paragraph',
    attrs: endsInEmptyLine ? withEndMarks(attrs, endMarks) : { ...attrs },
  }
  const content = [...over, ...line]
  if (content.length > 0) node.content = content.map(withoutEmptyMarks)
  return node
}

/** An empty line is as high as the paragraph's end. */
function withEndMarks(
  attrs: AttrsJson<'paragraph'>,
  marks: readonly MarkJson[],
): AttrsJson<'paragraph'> {
  return marks.length > 0 ? { ...attrs, textMarks: marks } : { ...attrs }
}

export function emptyLine(lineBox: LineBox, endMarks: readonly MarkJson[]): NodeJson {
  return { type: 'paragraph', attrs: withEndMarks({ lineBox }, endMarks) }
}

function withoutEmptyMarks(node: NodeJson): NodeJson {
  if (node.marks?.length !== 0) return node
  const { marks: _marks, ...rest } = node
  return rest
}
