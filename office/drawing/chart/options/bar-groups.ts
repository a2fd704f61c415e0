import { clamp } from 'es-toolkit'
import type { ItemStyle, SeriesOptions } from './library-options.ts'
import type { RangeData } from './value-spans.ts'

/** Makes bars of a series. */
export function toBars(series: SeriesOptions, itemStyle: ItemStyle): SeriesOptions {
  return {
    ...series,
    type: 'bar',
    // Of those narrower than a pixel only the longest is drawn.
    sampling: 'minmax',
    itemStyle,
  }
}

/** Bars that stand beside each other in a category. */
interface BarGroup {
  readonly bars: readonly SeriesOptions[]
  /** between two bars, in percent of their width; negative where they overlap */
  readonly gap: number
  /** between the bars of two categories, in percent of the room for a category */
  readonly categoryGap: number
}

/** Error bars of a series stand in the middle of its bars. */
export function standOnBar(span: SeriesOptions, bar: SeriesOptions, group: BarGroup) {
  const stacks = [...new Set(group.bars.map(one => one.stack ?? one))]
  const at = stacks.indexOf(bar.stack ?? bar)
  if (at < 0) return span
  const [gap, categoryGap] = [group.gap / 100, group.categoryGap / 100]
  const width = (1 - categoryGap) / (stacks.length + (stacks.length - 1) * gap)
  const offset = (at - (stacks.length - 1) / 2) * width * (1 + gap)
  const ranges = span.data as readonly RangeData[]
  return { ...span, data: ranges.map(([place, from, to]) => [place, from, to, offset]) }
}

/** percent of a bar's width, as office programs allow */
const mostGap = 500

/**
 * The chart stores the gap between two categories in percent of a bar's width. The library wants it in percent of the
 * room that a category has with its gap.
 */
export function makeGroup(
  bars: readonly SeriesOptions[],
  stored: { readonly gapWidth: unknown; readonly overlap: unknown },
): BarGroup {
  const gap = clamp(Number(stored.gapWidth) || 0, 0, mostGap)
  const overlap = clamp(Number(stored.overlap) || 0, -100, 100)
  const count = new Set(bars.map(({ stack }, at) => stack ?? at)).size
  const width = count * 100 - (count - 1) * overlap
  return { bars, gap: -overlap, categoryGap: (100 * gap) / (width + gap) }
}

export const toSpacing = ({ gap, categoryGap }: BarGroup): SeriesOptions => ({
  barGap: `${gap}%`,
  barCategoryGap: `${categoryGap}%`,
})
