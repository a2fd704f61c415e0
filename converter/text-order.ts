import type { NodeJson } from './document-json.ts'

const leftToRightMark = '\u200e'
const rightToLeftMark = '\u200f'

const firstStrong = /\p{L}|\u200e|\u200f/u
export const rightToLeftLetter = /[\u0590-\u08ff\ufb1d-\ufdfd\ufe70-\ufefc]/

/**
 * The engine takes a paragraph's direction from its first letter, and none at the left edge for right to left.
 * Where the file says something else, a mark before the text tells it.
 */
export function markDirection(nodes: NodeJson[], isRightToLeft: boolean, align: string): void {
  const index = nodes.findIndex(({ type }) => type === 'text')
  const first = nodes[index]
  if (!first) return
  const text = nodes.map(node => node.text ?? '').join('')
  const letter = firstStrong.exec(text)?.[0] ?? ''
  const isTakenSo =
    letter === rightToLeftMark || (align !== 'left' && rightToLeftLetter.test(letter))
  if (isTakenSo === isRightToLeft) return
  const mark = isRightToLeft ? rightToLeftMark : leftToRightMark
  nodes[index] = { ...first, text: mark + first.text }
}
