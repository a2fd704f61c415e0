import type { AxisOptions } from '../library-options.ts'
import { splitLevels } from '../name-levels.ts'

/** No chart has room for more. */
export const mostMeasuredNames = 500

/** The names that tell how much room all of them need: of very many, those with the most letters. */
export function pickLongNames(names: readonly string[]): readonly string[] {
  if (names.length <= mostMeasuredNames) return names
  return [...names].sort((one, other) => other.length - one.length).slice(0, mostMeasuredNames)
}

/** px that a name needs at least: less has room for a letter or two. */
export const leastNameWidth = 16
/** How much names take at most: below the plot area of the height, and beside it of the width, that both have. */
export const mostNamesShare = 0.5

/** Has each name below the plot area written in lines, and names of outer levels below the longest of them. */
export function writeNameLines(
  names: readonly string[],
  breakName: (name: string) => readonly string[],
): AxisOptions['axisLabel'] {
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
