import type { ShapePath } from './shape-definition.ts'
import type { PathFill } from './stored-outline.ts'

/** How much lighter or darker a face is than its shape, as a factor for `tintShadeColor`. */
export const fillFactors: ReadonlyMap<PathFill | undefined, number> = new Map([
  ['darken', 0.6],
  ['darkenLess', 0.8],
  ['lightenLess', 1.2],
  ['lighten', 1.4],
])

/** Makes a picture lighter or darker by such a factor: the matrix of an SVG colour filter, which keeps transparency. */
export function shadeMatrix(factor: number): string {
  const [share, white] = (factor > 1 ? [2 - factor, factor - 1] : [factor, 0]).map(round)
  return `${share} 0 0 0 ${white} 0 ${share} 0 0 ${white} 0 0 ${share} 0 ${white} 0 0 0 1 0`
}

/** To tenths: 2 − 1.4 is 0.6000000000000001. */
const round = (value: number) => Math.round(value * 10) / 10

/** Splits lighter and darker faces into a face without a line and its line alone, which a filter then leaves as it is. */
export function partLines<Path extends ShapePath>(paths: readonly Path[]): readonly Path[] {
  return paths.flatMap((path): Path[] =>
    fillFactors.has(path.fill) && path.stroke !== false
      ? [
          { ...path, stroke: false },
          { ...path, fill: 'none' },
        ]
      : [path],
  )
}
