import type { PathFill } from './shape-definition.ts'

/** By how much faces differ from the colour of their shape: see `tintShadeColor`. */
export const fillFactors: ReadonlyMap<PathFill | undefined, number> = new Map([
  ['darken', 0.6],
  ['darkenLess', 0.8],
  ['lightenLess', 1.2],
  ['lighten', 1.4],
])

/** What makes a face lighter or darker whose shape is filled with a picture. */
export function shadeOver(fill: PathFill | undefined) {
  const factor = fillFactors.get(fill)
  if (factor === undefined) return undefined
  const opacity = Math.round(Math.abs(factor - 1) * 10) / 10
  return { fill: factor < 1 ? '#000000' : '#ffffff', 'fill-opacity': opacity }
}
