import type { LineResult } from './line-results.ts'

/**
 * Offsets of the joined text at which lines have to end, as a page ended there for the text's author. The value of each is the
 * offset from which on lines may be broken elsewhere, so that the one that ends there is full.
 */
export type LineEnds = ReadonlyMap<number, number>

/** Lines between two offsets that leave a share of their room free */
export interface SparingLines {
  readonly from: number
  readonly to: number
  readonly share: number
}

/** The largest share that lines leave free. Fonts that stand in for others are off by about as much. */
const mostSpared = 0.06

/** how often lines are broken anew for each of the ends */
const mostTurns = 6
/** Lines: each turn breaks all of them anew, so very long paragraphs have few turns. */
const mostBroken = 240

/**
 * Where the author's letters were a little wider, lines take more words here than they did there, and the last one before such
 * an end has few left. So the lines before it get a little less room, until it is as full as they are.
 */
export function fillLinesBefore(
  ends: LineEnds,
  breakLines: (sparing: readonly SparingLines[]) => LineResult[],
): LineResult[] {
  const settled: SparingLines[] = []
  let lines = breakLines(settled)
  let broken = 0
  for (const [to, from] of [...ends].sort(([a], [b]) => a - b)) {
    const { count, free } = linesBetween(lines, from, to)
    if (free === 0 || count < 2) continue
    let least = 0
    // Twice the share that would fill the last line: the first turn tries the half of it.
    let most = Math.min((2 * free) / count, mostSpared)
    for (let turn = 0; turn < mostTurns && broken < mostBroken; turn++) {
      broken += lines.length
      const share = (least + most) / 2
      const tried = breakLines([...settled, { from, to, share }])
      const found = linesBetween(tried, from, to)
      if (found.count > count) most = share
      else {
        least = share
        lines = tried
        if (found.free === 0) break
      }
    }
    if (least > 0) settled.push({ from, to, share: least })
  }
  return lines
}

/** `free` is the share of its room that the last of them lacks; 0 where it is as full as others. */
function linesBetween(lines: readonly LineResult[], from: number, to: number) {
  const between = lines.filter(line => line.from >= from && line.to <= to)
  const last = between.at(-1)
  // Where such an end leaves more than a word free, the line's reason is "break", though no hard break stands in it.
  const isCut =
    last?.to === to && last.reason === 'break' && last.inlines.at(-1)?.item.type !== 'break'
  return { count: between.length, free: isCut ? 1 - last.metrics.width / last.space.total : 0 }
}
