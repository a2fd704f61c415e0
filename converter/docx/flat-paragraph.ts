import type { AttrsJson, MarkJson, NodeJson } from '../document-json.ts'
import { engineLook } from '../measuring/usual-look.ts'
import { round } from '../round.ts'

/** px that a paragraph takes up at least */
export const flatHeight = 1

/** of a line of text. No other paragraph is so low, so that these are known by it. */
const flatLine = 0.05

/** Each line holds the engine's own font. Beside it, any other would make such a low one higher, smaller letters too. */
const engineMarks: readonly MarkJson[] = [
  { _: 'font_size', value: engineLook.font.size },
  { _: 'font_family', value: engineLook.font.family },
]

export function isFlat({ attrs }: NodeJson): boolean {
  return attrs?.lineHeight === flatLine
}

/** A paragraph that nobody sees, for places that must hold one, or `space` px. */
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
