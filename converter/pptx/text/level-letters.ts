import { raisedShare, usualSize } from './marks.ts'
import type { TextRun } from './read-runs.ts'

// All are shares of the letters' size.

/** Letters raised or lowered by less may be meant to stand on the line. The engine would raise them by a third. */
const leastRaise = 0.15

/** Letters raised or lowered by more than this are an index, unless they are stored enlarged. */
const mostOfLevel = 0.08

/** how much letters of one size may differ, as programs round them */
const roundedBy = 0.05

/**
 * Programs that turn pages into slides raise words by a hair to have them where they were. Some store these words
 * half as large again as the others in their line, because raised ones are drawn smaller.
 */
export function levelLetters(runs: readonly TextRun[]): readonly TextRun[] {
  if (!runs.some(isBarelyRaised)) return runs
  const others = runs.filter(run => !isBarelyRaised(run) && run.text.trim() !== '')
  const sizes = [...new Set(others.map(({ look }) => look.size ?? usualSize))]
  return runs.map(run => {
    if (!isBarelyRaised(run)) return run
    const { size = usualSize, raise = 0 } = run.look
    const isEnlarged = sizes.some(other => Math.abs(size * raisedShare - other) < roundedBy * other)
    if (!isEnlarged && Math.abs(raise) > mostOfLevel) return run
    return {
      ...run,
      look: { ...run.look, raise: undefined, size: isEnlarged ? size * raisedShare : size },
    }
  })
}

const isBarelyRaised = ({ look: { raise = 0 } }: TextRun): boolean =>
  raise !== 0 && Math.abs(raise) < leastRaise
