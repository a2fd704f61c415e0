import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { kindOf } from './piece-kinds.ts'
import { textOf } from './word-order.ts'

const mirrored: Readonly<Record<string, string>> = { '(': ')', ')': '(', '[': ']', ']': '[' }
const mirror = (text: string) => text.replace(/[()[\]]/g, bracket => mirrored[bracket]!)

/**
 * Some files store brackets as they look: one that opens a passage in Hebrew or Arabic is a ")" there. Turns the brackets
 * of a line round if more of them make pairs then.
 */
export function withBracketsAsMeant(line: readonly TextItem[]): readonly TextItem[] {
  const mayTurn = (piece: TextItem) => kindOf(piece) !== 'left'
  const text = textOf(line.filter(mayTurn))
  if (countPairs(mirror(text)) <= countPairs(text)) return line
  return line.map(piece => (mayTurn(piece) ? { ...piece, str: mirror(piece.str) } : piece))
}

function countPairs(text: string): number {
  let [open, pairs] = [0, 0]
  for (const [bracket] of text.matchAll(/[()[\]]/g)) {
    if (bracket === '(' || bracket === '[') open += 1
    else if (open > 0) {
      open -= 1
      pairs += 1
    }
  }
  return pairs
}
