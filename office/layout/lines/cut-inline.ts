/*
 * Splits a measured inline at a letter offset without measuring both halves, and works out the
 * joiners of each half anew.
 */
import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import { measureFrom } from '#common/text/lines/ending-spaces.ts'
import { addJoiners, type JoiningRule } from '#common/text/lines/joining.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'

/** Cuts a text in two. Together, the parts are as wide as the whole was. */
export function cutInline(
  inline: InlineResult,
  offset: number,
  scripts: ScriptRules | undefined,
): [InlineResult, InlineResult] {
  const { text, metrics, displayTextResult: joined } = inline
  // Only the second part is measured, and the first gets what is left: of 100 px with 40 behind
  // the offset, it has 60.
  const secondWidth = measureFrom(inline, offset, pageMeasures)
  const part = (text: string, width: number, joiners: JoiningRule) => ({
    ...inline,
    text,
    displayTextResult: addJoiners(text, scripts, joiners),
    metrics: { ...metrics, width },
  })
  // Each part keeps the whole's joiner at its outer end only.
  return [
    part(text.slice(0, offset), metrics.width - secondWidth, {
      preceding: joined.hasPrecedingJoiner,
    }),
    part(text.slice(offset), secondWidth, { subsequent: joined.hasSubsequentJoiner }),
  ]
}
