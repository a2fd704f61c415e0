import type { InlineResult } from '#common/text/lines/line-results.ts'
import { measureTextMetrics } from '../../text/measuring/text-metrics.ts'

const leaders: ReadonlyMap<string | undefined, string> = new Map([
  ['dot', '.'],
  ['hyphen', '-'],
  ['underscore', '_'],
  ['heavy', '_'],
  ['middleDot', '\u00b7'],
])

/** The width comes from the file, and tiny letters could fill it. */
const mostCharacters = 10_000

/** What fills a tab of this width: its leader, then spaces up to its end. */
export function getTabStopLeaderTextContent(
  { metrics, displayStyle, displayTabStop }: InlineResult,
  width = metrics.width,
): string {
  const leader = leaders.get(displayTabStop?.leader)
  return fillTab(width, leader, text => measureTextMetrics(text, displayStyle).width)
}

export function fillTab(
  width: number,
  leader: string | undefined,
  widthOf: (text: string) => number,
): string {
  const leaderWidth = leader ? widthOf(leader) : 0
  const spaceWidth = widthOf(' ')
  const leaderCount = leaderWidth > 0 ? Math.floor(width / leaderWidth) : 0
  const rest = width - leaderCount * leaderWidth
  return (
    repeat(leader ?? '', leaderCount) +
    repeat(' ', spaceWidth > 0 ? Math.ceil(rest / spaceWidth) : 0)
  )
}

function repeat(text: string, count: number): string {
  return text.repeat(Math.min(Math.max(count, 0), mostCharacters))
}
