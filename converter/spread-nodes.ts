import { ptFromPx } from '#common/css-units.ts'
import { arabicLetter } from '#common/text/characters/right-to-left-letters.ts'
import { iterateGraphemes } from '#common/text/graphemes.ts'
import type { NodeJson } from './document-json.ts'

/** px of the line that stay free: its letters may be a little wider together than they were measured */
const spared = 1

/**
 * Makes a line wider by `free` px, which are shared out between its letters. `nodes` are the texts of the line. Behind
 * the last letter there is no space.
 */
export function spreadNodes(nodes: NodeJson[], free: number): void {
  const rest = free - spared
  // Arabic letters are joined, whatever space there is to be between them.
  const isSpread = ({ type, text = '' }: NodeJson) => type === 'text' && !arabicLetter.test(text)
  if (rest <= 0 || !nodes.every(isSpread)) return
  const letters = nodes.flatMap(({ text = '' }) => [...iterateGraphemes(text)])
  if (letters.length < 2) return
  const end = nodes.pop()!
  const last = letters.at(-1)!.index
  const others = end.text!.slice(0, last)
  if (others) nodes.push({ ...end, text: others })
  const spacing = Math.floor((ptFromPx(rest) / (letters.length - 1)) * 100) / 100
  for (const node of nodes) widen(node, spacing)
  nodes.push({ ...end, text: end.text!.slice(last) })
}

function widen(node: NodeJson, points: number): void {
  const marks = node.marks ?? []
  const own = marks.find(({ _ }) => _ === 'letter_spacing')
  const value = Number(own?.value ?? 0) + points
  node.marks = [...marks.filter(mark => mark !== own), { _: 'letter_spacing', value }]
}
