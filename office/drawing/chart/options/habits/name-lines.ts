import type { AxisLabels } from '../library-options.ts'
import { splitLevels } from '../name-levels.ts'

/** Of more names, only the longest are measured: no chart has room for so many. */
export const mostMeasuredNames = 500

/** The names that tell how much room all of them need: of very many, those with the most letters. */
export function pickLongNames(names: readonly string[]): readonly string[] {
  if (names.length <= mostMeasuredNames) return names
  return [...names].sort((one, other) => other.length - one.length).slice(0, mostMeasuredNames)
}

/** px from which on a name can be written in lines: less is the width of a letter or two */
export const leastNameWidth = 16
/** How much names take at most: of the chart's height below the plot area, of its width beside it. */
export const mostNamesShare = 0.5

/** Writes each name below the plot area in lines. Names of outer levels stand in one row, below the longest of the others. */
export function writeNameLines(
  names: readonly string[],
  breakName: (name: string) => readonly string[],
): AxisLabels {
  const rows = Math.max(...names.map(name => breakName(name).length))
  const formatter = (name: unknown) => {
    const { inner, outer } = splitLevels(name)
    const lines = breakName(inner)
    if (!outer.length) return lines.join('\n')
    return [
      ...lines,
      ...new Array<string>(Math.max(0, rows - lines.length)).fill(''),
      ...outer,
    ].join('\n')
  }
  return { formatter, interval: 0, hideOverlap: false }
}
