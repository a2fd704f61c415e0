import { withoutSurplusMarks } from '#common/surplus-marks.ts'
import type { NodeJson } from './document-json.ts'

/** Characters, some five dense pages. The engine lays out a paragraph in one go. */
const longest = 12_000
/** lines, where wide indents or large letters leave little room on each */
const mostLines = 400
/** px of a usual page between its margins, and of a letter */
const pageWidth = 600
const letterWidth = 6
/** of its size */
const widthOfLetter = 0.5
/** How many characters take as long as a node does beside its text. */
const textCost = 5
/** Also of tabs. A thousand drawings may be one figure, whose parts must not move. */
const objectCost = 12
/** In a paragraph that is cut anyway, smaller pieces leave the page more time. */
const cutObjectCost = 40
/** how far before the end of a piece a space is looked for */
const longestWord = 200

/**
 * Cuts paragraphs that would stop the page while they are laid out, at spaces, into several that look
 * like one but for a short line at each cut. Texts lose the marks and signs that only take time.
 */
export function cutLongParagraphs(parent: NodeJson): void {
  const { content, text } = parent
  if (text !== undefined) parent.text = withoutSurplusMarks(text)
  if (!content) return
  let cut: NodeJson[] | undefined
  for (const [index, node] of content.entries()) {
    cutLongParagraphs(node)
    const isLong = node.type === 'paragraph' && isLongerThan(node, longestOf(node))
    if (isLong) cut ??= content.slice(0, index)
    if (isLong) for (const piece of piecesOf(node)) cut!.push(piece)
    else cut?.push(node)
  }
  if (cut) parent.content = cut
}

function longestOf({ attrs, content = [] }: NodeJson): number {
  const indents = Number(attrs?.indentLeft ?? 0) + Number(attrs?.indentRight ?? 0)
  const lineLength = Math.max((pageWidth - indents) / averageWidth(content), 1)
  return Math.min(longest, mostLines * lineLength)
}

/** px of a letter. One that is much larger than the others counts for itself alone. */
function averageWidth(inlines: readonly NodeJson[]): number {
  let [length, width] = [0, 0]
  for (const { text = '', marks } of inlines) {
    const size = Number(marks?.find(({ _ }) => _ === 'font_size')?.value ?? 0)
    length += text.length
    width += text.length * Math.max(letterWidth, size * widthOfLetter)
  }
  return length > 0 ? width / length : letterWidth
}

function isLongerThan({ content = [] }: NodeJson, limit: number): boolean {
  // Nearly all paragraphs have a few nodes.
  let length = 0
  for (const { text } of content) {
    length += text === undefined ? objectCost : textCost + text.length
  }
  return length > limit
}

function piecesOf(node: NodeJson): NodeJson[] {
  const { attrs = {}, content = [], ...paragraph } = node
  const pieces = cutInlines(content, longestOf(node))
  const {
    listId: _id,
    listLevel: _level,
    listMarks: _marks,
    headingId: _heading,
    ...others
  } = attrs
  const continued = { ...others, indentFirst: attrs.indentLeft ?? 0, paddingTop: 0 }
  return pieces.map((inlines, index) => ({
    ...paragraph,
    attrs: {
      ...(index === 0 ? attrs : continued),
      ...(index < pieces.length - 1 && { paddingBottom: 0 }),
    },
    content: inlines,
  }))
}

function cutInlines(inlines: readonly NodeJson[], limit: number): NodeJson[][] {
  let piece: NodeJson[] = []
  const pieces = [piece]
  let room = limit
  const beginPiece = () => {
    piece = []
    pieces.push(piece)
    room = limit
  }
  for (const inline of inlines) {
    if (room <= 0) beginPiece()
    if (inline.text === undefined) {
      room -= cutObjectCost
      piece.push(inline)
      continue
    }
    room -= textCost
    const { text } = inline
    let from = 0
    while (text.length - from > room) {
      const end = findCut(text, from, room)
      if (end > from) piece.push({ ...inline, text: text.slice(from, end) })
      from = end
      beginPiece()
    }
    if (from < text.length) piece.push({ ...inline, text: text.slice(from) })
    room -= text.length - from
  }
  return pieces
}

/** Behind the last space near the end of the next `room` characters; within a word only where it must be. */
function findCut(text: string, from: number, room: number): number {
  const end = from + Math.max(room, 0)
  const start = Math.max(from, end - longestWord)
  const space = text.slice(start, end).lastIndexOf(' ')
  if (space >= 0) return start + space + 1
  if (room < longestWord) return from
  const isInsideCharacter = /[\udc00-\udfff]/.test(text.charAt(end))
  return isInsideCharacter ? end + 1 : end
}
