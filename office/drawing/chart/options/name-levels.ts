import type { AxisConfig } from '../config/axis.ts'
import type { AxisOptions } from './library-options.ts'
import { getWidest } from './measure-lines.ts'
import { toTextOptions } from './text-options.ts'

/** px between the names of two levels */
const levelGap = 4

/** A name has a line for each level, the innermost first. Those of outer levels have the room of several categories. */
export function splitLevels(name: unknown): { inner: string; outer: string[] } {
  const [inner = '', ...outer] = String(name).split('\n')
  return { inner, outer }
}

/**
 * An axis whose names stand upright, and below it another one for the outer levels of them, which stay
 * level. `names` is the axis of the categories as it would be without outer levels.
 */
export function standNamesUpright(names: AxisOptions, axis: AxisConfig): AxisOptions[] {
  const categories = names.data as readonly unknown[]
  const style = toTextOptions(axis.ensureLabel().ensureTextStyle())
  const inmost = categories.map(category => splitLevels(category).inner)
  const longest = getWidest(inmost, style)
  const { name, nameTextStyle, nameLocation, nameGap, nameMoveOverlap, ...inner } = names
  const label = names.axisLabel
  // Without a position the library would have the second axis above the plot area.
  const { type, data, inverse, boundaryGap, position = 'bottom' } = names
  const hidden = { show: false }
  return [
    {
      ...inner,
      axisLabel: {
        ...label,
        rotate: 90,
        formatter: (category: unknown) => splitLevels(category).inner,
      },
    },
    {
      type,
      data,
      inverse,
      position,
      ...(boundaryGap !== undefined && { boundaryGap }),
      ...(name !== undefined && { name, nameTextStyle, nameLocation, nameGap, nameMoveOverlap }),
      offset: Math.min(longest, Number(label?.width ?? longest)) + levelGap,
      axisLine: hidden,
      axisTick: hidden,
      splitLine: hidden,
      axisLabel: {
        ...label,
        rotate: 0,
        width: undefined,
        customValues: undefined,
        interval: (_: number, category: string) => splitLevels(category).outer.length > 0,
        hideOverlap: false,
        formatter: (category: unknown) => splitLevels(category).outer.join('\n'),
      },
    },
  ]
}
