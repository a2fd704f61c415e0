import { spreadNodes } from '../../spread-nodes.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'

/** Spreads the letters of a single line from one end of its room to the other. */
export function spreadLetters({ content, frame }: GatheredParagraph): void {
  const room = content.lineWidth - (frame.sideLines ?? 0)
  if (content.parts.length === 1) spreadNodes(content.last, room - content.length)
}
