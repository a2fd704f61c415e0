import type { TabStopJson } from '../../document-json.ts'
import { textBehindPoint } from '../../text-behind-point.ts'
import { marksOf } from './marks.ts'
import type { TextRun } from './read-runs.ts'
import { textWidth } from './text-width.ts'

export interface ReadTabStop extends TabStopJson {
  /** whether the decimal points of numbers stand there */
  readonly isForPoints?: boolean
}

/**
 * Moves stops for decimal points behind the digits that follow the point, as the engine only has stops at which a text
 * ends. Each tab of a line is taken to lead to the next stop.
 */
export function movePointStops(
  stops: readonly ReadTabStop[],
  runs: readonly TextRun[],
): readonly TabStopJson[] {
  if (!stops.some(({ isForPoints }) => isForPoints)) return stops
  const behind = stops.map(() => 0)
  let [at, text] = [-1, '']
  for (const [index, run] of runs.entries()) {
    const isTab = run.text === '\t'
    const ends = run.text === '\n'
    if (!isTab && !ends) text += run.text
    const isLast = index === runs.length - 1
    if (!isTab && !ends && !isLast) continue
    const look = isTab || ends ? runs[index - 1]?.look : run.look
    if (look && stops[at]?.isForPoints) {
      behind[at] = Math.max(behind[at]!, textWidth(textBehindPoint(text), marksOf(look)))
    }
    at = ends ? -1 : at + 1
    text = ''
  }
  return stops.map(({ isForPoints, ...stop }, index) => ({
    ...stop,
    pos: stop.pos + behind[index]!,
  }))
}
