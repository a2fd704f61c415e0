import { ensureDeg } from '../math/angles.ts'
import {
  type DrawingConfig,
  ensureShapeConfig,
  getGraphBaseConfig,
  getImageBaseConfig,
  type ImageCrop,
  noCrop,
  pictureStrokeAndFill,
  readNumber,
} from './drawing-config.ts'
import type { PathConfig } from './path-config.ts'
import { PlacedGeometryInfo } from './placed-geometry-info.ts'
import { type RectData, rectFromSize } from './rect-data.ts'
import { findGeometry, geometryFromPresetName } from './shape-geometries.ts'
import { customGeometryType } from './shape-types.ts'

/** What a stored config says where the drawing has no stroke or no fill. */
const unpainted: PathConfig = {
  stroke: 'transparent',
  'stroke-opacity': 1,
  'stroke-width': 1,
  fill: 'transparent',
  'fill-opacity': 1,
}

const defaults = new Map<string, DrawingGeometryInfo>()

/** A drawing of a document, made from its config. What would change it gives a new info. */
export class DrawingGeometryInfo extends PlacedGeometryInfo {
  static readonly getGraphBaseConfig = getGraphBaseConfig
  static readonly getImageBaseConfig = getImageBaseConfig
  static readonly ensureShapeConfig = ensureShapeConfig

  #imageRect?: RectData

  /** Null without a schema. */
  static createFromShape(config: DrawingConfig): DrawingGeometryInfo | null {
    const { schema } = config
    if (!schema) return null
    const isLine = schema === 'connector' && config.type !== customGeometryType
    const geometry =
      findGeometry(config.type, config.custGeomDefinition) ??
      geometryFromPresetName(isLine ? 'line' : 'rect')!
    const base =
      schema === 'picture' ? getImageBaseConfig(geometry, config) : getGraphBaseConfig(geometry)
    const merged = ensureShapeConfig({ ...base, ...config })
    // What the config has no usable value for is painted as the kind of drawing is by default.
    const paint = {
      ...base,
      ...geometry.extractStrokeConfig(config),
      ...geometry.extractFillConfig(config),
    }
    return DrawingGeometryInfo.create(
      geometry.getGeometryType(),
      { w: readNumber(merged.width), h: readNumber(merged.height) },
      merged.customized_points,
      paint,
      paint,
      merged.custGeomDefinition,
      merged,
    )
  }

  /** The info of a drawing without a config of its own, shared by all that ask. */
  static getDefault(schema: string): DrawingGeometryInfo {
    const known = defaults.get(schema)
    if (known) return known
    const info = DrawingGeometryInfo.createFromShape({ schema })
    if (!info) throw new Error(`Failed to create default ${schema} geometry info.`)
    defaults.set(schema, info)
    return info
  }

  /** The config as a document stores it. */
  extractShapeConfig(): DrawingConfig {
    const { schema: _, ...stored } = this.config
    return {
      ...stored,
      width: this.getRectWidth(),
      height: this.getRectHeight(),
      customized_points: this.getAdjustData(),
      ...unpainted,
      ...this.strokeConfig,
      ...this.fillConfig,
    }
  }

  getDrawingSchema(): string | undefined {
    return this.config.schema
  }

  /** Apps know the method by this spelling. */
  getAnchoryType(): 'absolute' | 'inline' {
    return this.config.alignment === 'break' ? 'absolute' : 'inline'
  }

  isInline(): boolean {
    return this.getAnchoryType() === 'inline'
  }

  getZOrder(): number {
    return readNumber(this.config.order)
  }

  override getArrowHead(): string {
    return this.#getMarker('start_marker')
  }

  override getArrowTail(): string {
    return this.#getMarker('end_marker')
  }

  #getMarker(key: 'start_marker' | 'end_marker'): string {
    return this.isGeometryLine() && this.config[key] === 'arrow' ? 'triangle' : 'none'
  }

  getImageFileId(): string {
    return this.config.file_id || ''
  }

  getImageCrop(): ImageCrop {
    return this.config.crop || noCrop
  }

  isImageCropped(): boolean {
    const { l, t, r, b } = this.getImageCrop()
    return Boolean(l || t || r || b)
  }

  /** The whole picture: the box shows what is left between its cropped edges. */
  getImageRect(): RectData {
    this.#imageRect ??= this.computeImageRect()
    return this.#imageRect
  }

  protected computeImageRect(): RectData {
    const { l, t, r, b } = this.getImageCrop()
    const across = wholeSpan(this.getRectWidth(), l, r)
    const down = wholeSpan(this.getRectHeight(), t, b)
    return rectFromSize(across.start, down.start, across.length, down.length)
  }

  updateCustomConfig(changes: DrawingConfig): this {
    return this.copy({ customConfig: { ...this.config, ...changes } })
  }

  translateTo(left: number, top: number): this {
    return this.updateCustomConfig({ left, top })
  }

  translate(dx: number, dy: number): this {
    const { x, y } = this.getPosition()
    return this.translateTo(x + dx, y + dy)
  }

  rotateTo(deg: number): this {
    return this.updateCustomConfig({ deg: ensureDeg(deg) })
  }

  rotate(deg: number): this {
    return this.rotateTo(this.getRotateDegree() + deg)
  }

  /** Mirroring one axis mirrors the rotation too. */
  flipTo(horizontal = this.isFlipHorizontal(), vertical = this.isFlipVertical()): this {
    const flipped = this.updateCustomConfig({ flip_h: horizontal, flip_v: vertical })
    const changesX = horizontal !== this.isFlipHorizontal()
    const changesY = vertical !== this.isFlipVertical()
    return changesX === changesY ? flipped : flipped.rotateTo(-this.getRotateDegree())
  }

  /** Mirrors along the axes that are given as true. */
  flip(horizontal = false, vertical = false): this {
    return this.flipTo(this.isFlipHorizontal() !== horizontal, this.isFlipVertical() !== vertical)
  }

  override clearFormat(): this {
    if (this.getDrawingSchema() !== 'picture') return super.clearFormat()
    return this.copy({
      strokeConfig: this.geometry.createStrokeConfig(pictureStrokeAndFill),
      fillConfig: this.geometry.createFillConfig(pictureStrokeAndFill),
    })
  }

  resetImage(): this {
    return this.updatePathConfig({ stroke: '#2E3133', 'stroke-width': 0 }).updateCustomConfig({
      crop: undefined,
    })
  }
}

/** A picture along one axis, of which the box shows what is left after the cuts at both ends. */
function wholeSpan(shown: number, cutBefore: unknown, cutAfter: unknown) {
  const before = readNumber(cutBefore) / 100000
  const share = 1 - before - readNumber(cutAfter) / 100000
  if (share <= 0) return { start: 0, length: shown }
  const length = shown / share
  return { start: -length * before, length }
}
