import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { Box, Line, Outline } from '../figure.ts'
import { strokeConfig } from '../stroke-config.ts'
import { round } from './round.ts'

export type DrawingConfigJson = Record<string, unknown>

export const boxConfig = ({ width, height, deg, flipH, flipV }: Box): DrawingConfigJson => ({
  width: round(width),
  height: round(height),
  ...(deg && { deg: round(deg) }),
  ...(flipH && { flip_h: true }),
  ...(flipV && { flip_v: true }),
  paddingLeft: 0,
  paddingTop: 0,
  paddingRight: 0,
  paddingBottom: 0,
})

export function outlineConfig({ type, adjustValues, definition }: Outline): DrawingConfigJson {
  if (type === customGeometryType) return { type, custGeomDefinition: definition }
  const isAdjusted = adjustValues && Object.keys(adjustValues).length > 0
  return { type, ...(isAdjusted && { customized_points: adjustValues }) }
}

export function lineConfig(line: Line | undefined): DrawingConfigJson {
  return line ? { ...strokeConfig(line) } : { stroke: 'none', 'stroke-width': 0 }
}
