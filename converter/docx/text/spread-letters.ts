import { spreadNodes } from '../../spread-nodes.ts'
import type { ParagraphContent } from './paragraph-content.ts'

/** Spreads the letters of a single line from one end of its room to the other. */
export function spreadLetters(content: ParagraphContent): void {
  if (content.parts.length === 1) spreadNodes(content.last, content.lineWidth - content.length)
}
