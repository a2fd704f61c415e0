import type { SheetBound } from './render-types.ts'

export interface PainterOptions {
  /** device pixels for each sheet pixel */
  readonly scale?: number
  /** The sheet runs from right to left. */
  readonly rtl?: boolean
}

/** A canvas, or what draws like one */
export interface DrawingSurface {
  readonly width: number
  readonly height: number
  getContext(kind: '2d'): CanvasRenderingContext2D | null
}

/**
 * A canvas that is painted in sheet pixels, mirrored where the sheet runs from right to left.
 * Fills, lines and clips keep to whole device pixels, so that they are sharp and neighbours leave
 * no gap, whatever the screen and the zoom are.
 *
 * Whoever draws sets colours and fonts and leaves them so; clips, transforms and opacity are taken
 * back.
 */
export class SharpCanvas {
  readonly canvas: DrawingSurface
  readonly context: CanvasRenderingContext2D
  readonly scale: number
  readonly rtl: boolean

  /** Scales and mirrors on top of the transform that the context has. */
  constructor(canvas: DrawingSurface, { scale = 1, rtl = false }: PainterOptions = {}) {
    this.canvas = canvas
    this.context = canvas.getContext('2d')!
    this.scale = scale
    this.rtl = rtl
    if (rtl) this.context.transform(-scale, 0, 0, scale, canvas.width, 0)
    else if (scale !== 1) this.context.scale(scale, scale)
  }

  /** In sheet pixels. */
  get width(): number {
    return this.canvas.width / this.scale
  }

  get height(): number {
    return this.canvas.height / this.scale
  }

  drawCanvasBackground(color: string): void {
    this.context.fillStyle = color
    this.context.fillRect(0, 0, this.width, this.height)
  }

  clear(): void {
    this.context.clearRect(0, 0, this.width, this.height)
  }

  /** The nearest edge of device pixels. */
  snap(position: number): number {
    return Math.round(position * this.scale) / this.scale
  }

  /** At least one device pixel. */
  snapWidth(width: number): number {
    return Math.max(Math.round(width * this.scale), 1) / this.scale
  }

  fillBound(bound: SheetBound, color: string): void {
    const x = this.snap(bound.x)
    const y = this.snap(bound.y)
    const { context } = this
    context.fillStyle = color
    context.fillRect(
      x,
      y,
      this.snap(bound.x + bound.width) - x,
      this.snap(bound.y + bound.height) - y,
    )
  }

  /** A box that stands out. */
  fillWithShadow(bound: SheetBound, color: string): void {
    const { context, scale } = this
    context.save()
    // Shadows don't follow the transform.
    context.shadowOffsetY = 4 * scale
    context.shadowBlur = 16 * scale
    context.shadowColor = 'rgba(0, 0, 0, 0.25)'
    this.fillBound(bound, color)
    context.restore()
  }

  /**
   * A line of one pixel along the edge of cells, in the last pixel before the edge: the lower line of a
   * cell is the upper line of the next one.
   */
  drawAxisLine(x1: number, y1: number, x2: number, y2: number, color: string): void {
    const width = this.snapWidth(1)
    const left = this.snap(x1)
    const top = this.snap(y1)
    this.context.fillStyle = color
    if (x1 === x2) this.context.fillRect(left - width, top, width, this.snap(y2) - top)
    else this.context.fillRect(left, top - width, this.snap(x2) - left, width)
  }

  /** The position is the middle of the line. */
  drawHorizontalLine(y: number, x1: number, x2: number, color: string, width = 1): void {
    const left = this.snap(x1)
    this.context.fillStyle = color
    this.context.fillRect(
      left,
      this.snap(y - width / 2),
      this.snap(x2) - left,
      this.snapWidth(width),
    )
  }

  drawVerticalLine(x: number, y1: number, y2: number, color: string, width = 1): void {
    const top = this.snap(y1)
    this.context.fillStyle = color
    this.context.fillRect(this.snap(x - width / 2), top, this.snapWidth(width), this.snap(y2) - top)
  }

  /** Paints inside the bound alone, or everywhere without one. */
  withClip(bound: SheetBound | null | undefined, paint: () => void): void {
    if (!bound) {
      paint()
      return
    }
    const { context } = this
    const x = this.snap(bound.x)
    const y = this.snap(bound.y)
    context.save()
    context.beginPath()
    context.rect(x, y, this.snap(bound.x + bound.width) - x, this.snap(bound.y + bound.height) - y)
    context.clip()
    paint()
    context.restore()
  }

  withOpacity(opacity: number, paint: () => void): void {
    const { globalAlpha } = this.context
    this.context.globalAlpha = opacity
    paint()
    this.context.globalAlpha = globalAlpha
  }

  /** In a mirrored sheet, mirrors back what is painted between x and x + width, so that it can be read. */
  withRtlRectTransform(x: number, width: number, paint: () => void): void {
    this.#mirrorIfRtl(x, width)
    paint()
    // Mirrored twice, all is as before: faster than to save and restore the context.
    this.#mirrorIfRtl(x, width)
  }

  #mirrorIfRtl(x: number, width: number): void {
    if (this.rtl) this.context.transform(-1, 0, 0, 1, 2 * x + width, 0)
  }

  fillPolygon(color: string, ...points: readonly (readonly [x: number, y: number])[]): void {
    const { context } = this
    context.fillStyle = color
    context.beginPath()
    for (const [x, y] of points) context.lineTo(x, y)
    context.fill()
  }

  fillRoundRect({ x, y, width, height }: SheetBound, radius: number, color: string): void {
    const { context } = this
    const right = x + width
    const bottom = y + height
    context.fillStyle = color
    // Web views older than Chrome 99 have no `roundRect`.
    context.beginPath()
    context.moveTo(x + radius, y)
    context.lineTo(right - radius, y)
    context.quadraticCurveTo(right, y, right, y + radius)
    context.lineTo(right, bottom - radius)
    context.quadraticCurveTo(right, bottom, right - radius, bottom)
    context.lineTo(x + radius, bottom)
    context.quadraticCurveTo(x, bottom, x, bottom - radius)
    context.lineTo(x, y + radius)
    context.quadraticCurveTo(x, y, x + radius, y)
    context.fill()
  }
}
