/** What a canvas tells of a text. Old browsers leave out some heights. */
export type CanvasMetrics = Pick<TextMetrics, 'width'> & Partial<TextMetrics>

/** A text as a canvas measures it, in px; all zero without a measurement. */
export class TextMetricsInfo {
  readonly width: number
  readonly fontBoundingBoxAscent: number
  readonly fontBoundingBoxDescent: number
  readonly actualBoundingBoxAscent: number
  readonly actualBoundingBoxDescent: number
  readonly actualBoundingBoxLeft: number
  readonly actualBoundingBoxRight: number

  /**
   * Copies the numbers: the web view's own record holds on to the whole shaped text. `spacing` is what the
   * letters stand further apart on the page than on the canvas, in px altogether.
   */
  constructor(metrics?: CanvasMetrics, spacing = 0) {
    this.width = (metrics?.width ?? 0) + spacing
    this.actualBoundingBoxAscent = metrics?.actualBoundingBoxAscent ?? 0
    this.actualBoundingBoxDescent = metrics?.actualBoundingBoxDescent ?? 0
    this.actualBoundingBoxLeft = metrics?.actualBoundingBoxLeft ?? 0
    this.actualBoundingBoxRight = metrics?.actualBoundingBoxRight ?? 0
    this.fontBoundingBoxAscent = metrics?.fontBoundingBoxAscent ?? this.actualBoundingBoxAscent
    this.fontBoundingBoxDescent = metrics?.fontBoundingBoxDescent ?? this.actualBoundingBoxDescent
  }

  get height(): number {
    return this.fontBoundingBoxAscent + this.fontBoundingBoxDescent
  }

  get actualWidth(): number {
    return this.actualBoundingBoxLeft + this.actualBoundingBoxRight
  }

  get actualHeight(): number {
    return this.actualBoundingBoxAscent + this.actualBoundingBoxDescent
  }
}
