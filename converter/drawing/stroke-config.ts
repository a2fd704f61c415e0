import type { StrokeConfig } from '#office/drawing/geometry/path-config.ts'
import { round } from '../round.ts'
import type { Line } from './figure.ts'

/** px. Nobody sees what the corners and ends of thinner lines look like. */
const thick = 2

/** A line as the engine's drawings store it. */
export function strokeConfig({ color, opacity, width, dashes, join, cap }: Line): StrokeConfig {
  const isThick = width > thick
  return {
    stroke: color,
    'stroke-opacity': round(opacity),
    'stroke-width': round(width),
    ...(dashes && { 'stroke-dasharray': dashes.join(' ') }),
    ...(isThick && join && { 'stroke-linejoin': join }),
    ...((isThick || dashes) && cap && { 'stroke-linecap': cap }),
  }
}
