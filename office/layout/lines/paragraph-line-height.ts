import { singleLineHeight } from '#common/text/engine-measures.ts'
import { type LineBox, lineHeightFor } from '#common/text/lines/line-box.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { paragraphState } from '#office/schema/node-state.ts'

/** px of a line whose largest letters are `letters` px high */
export function getLineHeight(paragraph: Node, letters: number): number {
  const box = getLineBox(paragraph)
  return box ? lineHeightFor(box, letters) : letters * getCssLineHeight(paragraph)
}

export function getLineBox(paragraph: Node): LineBox | undefined {
  return paragraphState(paragraph).css_attrs?.lineBox ?? undefined
}

/** The height of lines where there is no line box, as a factor of the font size. */
export function getCssLineHeight(paragraph: Node): number {
  return singleLineHeight * (paragraphState(paragraph).css_attrs?.lineHeight ?? 1)
}
