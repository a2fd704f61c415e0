import type { ScriptRules } from '../../text/characters/script-rules.ts'
import { addJoiners } from '../../text/lines/joining.ts'
import type { InlineResult } from '../../text/lines/line-results.ts'
import { getSharedTextRuler } from '../../text/measuring/text-metrics.ts'

/** px that the text takes up from the offset on. */
export function measureFrom({ text, displayStyle, metrics }: InlineResult, offset: number): number {
  const ruler = getSharedTextRuler()
  if (offset === 0 || !ruler) return metrics.width
  ruler.setStyle(displayStyle)
  const kerning = ruler.measureKerning(text.charCodeAt(offset - 1), text.charCodeAt(offset))
  return ruler.measure(text.slice(offset)).width + kerning
}

/** The two parts of a text, both as wide as before together. */
export function cutInline(
  inline: InlineResult,
  offset: number,
  scripts: ScriptRules | undefined,
): [InlineResult, InlineResult] {
  const { text, metrics, displayTextResult: joined } = inline
  const width = measureFrom(inline, offset)
  const part = (text: string, preceding: boolean, subsequent: boolean, width: number) => ({
    ...inline,
    text,
    displayTextResult: addJoiners(text, scripts, { preceding, subsequent }),
    metrics: { ...metrics, width },
  })
  return [
    part(text.slice(0, offset), joined.hasPrecedingJoiner, false, metrics.width - width),
    part(text.slice(offset), false, joined.hasSubsequentJoiner, width),
  ]
}
