import { type CellFont, toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import { measureTextWidth } from '#office/text/measuring/text-width.ts'
import type { CellTextDesc } from '../cell/cell-text-desc.ts'

/** UTF-16 units: in longer texts a broken word isn't what one minds. */
const mostLetters = 500

const known = new WeakMap<CellTextDesc, { readonly font: CellFont; readonly width: number }>()

/** px of the word with the most letters, 0 for a long text. */
export function measureLongestWord(desc: CellTextDesc, font: CellFont): number {
  const last = known.get(desc)
  if (last?.font === font) return last.width
  const width = desc.v.length > mostLetters ? 0 : measureWord(desc.v, font)
  known.set(desc, { font, width })
  return width
}

function measureWord(text: string, font: CellFont): number {
  let longest = ''
  // Lines end after hyphens, which stay with what is before them.
  for (const [word] of text.matchAll(/[^\s-]+-*/g)) if (word.length > longest.length) longest = word
  return Math.ceil(measureTextWidth(longest, toCanvasFont(font)))
}
