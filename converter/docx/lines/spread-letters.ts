import { pxFromPt } from '#common/css-units.ts'
import type { NodeJson } from '../../document-json.ts'
import { spreadNodes } from '../../spread-nodes.ts'
import type { GatheredParagraph } from '../text/gathered-paragraph.ts'

/** Spreads the letters of a single line from one end of its room to the other. */
export function spreadLetters({ content, frame }: GatheredParagraph): void {
  if (content.parts.length !== 1) return
  const room = content.lineWidth - (frame.sideLines ?? 0)
  spreadNodes(content.last, room - content.letters.width - ownSpacing(content.last))
}

/** px that the letters stand further apart already, as on a grid for them */
function ownSpacing(nodes: readonly NodeJson[]): number {
  let points = 0
  for (const { text = '', marks = [] } of nodes) {
    const spacing = marks.find(({ _ }) => _ === 'letter_spacing')
    if (spacing) points += Number(spacing.value) * text.length
  }
  return pxFromPt(points)
}
