import type { Size } from '../size.ts'

/** Fails for a picture of more points: the page is drawn without it. */
export function refuseLarger(width: number, height: number, pointCount: number): void {
  if (width * height <= pointCount) return
  throw new Error(`A picture of ${width} × ${height} points is too large.`)
}

export function fittingSize(width: number, height: number, pointCount: number): Size {
  const scale = Math.min(1, Math.sqrt(pointCount / (width * height)))
  const side = (length: number) => Math.max(1, Math.floor(length * scale))
  return { width: side(width), height: side(height) }
}
