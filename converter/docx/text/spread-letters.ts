import { ptFromPx } from '#common/css-units.ts'
import type { NodeJson } from '../../document-json.ts'
import type { ParagraphContent } from './paragraph-content.ts'

/** px that letters may be wider together than they were measured */
const leastRest = 1

/** Spreads the letters of a single line from one end of its room to the other. */
export function spreadLetters(content: ParagraphContent): void {
  const nodes = content.last
  const isPlain = content.parts.length === 1 && nodes.every(({ type }) => type === 'text')
  const rest = content.lineWidth - content.length - leastRest
  if (!isPlain || rest <= 0) return
  const letters = nodes.reduce((sum, { text = '' }) => sum + [...text].length, 0)
  if (letters < 2) return
  // Nothing follows the last one.
  const end = nodes.pop()!
  const last = [...end.text!].at(-1)!
  const others = end.text!.slice(0, -last.length)
  if (others) nodes.push({ ...end, text: others })
  const spacing = Math.floor((ptFromPx(rest) / (letters - 1)) * 100) / 100
  for (const node of nodes) widen(node, spacing)
  nodes.push({ ...end, text: last })
}

function widen(node: NodeJson, points: number): void {
  const marks = node.marks ?? []
  const own = marks.find(({ _ }) => _ === 'letter_spacing')
  const value = Number(own?.value ?? 0) + points
  node.marks = [...marks.filter(mark => mark !== own), { _: 'letter_spacing', value }]
}
