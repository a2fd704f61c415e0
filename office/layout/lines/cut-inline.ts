import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import { measureFrom } from '#common/text/lines/ending-spaces.ts'
import { addJoiners } from '#common/text/lines/joining.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'

/** The two parts of a text, both as wide as before together. */
export function cutInline(
  inline: InlineResult,
  offset: number,
  scripts: ScriptRules | undefined,
): [InlineResult, InlineResult] {
  const { text, metrics, displayTextResult: joined } = inline
  const width = measureFrom(inline, offset, pageMeasures)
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
