import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { DrawingJson } from '../../document-json.ts'
import { toThousandths } from '../../round.ts'
import type { Box, Line, Outline } from '../figure.ts'
import { strokeConfig } from '../stroke-config.ts'

export function boxConfig({ width, height, deg, flipH, flipV }: Box): DrawingJson {
  const config: DrawingJson = {
    width: toThousandths(width),
    height: toThousandths(height),
    paddingLeft: 0,
    paddingTop: 0,
    paddingRight: 0,
    paddingBottom: 0,
  }
  if (deg) config.deg = toThousandths(deg)
  if (flipH) config.flip_h = true
  if (flipV) config.flip_v = true
  return config
}

export function outlineConfig({ type, adjustValues, definition }: Outline): DrawingJson {
  if (type === customGeometryType) return { type, custGeomDefinition: definition }
  const config: DrawingJson = { type }
  if (adjustValues && Object.keys(adjustValues).length > 0) config.customized_points = adjustValues
  return config
}

export function lineConfig(line: Line | undefined): DrawingJson {
  return line ? { ...strokeConfig(line) } : { stroke: 'none', 'stroke-width': 0 }
}
