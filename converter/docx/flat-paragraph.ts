import type { AttrsJson, MarkJson, NodeJson } from '../document-json.ts'
import { engineLook } from '../measuring/usual-look.ts'
import { round } from '../round.ts'

/** px that a paragraph takes up at least */
export const flatHeight = 1

/** Line height, as a share of the usual one. No other paragraph has so small a one, so `isFlat` knows these by it. */
const flatLine = 0.05

/** The engine's own font, which every line holds anyway: any other beside it, even a smaller one, would make the line higher. */
const engineMarks: readonly MarkJson[] = [
  { _: 'font_size', value: engineLook.font.size },
  { _: 'font_family', value: engineLook.font.family },
]

export function isFlat({ attrs }: NodeJson): boolean {
  return attrs?.lineHeight === flatLine
}

/** A paragraph that nobody sees, for places that must hold one, or to keep `space` px free. */
export function flatParagraph(space = 0): NodeJson {
  return {
    type: 'paragraph',
    attrs: {
      lineHeight: flatLine,
      paddingTop: round(Math.max(0, space - flatHeight)),
      paddingBottom: 0,
      textMarks: engineMarks,
    } satisfies AttrsJson<'paragraph'>,
  }
}
