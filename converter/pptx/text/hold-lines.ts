import type { NodeJson } from '../../document-json.ts'
import { markedSize, sizeMark } from '../../fonts/size-mark.ts'
import type { DrawnLine } from '../../measuring/lay-out-text.ts'

/** Nobody sees it, and no line ends beside it. */
export const joiner = '\u2060'

/** Lines whose letters are nearly as large as the largest of their paragraph are as high as these. */
const nearlyAsLarge = 0.95

/** No slide has room for more. */
const mostLines = 500

/**
 * The engine knows how high lines are in terms of their letters. In a paragraph whose lines are all equally far apart, those
 * that have only small letters get an unseen one that is as large as in the others. `sizes` has the largest of each such
 * paragraph, in pt. Undefined where no line needs that.
 */
export function holdLines(
  paragraphs: readonly NodeJson[],
  lines: readonly DrawnLine[],
  sizes: readonly (number | undefined)[],
): NodeJson[] | undefined {
  if (lines.length > mostLines) return undefined
  const held = [...paragraphs]
  // From the last one on, as the places of others are counted from the beginning.
  for (let at = lines.length - 1; at >= 0; at--) {
    const { paragraph, node, offset } = lines[at]!
    const size = sizes[paragraph]
    const content = held[paragraph]!.content
    if (size === undefined || !content) continue
    const next = lines[at + 1]
    const end = next?.paragraph === paragraph ? next : { node: content.length, offset: 0 }
    const own = content.slice(node, end.offset > 0 ? end.node + 1 : end.node)
    const largest = Math.max(0, ...own.map(({ marks }) => markedSize(marks) ?? 0))
    const first = own[0]
    if (!first?.text || largest >= nearlyAsLarge * size) continue
    held[paragraph] = { ...held[paragraph]!, content: withJoiner(content, node, offset, size) }
  }
  return held.some((one, at) => one !== paragraphs[at]) ? held : undefined
}

/** East Asian letters are words to whoever ends lines. */
const firstWord = /^\s*(?:[\u2e80-\ud7ff\uf900-\uffef]|[^\s\u2e80-\ud7ff\uf900-\uffef]*)/

/** Behind the word that begins there: before it, the line could not begin with it. */
function withJoiner(
  content: readonly NodeJson[],
  node: number,
  offset: number,
  size: number,
): NodeJson[] {
  const { text = '', marks = [], ...rest } = content[node]!
  const place = offset + firstWord.exec(text.slice(offset))![0].length
  const piece = (words: string) => (words ? [{ ...rest, text: words, marks }] : [])
  const large = [sizeMark(size), ...marks.filter(({ _ }) => _ !== 'font_size')]
  return [
    ...content.slice(0, node),
    ...piece(text.slice(0, place)),
    { type: 'text', text: joiner, marks: large },
    ...piece(text.slice(place)),
    ...content.slice(node + 1),
  ]
}
