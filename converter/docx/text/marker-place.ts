import { cssFont, measuringContext } from '#common/measuring-context.ts'
import { markerRoom } from '../numbering/list-map.ts'
import type { NumberingLevel } from '../numbering/numbering-definitions.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import type { LineFont } from './run-formats.ts'

/** px that the engine leaves between a Roman number, which it aligns to the right, and the text */
const romanGap = 15

/**
 * The engine puts a marker 30 px before the text. One that hangs further out begins where it should,
 * and a tab leads from it to the text. Returns how far the first line's text begins from the others.
 */
export function alignAfterMarker(
  content: ParagraphContent,
  level: NumberingLevel,
  firstLine: number,
  font: LineFont,
): number {
  if (firstLine >= 0) return firstLine + standingRoom(level, font)
  if (firstLine > -markerRoom - 4) return 0
  if (level.hasTab) {
    content.parts[0]?.unshift({ type: 'tab' })
    content.hasTabs = true
  }
  return firstLine + markerRoom
}

/** px from the start of a marker that doesn't hang to the text: a long Roman one would reach out of the page. */
function standingRoom({ format, text, alignsRight }: NumberingLevel, font: LineFont): number {
  const context = measuringContext()
  if (alignsRight || !format.endsWith('Roman') || !context) return markerRoom
  context.font = cssFont(font.size / 0.75, font.name)
  const { width } = context.measureText(text.replace(/%\d/g, 'II'))
  return Math.max(markerRoom, width + romanGap)
}
