import { own } from '#common/own.ts'
import { readsRightToLeft, type TextDirection } from '#common/text/characters/text-direction.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'

export const directionAttrs = {
  /** Without it, the text's first letter tells. */
  direction: AttrSpec.createOptional({ normalizer: ['ltr', 'rtl'] }),
} satisfies AttrMap

/** The direction that the lines of a paragraph run in. `text` is its whole text. */
export function directionOf(paragraph: Node, text: string, textAlign: string): TextDirection {
  const said = own(paragraph.attrs, 'direction')
  if (said === 'ltr' || said === 'rtl') return said
  return readsRightToLeft(text, textAlign) ? 'rtl' : 'ltr'
}
