import { readViewBox, type ViewBox } from './outline-path.ts'
import { boundsOf, type Segment } from './segments.ts'

/** The share of its size by which an outline may lie beside its box: one that lies further away is taken for a mistake. */
const mostBeside = 0.02

/** Older programs name a box of the right size for turned lines, but not where their points are. */
export function findViewBox(segments: readonly Segment[], text: string | undefined): ViewBox {
  const bounds = boundsOf(segments)
  const named = readViewBox(text)
  if (!named || segments.some(({ kind }) => kind === 'curve')) return named ?? bounds
  // A unit more, as the numbers of a box are rounded.
  const most = 1 + mostBeside * Math.max(named.width, named.height)
  const isBeside =
    bounds.left < named.left - most ||
    bounds.top < named.top - most ||
    bounds.left + bounds.width > named.left + named.width + most ||
    bounds.top + bounds.height > named.top + named.height + most
  return isBeside ? { ...named, left: bounds.left, top: bounds.top } : named
}
