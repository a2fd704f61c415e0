import { ensureDeg, toRadians } from '../math/angles.ts'
import { Matrix } from '../math/matrix.ts'
import type { Point } from '../math/point.ts'
import { type DrawingConfig, readNumber } from './drawing-config.ts'
import { GeometryInfo } from './geometry-info.ts'
import { offsetRect, type RectData, rectFromSides, rectFromSize } from './rect-data.ts'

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

/** Where the config of a drawing puts it, and what room it takes once it is turned and mirrored. */
export class PlacedGeometryInfo extends GeometryInfo<DrawingConfig> {
  #viewRect?: RectData
  #paddingRect?: RectData
  #clientViewRect?: RectData
  #clientPaddingRect?: RectData

  get config(): DrawingConfig {
    return this.customConfig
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
}
