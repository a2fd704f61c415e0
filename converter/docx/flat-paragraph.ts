import type { AttrsJson, NodeJson } from '../document-json.ts'
import { round } from '../round.ts'

/** px that a paragraph takes up at least */
export const flatHeight = 5

const flatLine = 0.05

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
      textMarks: [{ _: 'font_size', value: 1 }],
    } satisfies AttrsJson<'paragraph'>,
  }
}
