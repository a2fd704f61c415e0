import type { PathFill, ShapePath } from './shape-definition.ts'

/** By how much faces differ from the colour of their shape: see `tintShadeColor`. */
export const fillFactors: ReadonlyMap<PathFill | undefined, number> = new Map([
  ['darken', 0.6],
  ['darkenLess', 0.8],
  ['lightenLess', 1.2],
  ['lighten', 1.4],
])

/** The matrix of an SVG filter that does the same to all colours of a picture, and lets through what it does. */
export function shadeMatrix(factor: number): string {
  const [share, white] = (factor > 1 ? [2 - factor, factor - 1] : [factor, 0]).map(round)
  return `${share} 0 0 0 ${white} 0 ${share} 0 0 ${white} 0 0 ${share} 0 ${white} 0 0 0 1 0`
}

const round = (value: number) => Math.round(value * 10) / 10

/** The same paths, but lighter and darker faces without their lines, which follow them: these keep their colour. */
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
