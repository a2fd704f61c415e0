import type { Point } from '../math/point.ts'
import type { AdjustHandle } from './adjust-handles.ts'
import { angleToDegrees, createGuideData, type GeometryData } from './guides.ts'
import { LineGeometry } from './line-geometry.ts'
import type { FillConfig, PathConfig, StrokeConfig } from './path-config.ts'
import { type RectData, rectFromSides } from './rect-data.ts'
import type { ConnectionSite } from './shape-definition.ts'
import { findGeometry } from './shape-geometries.ts'
import type { DrawnPath, ShapeGeometry } from './shape-geometry.ts'

/**
 * "all" is content and decoration together: the line and its arrow heads. "raw" is the outline before a line is shortened
 * to make room for its heads.
 */
export type PathSet = 'raw' | 'content' | 'decoration' | 'all'

export interface PathAttrsOptions {
  /** changes to the stroke; false: none */
  readonly stroke?: StrokeConfig | false
  readonly fill?: FillConfig | false
}

/** The SVG attributes of one path. */
export type PathAttrs = PathConfig & { readonly d: string }

export interface DetailedPaths {
  readonly content: readonly DrawnPath[]
  readonly decoration: readonly DrawnPath[]
}

/** What is different in a copy. */
export interface InfoChanges<Custom> {
  readonly geometry?: ShapeGeometry
  readonly data?: Readonly<GeometryData>
  readonly strokeConfig?: StrokeConfig
  readonly fillConfig?: FillConfig
  readonly customConfig?: Custom
}

type InfoConstructor<Info, Custom> = new (
  geometry: ShapeGeometry,
  data: Readonly<GeometryData>,
  strokeConfig: StrokeConfig,
  fillConfig: FillConfig,
  customConfig: Custom,
) => Info

/**
 * One drawn outline: its geometry, size, adjust values and colours, and all that follows from them.
 * Never changes: what would change it gives a new info. Everything derived is worked out at most once;
 * a subclass that derives a value differently replaces its `compute…`.
 */
export class GeometryInfo<Custom = unknown> {
  #rectData?: RectData
  #textRect?: RectData
  #displayRect?: RectData
  #adjustData?: Readonly<Record<string, number>>
  #rawPaths?: readonly DrawnPath[]
  #detailedPaths?: DetailedPaths
  #allPaths?: readonly DrawnPath[]

  constructor(
    readonly geometry: ShapeGeometry,
    readonly data: Readonly<GeometryData>,
    readonly strokeConfig: StrokeConfig,
    readonly fillConfig: FillConfig,
    protected readonly customConfig: Custom,
  ) {}

  /** Null for an unknown shape type, or an outline of its own without a definition. */
  static create<Info, Custom>(
    this: InfoConstructor<Info, Custom>,
    shapeType: string,
    box: Partial<RectData> | undefined,
    adjustValues: Readonly<Record<string, unknown>> | null | undefined,
    stroke: object | false | null | undefined,
    fill: object | false | null | undefined,
    definition: unknown,
    customConfig: Custom,
  ): Info | null {
    const geometry = findGeometry(shapeType, definition)
    if (!geometry) return null
    return new this(
      geometry,
      geometry.createGeometryData(box, adjustValues),
      geometry.createStrokeConfig(stroke),
      geometry.createFillConfig(fill),
      customConfig,
    )
  }

  getCustomConfig(): Custom {
    return this.customConfig
  }

  getGeometry(): ShapeGeometry {
    return this.geometry
  }

  getGeometryData(): Readonly<GeometryData> {
    return this.data
  }

  getStrokeConfig(): StrokeConfig {
    return this.strokeConfig
  }

  getFillConfig(): FillConfig {
    return this.fillConfig
  }

  getGeometryType(): string {
    return this.geometry.getGeometryType()
  }

  getPresetName(): string {
    return this.geometry.getPresetType()
  }

  isGeometry(shapeType: string): boolean {
    return this.geometry.is(shapeType)
  }

  isGeometryLine(): boolean {
    return this.geometry.isLine()
  }

  getArrowHead(): string {
    return 'none'
  }

  getArrowTail(): string {
    return 'none'
  }

  getRectLeft(): number {
    return this.data.l!
  }

  getRectTop(): number {
    return this.data.t!
  }

  getRectRight(): number {
    return this.data.r!
  }

  getRectBottom(): number {
    return this.data.b!
  }

  getRectWidth(): number {
    return this.data.w!
  }

  getRectHeight(): number {
    return this.data.h!
  }

  getRectCenter(): Point {
    return {
      x: (this.getRectLeft() + this.getRectRight()) / 2,
      y: (this.getRectTop() + this.getRectBottom()) / 2,
    }
  }

  getRectData(): RectData {
    this.#rectData ??= this.computeRectData()
    return this.#rectData
  }

  protected computeRectData(): RectData {
    return this.geometry.extractRectData(this.data) as RectData
  }

  getTextRect(): RectData {
    this.#textRect ??= this.computeTextRect()
    return this.#textRect
  }

  protected computeTextRect(): RectData {
    return this.geometry.getTextRect(this.data)
  }

  /** The box, widened to the end points of all paths; of a line the box alone. */
  getDisplayRect(): RectData {
    this.#displayRect ??= this.computeDisplayRect()
    return this.#displayRect
  }

  protected computeDisplayRect(): RectData {
    const { l = 0, t = 0, r = 0, b = 0, w = 0, h = 0 } = this.data
    if (this.isGeometryLine()) return { l, t, r, b, w, h }
    const xs = [l, r]
    const ys = [t, b]
    for (const { path } of this.getRawPaths()) {
      for (const command of path) {
        // One number that isn't finite would leave the whole page without a layout.
        if (command.action === 'Z' || !Number.isFinite(command.x + command.y)) continue
        xs.push(command.x)
        ys.push(command.y)
      }
    }
    return rectFromSides(smallest(xs), smallest(ys), largest(xs), largest(ys))
  }

  getAdjustData(): Readonly<Record<string, number>> {
    this.#adjustData ??= this.computeAdjustData()
    return this.#adjustData
  }

  protected computeAdjustData(): Readonly<Record<string, number>> {
    return this.geometry.extractAdjustData(this.data)
  }

  renderAdjustPoints(): Point[] {
    return this.getAdjustHandles().map(handle => handle.pos(this.data))
  }

  getAdjustHandles(): readonly AdjustHandle[] {
    return this.geometry.getAdjustHandles()
  }

  getConnectionHandles(): readonly ConnectionSite[] {
    return this.geometry.getConnectionHandles()
  }

  /** Where a connector attaches, with its direction in degrees. A negative index counts from the end. */
  getConnectionData(index: number): { pos: Point; ang: number } | undefined {
    const site = this.getConnectionHandles().at(index)
    return site && { pos: site.pos(this.data), ang: angleToDegrees(site.ang(this.data)) }
  }

  getRawPaths(): readonly DrawnPath[] {
    this.#rawPaths ??= this.computeRawPaths()
    return this.#rawPaths
  }

  protected computeRawPaths(): readonly DrawnPath[] {
    return this.geometry.getPaths(this.data)
  }

  getDetailedPaths(): DetailedPaths {
    this.#detailedPaths ??= this.computeDetailedPaths()
    return this.#detailedPaths
  }

  protected computeDetailedPaths(): DetailedPaths {
    if (!(this.geometry instanceof LineGeometry))
      return { content: [...this.getRawPaths()], decoration: [] }
    const { line, arrow } = this.geometry.getLineArrowPaths(
      this.data,
      this.getArrowHead(),
      this.getArrowTail(),
      this.getStrokeWidth(),
    )
    return { content: line, decoration: arrow }
  }

  getContentPaths(): readonly DrawnPath[] {
    return this.getDetailedPaths().content
  }

  getDecorationPaths(): readonly DrawnPath[] {
    return this.getDetailedPaths().decoration
  }

  getAllPaths(): readonly DrawnPath[] {
    this.#allPaths ??= this.computeAllPaths()
    return this.#allPaths
  }

  protected computeAllPaths(): readonly DrawnPath[] {
    return [...this.getContentPaths(), ...this.getDecorationPaths()]
  }

  getPaths(set?: PathSet): readonly DrawnPath[] {
    if (set === 'raw') return this.getRawPaths()
    if (set === 'content') return this.getContentPaths()
    return set === 'decoration' ? this.getDecorationPaths() : this.getAllPaths()
  }

  drawPathAttrs({
    type,
    ...options
  }: PathAttrsOptions & { readonly type?: PathSet } = {}): PathAttrs[] {
    return this._drawPathAttrs(this.getPaths(type), options)
  }

  drawRawPathAttrs(options?: PathAttrsOptions): PathAttrs[] {
    return this._drawPathAttrs(this.getRawPaths(), options)
  }

  drawContentPathAttrs(options?: PathAttrsOptions): PathAttrs[] {
    return this._drawPathAttrs(this.getContentPaths(), options)
  }

  drawDecorationPathAttrs(options?: PathAttrsOptions): PathAttrs[] {
    return this._drawPathAttrs(this.getDecorationPaths(), options)
  }

  drawAllPathAttrs(options?: PathAttrsOptions): PathAttrs[] {
    return this._drawPathAttrs(this.getAllPaths(), options)
  }

  _drawPathAttrs(paths: readonly DrawnPath[], options: PathAttrsOptions = {}): PathAttrs[] {
    const { geometry } = this
    const stroke = options.stroke !== false && {
      ...this.strokeConfig,
      ...geometry.extractStrokeConfig(options.stroke ?? {}),
    }
    const fill = options.fill !== false && {
      ...this.#getFillSource(),
      ...geometry.extractFillConfig(options.fill ?? {}),
    }
    return paths.map(path => {
      const attrs: PathAttrs = {
        d: path.define,
        ...(path.stroke && stroke),
        ...(path.fill !== 'none' && fill),
      }
      return attrs.fill ? { ...attrs, fill: geometry.getFillColor(path.fill, attrs.fill) } : attrs
    })
  }

  /** What a line has to fill are its arrow heads. They have the colour of the line. */
  #getFillSource(): FillConfig {
    if (!this.isGeometryLine()) return this.fillConfig
    const { stroke, 'stroke-opacity': opacity } = this.strokeConfig
    return stroke ? { fill: stroke, 'fill-opacity': opacity ?? 1 } : {}
  }

  getStroke(): string {
    return this.strokeConfig.stroke || 'transparent'
  }

  getStrokeWidth(): number {
    return Number(this.strokeConfig['stroke-width']) || 0
  }

  copy(changes: InfoChanges<Custom>): this {
    const Info = this.constructor as InfoConstructor<this, Custom>
    return new Info(
      changes.geometry ?? this.geometry,
      changes.data ?? this.data,
      changes.strokeConfig ?? this.strokeConfig,
      changes.fillConfig ?? this.fillConfig,
      changes.customConfig ?? this.customConfig,
    )
  }

  /** What isn't given stays. A new `r` or `b` alone changes nothing, as `w` and `h` decide where the box ends. */
  updateGeometryData(
    box?: Partial<RectData> | null,
    adjustValues?: Readonly<Record<string, unknown>> | null,
  ): this {
    const data = this.geometry.createGeometryData(
      { ...this.getRectData(), ...box },
      { ...this.getAdjustData(), ...adjustValues },
    )
    return this.copy({ data })
  }

  /** The same size with the shape's own adjust values. */
  clearAdjustData(): this {
    return this.copy({ data: this.geometry.createGeometryData(this.getRectData()) })
  }

  resize(w: number, h: number): this {
    return this.updateGeometryData({ w, h })
  }

  /** The shape after its handle at `index` was dragged to a point. */
  setAdjustPoint(index: number, { x, y }: Point): this {
    const handle = this.getAdjustHandles().at(index)
    if (!handle) return this
    const data = createGuideData(this.data)
    return this.copy({ data: this.geometry.adjustGeometryData(data, handle, x, y) })
  }

  /** False removes the stroke or the fill. Without a value it stays as it is. */
  updateStrokeFillConfig(stroke?: object | false | null, fill?: object | false | null): this {
    const { geometry, strokeConfig, fillConfig } = this
    return this.copy({
      strokeConfig:
        stroke == null
          ? strokeConfig
          : geometry.createStrokeConfig(stroke && { ...strokeConfig, ...stroke }),
      fillConfig:
        fill == null ? fillConfig : geometry.createFillConfig(fill && { ...fillConfig, ...fill }),
    })
  }

  updatePathConfig(changes: object | false | null): this {
    return this.updateStrokeFillConfig(changes, changes)
  }

  clearFormat(): this {
    return this.copy({
      strokeConfig: this.geometry.getDefaultStrokeConfig() ?? {},
      fillConfig: this.geometry.getDefaultFillConfig() ?? {},
    })
  }
}

// Not Math.min(...values): a file's own outline can have more points than a call takes arguments.
const smallest = (values: readonly number[]) => values.reduce((a, b) => Math.min(a, b))
const largest = (values: readonly number[]) => values.reduce((a, b) => Math.max(a, b))
