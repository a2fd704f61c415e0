import type { NodeJson } from './document-json.ts'
import { directionOf, withoutOrder } from './text-order.ts'

/** Spaces and the Arabic comma, semicolon and question mark, which are typed among words of either direction */
const signsAtEnd = /(?<![\s\u060c\u061b\u061f])[\s\u060c\u061b\u061f]+$/
/** The first character that is none of these */
const endOfSignsAtStart = /[^\s\u060c\u061b\u061f]/

const isDrawing = (node: NodeJson | undefined) =>
  node !== undefined && !['text', 'tab', 'hard_break'].includes(node.type)

/**
 * Takes spaces at the ends of runs out of their run's direction. So a space between words of two directions is drawn between
 * them, whichever run holds it: had it been elsewhere on the author's screen, they would have typed another one.
 */
export function freeEndSpaces(nodes: NodeJson[]): void {
  if (!nodes.some(directionOf)) return
  for (let at = nodes.length - 1; at >= 0; at--) {
    if (!endsThere(nodes, at, 1)) continue
    const { text = '' } = nodes[at]!
    const from = text.search(signsAtEnd)
    if (from >= 0) free(nodes, at, from, text.length)
  }
  for (let at = 0; at < nodes.length; at++) {
    if (!endsThere(nodes, at, -1)) continue
    const { text = '' } = nodes[at]!
    const to = text.search(endOfSignsAtStart)
    if (to !== 0) free(nodes, at, 0, to < 0 ? text.length : to)
  }
}

/** Whether the node is the last one of its direction, going forwards (1) or backwards (-1) from it. */
function endsThere(nodes: readonly NodeJson[], at: number, step: 1 | -1): boolean {
  const direction = directionOf(nodes[at])
  if (!direction || nodes[at]!.type !== 'text') return false
  let next = at + step
  while (isDrawing(nodes[next]) && !directionOf(nodes[next])) next += step
  return directionOf(nodes[next]) !== direction
}

/**
 * Takes the characters between `from` and `to`, which begin or end the text at this index, out of its direction: they join the
 * text beside it, or become one of their own.
 */
function free(nodes: NodeJson[], at: number, from: number, to: number): void {
  const node = nodes[at]!
  const { text = '', marks } = node
  const freed = { ...node, text: text.slice(from, to), marks: withoutOrder(marks) }
  const kept = { ...node, text: text.slice(0, from) + text.slice(to) }
  const isFirst = from === 0 && to < text.length
  const parts = isFirst ? [freed, kept] : [kept, freed]
  const beside = nodes[isFirst ? at - 1 : at + 1]
  if (beside?.type === 'text' && beside.marks === freed.marks) {
    beside.text = isFirst ? beside.text + freed.text : freed.text + beside.text!
    freed.text = ''
  }
  nodes.splice(at, 1, ...parts.filter(part => part.text))
}
