import type { Point } from '../math/point.ts'
import { createGuideData, type GeometryData } from './guides.ts'
import { OutlineInfo, type PathSet } from './outline-info.ts'
import type { FillConfig, PathConfig, StrokeConfig } from './path-config.ts'
import type { RectData } from './rect-data.ts'
import { findGeometry } from './shape-geometries.ts'
import type { DrawnPath, ShapeGeometry } from './shape-geometry.ts'

export interface PathAttrsOptions {
  /** changes to the stroke; false: none */
  readonly stroke?: StrokeConfig | false
  readonly fill?: FillConfig | false
}

/** The SVG attributes of one path. */
export type PathAttrs = PathConfig & { readonly d: string }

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

/** An outline that can be painted, and from which a changed one can be made. It never changes itself. */
export class GeometryInfo<Custom = unknown> extends OutlineInfo<Custom> {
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
