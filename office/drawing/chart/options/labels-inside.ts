import type { Size } from '#common/size.ts'
import type { SeriesOptions } from './library-options.ts'

/** px between a label and the edge of the chart */
const leastEdge = 2

/** Labels that would leave the chart are moved back into it. */
export function keepLabelsInside(series: SeriesOptions, { width, height }: Size): SeriesOptions {
  if (!series.label) return series
  return {
    ...series,
    labelLayout: ({ labelRect: { x, y, ...size } }) => ({
      dx: moveInside(x, size.width, width),
      dy: moveInside(y, size.height, height),
    }),
  }
}

/** px by which something has to move; what has no room at all keeps its beginning. */
function moveInside(start: number, length: number, room: number): number {
  const last = room - leastEdge - length
  return Math.max(leastEdge, Math.min(start, last)) - start
}
