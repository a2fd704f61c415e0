import { ensureDeg, toRadians } from '../math/angles.ts'
import { Matrix } from '../math/matrix.ts'
import type { Point } from '../math/point.ts'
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
import { GeometryInfo } from './geometry-info.ts'
import type { PathConfig } from './path-config.ts'
import { offsetRect, type RectData, rectFromSides, rectFromSize } from './rect-data.ts'
import { findGeometry, geometryFromPresetName } from './shape-geometries.ts'
import { customGeometryType } from './shape-types.ts'

export interface ViewMatrixOptions {
  /** move by the drawing's position */
  readonly location?: boolean
  /** to whole pixels of that position */
  readonly locationRound?: boolean
  /** mirror both axes by this flag alone: texts turn upside down but never read backwards */
  readonly flipMode?: 'horizontal' | 'vertical'
  /** points are measured from the box's centre */
  readonly originateCenter?: boolean
}

/** Space around a rectangle, for each side. */
type Padding = Readonly<Record<'l' | 't' | 'r' | 'b', number>>

/** What a stored config says where the drawing has no stroke or no fill. */
const unpainted: PathConfig = {
  stroke: 'transparent',
  'stroke-opacity': 1,
  'stroke-width': 1,
  fill: 'transparent',
  'fill-opacity': 1,
}

const defaults = new Map<string, DrawingGeometryInfo>()

/** A drawing of a document: where its config puts it, and how it is turned, mirrored and cropped. */
export class DrawingGeometryInfo extends GeometryInfo<DrawingConfig> {
  static readonly getGraphBaseConfig = getGraphBaseConfig
  static readonly getImageBaseConfig = getImageBaseConfig
  static readonly ensureShapeConfig = ensureShapeConfig

  #imageRect?: RectData
  #viewRect?: RectData
  #paddingRect?: RectData
  #clientViewRect?: RectData
  #clientPaddingRect?: RectData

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
      { w: merged.width, h: merged.height },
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

  get config(): DrawingConfig {
    return this.customConfig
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

  isFlipHorizontal(): boolean {
    return Boolean(this.config.flip_h)
  }

  isFlipVertical(): boolean {
    return Boolean(this.config.flip_v)
  }

  getRotateDegree(): number {
    return readNumber(this.config.deg)
  }

  getRotateRadian(): number {
    return toRadians(this.getRotateDegree())
  }

  /** How far texts are turned. */
  getViewDegree(): number {
    return this.isFlipVertical() ? ensureDeg(this.getRotateDegree() + 180) : this.getRotateDegree()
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

  getPosition(): Point {
    return { x: readNumber(this.config.left), y: readNumber(this.config.top) }
  }

  getCenterPosition(): Point {
    const position = this.getPosition()
    const center = this.getRectCenter()
    return { x: position.x + center.x, y: position.y + center.y }
  }

  /** The upright bounds of the turned drawing. */
  getViewRect(): RectData {
    this.#viewRect ??= this.computeViewRect()
    return this.#viewRect
  }

  protected computeViewRect(): RectData {
    const { l, t, w, h } = this.getDisplayRect()
    const sin = Math.abs(Math.sin(this.getRotateRadian()))
    const cos = Math.abs(Math.cos(this.getRotateRadian()))
    const width = w * cos + h * sin
    const height = w * sin + h * cos
    return rectFromSize(l + w / 2 - width / 2, t + h / 2 - height / 2, width, height)
  }

  getViewPadding(): Padding {
    const { paddingLeft, paddingTop, paddingRight, paddingBottom } = this.config
    const stroke = this.getStrokeWidth()
    return {
      l: stroke + readNumber(paddingLeft),
      t: stroke + readNumber(paddingTop),
      r: stroke + readNumber(paddingRight),
      b: stroke + readNumber(paddingBottom),
    }
  }

  /** The room that the drawing takes in the document. */
  getPaddingRect(): RectData {
    this.#paddingRect ??= this.computePaddingRect()
    return this.#paddingRect
  }

  protected computePaddingRect(): RectData {
    const rect = this.getViewRect()
    const padding = this.getViewPadding()
    return rectFromSides(
      rect.l - padding.l,
      rect.t - padding.t,
      rect.r + padding.r,
      rect.b + padding.b,
    )
  }

  /** As `getViewRect`, moved by the drawing's position */
  getClientViewRect(): RectData {
    this.#clientViewRect ??= this.computeClientViewRect()
    return this.#clientViewRect
  }

  protected computeClientViewRect(): RectData {
    return offsetRect(this.getViewRect(), this.getPosition())
  }

  /** As `getPaddingRect`, moved by the drawing's position */
  getClientPaddingRect(): RectData {
    this.#clientPaddingRect ??= this.computeClientPaddingRect()
    return this.#clientPaddingRect
  }

  protected computeClientPaddingRect(): RectData {
    return offsetRect(this.getPaddingRect(), this.getPosition())
  }

  /** Mirrors a point of the box about the centre, turns it about the centre, then moves it. */
  computeViewMatrix(options: ViewMatrixOptions = {}): Matrix {
    const matrix = Matrix.create()
    if (options.location) {
      const { x, y } = this.getPosition()
      if (options.locationRound) matrix.translate(Math.round(x), Math.round(y))
      else matrix.translate(x, y)
    }
    const center = this.getRectCenter()
    matrix.rotate(this.getRotateDegree(), center.x, center.y)

    const flipX = options.flipMode === 'vertical' ? this.isFlipVertical() : this.isFlipHorizontal()
    const flipY =
      options.flipMode === 'horizontal' ? this.isFlipHorizontal() : this.isFlipVertical()
    if (flipX || flipY) matrix.flip(flipX, flipY, center.x, center.y)

    if (options.originateCenter) {
      matrix.prependTranslate(-center.x, -center.y).translate(center.x, center.y)
    }
    return matrix
  }

  renderTransform(options?: ViewMatrixOptions): string {
    return this.computeViewMatrix(options).toString()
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
