import type { Point } from '../math/point.ts'
import type { AdjustHandle } from './adjust-handles.ts'
import { angleToDegrees, type GeometryData } from './guides.ts'
import { LineGeometry } from './line-geometry.ts'
import type { FillConfig, StrokeConfig } from './path-config.ts'
import { boxOf, type RectData, rectFromSides } from './rect-data.ts'
import type { ConnectionSite } from './shape-definition.ts'
import type { DrawnPath, ShapeGeometry } from './shape-geometry.ts'

/**
 * "all" is content and decoration together: the line and its arrow heads. "raw" is the outline before a line is shortened
 * to make room for its heads.
 */
export type PathSet = 'raw' | 'content' | 'decoration' | 'all'

export interface DetailedPaths {
  readonly content: readonly DrawnPath[]
  readonly decoration: readonly DrawnPath[]
}

/**
 * One drawn outline: its geometry, size, adjust values and colours, and all that follows from them. What is derived is
 * worked out at most once; a subclass that derives a value differently replaces its `compute…`.
 */
export class OutlineInfo<Custom> {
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
    return boxOf(this.geometry.extractRectData(this.data))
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
    const box = boxOf(this.data)
    if (this.isGeometryLine()) return box
    const xs = [box.l, box.r]
    const ys = [box.t, box.b]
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

  /**
   * Where a connector attaches, with its direction in degrees. A negative index counts from the end. Nothing for a place that
   * can't be worked out, as on some shapes without height.
   */
  getConnectionData(index: number): { pos: Point; ang: number } | undefined {
    const site = this.getConnectionHandles().at(index)
    const pos = site?.pos(this.data)
    if (!site || !pos || !Number.isFinite(pos.x + pos.y)) return undefined
    return { pos, ang: angleToDegrees(site.ang(this.data)) }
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

  getStroke(): string {
    return this.strokeConfig.stroke || 'transparent'
  }

  getStrokeWidth(): number {
    return Number(this.strokeConfig['stroke-width']) || 0
  }
}

// Not Math.min(...values): a file's own outline can have more points than a call takes arguments.
const smallest = (values: readonly number[]) => values.reduce((a, b) => Math.min(a, b))
const largest = (values: readonly number[]) => values.reduce((a, b) => Math.max(a, b))
