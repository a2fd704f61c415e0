import { getPresetShape } from '#office/drawing/presets/preset-shapes.ts'
import type { TransformRecord } from '../math/transform-record.ts'
import { type AdjustHandle, getAdjustHandles } from './adjust-handles.ts'
import { createGuideData, type GeometryData } from './guides.ts'
import type { PathCommand } from './path-commands.ts'
import {
  defaultFill,
  defaultStroke,
  extractFillConfig,
  extractStrokeConfig,
  type FillConfig,
  type PathConfig,
  type StrokeConfig,
} from './path-config.ts'
import { pathsToSvgPathData } from './path-data.ts'
import { fillFactors } from './path-shades.ts'
import { boxOf, type RectData, rectFromSides } from './rect-data.ts'
import {
  type ConnectionSite,
  compileShapeDefinition,
  type PresetShapeDefinition,
  type ShapePath,
} from './shape-definition.ts'
import { customGeometryType, shapeTypeToPreset } from './shape-types.ts'
import type { GeometryDefinition, PathFill } from './stored-outline.ts'
import { tintShadeColor } from './tint-shade-color.ts'

/** A path of a drawing, ready to be painted. */
export interface DrawnPath extends ShapePath {
  /** SVG path data; empty when there is nothing to draw */
  define: string
  /** the fill colour, when one was worked out */
  color?: string
}

type AdjustValues = Readonly<Record<string, unknown>>

const rectKeys = ['l', 't', 'r', 'b', 'w', 'h'] as const

/**
 * Completes a box along one axis. Its start is 0 unless that follows from what is given; where all three are given, the
 * end is worked out anew from start and size.
 */
function completeSpan(
  start: unknown,
  end: unknown,
  size: unknown,
): [start: number, end: number, size: number] {
  const [from, to, length] = [start, end, size].map(value =>
    Number.isFinite(value) ? (value as number) : undefined,
  )
  if (length === undefined) return [from ?? 0, to ?? 0, (to ?? 0) - (from ?? 0)]
  if (from === undefined && to !== undefined) return [to - length, to, length]
  return [from ?? 0, (from ?? 0) + length, length]
}

/**
 * The outline of one type of shape: its paths for any size and adjust values, where texts, handles and
 * connectors go, and its colours when a drawing sets none. Never changes, so all drawings of a type
 * share one.
 */
export class ShapeGeometry {
  readonly geometry: PresetShapeDefinition
  readonly adjustValueNames: readonly string[]
  readonly defaultAdjustValues: Readonly<Record<string, number>>
  readonly adjustHandles: readonly AdjustHandle[]
  readonly connections: readonly ConnectionSite[]

  constructor(
    readonly shapeType: string,
    definition?: GeometryDefinition,
  ) {
    this.geometry = this.findGeometry(definition)
    this.adjustValueNames = this.geometry.getAdjustValueNames()
    this.defaultAdjustValues = this.geometry.getDefaultAdjustValues()
    this.adjustHandles = getAdjustHandles(this.geometry)
    this.connections = this.geometry.getConnections()
  }

  findGeometry(definition?: GeometryDefinition): PresetShapeDefinition {
    const name = shapeTypeToPreset.get(this.shapeType) ?? null
    if (name === customGeometryType) return compileOrRect(definition)
    const preset = name && getPresetShape(name)
    if (!preset) throw new Error(`Non-supported geometry type \`${name}\`.`)
    return preset
  }

  getGeometryType(): string {
    return this.shapeType
  }

  is(shapeType: string): boolean {
    return this.shapeType === shapeType
  }

  isLine(): boolean {
    return false
  }

  getPresetType(): string {
    return this.geometry.name
  }

  isAdjustable(): boolean {
    return this.adjustValueNames.length > 0
  }

  getAdjustValueNames(): readonly string[] {
    return this.adjustValueNames
  }

  getDefaultAdjustValues(): Readonly<Record<string, number>> {
    return this.defaultAdjustValues
  }

  getAdjustHandles(): readonly AdjustHandle[] {
    return this.adjustHandles
  }

  getConnectionHandles(): readonly ConnectionSite[] {
    return this.connections
  }

  getAdjustCount(): number {
    return this.adjustHandles.length
  }

  getConnectionCount(): number {
    return this.connections.length
  }

  /** How large a new shape is, in px. */
  getDefaultRectData(): Partial<RectData> {
    if (this.shapeType === 'arrow_left_right') return { w: 120, h: 80 }
    if (this.shapeType === 'arrow_up_down') return { w: 80, h: 120 }
    return { w: 120, h: 120 }
  }

  getDefaultAdjustData(): AdjustValues | null {
    return null
  }

  getDefaultTransform(): TransformRecord | null {
    const { l, t, w, h } = this.createRectData()
    return { left: l, top: t, width: w, height: h, deg: 0, skewY: 0 }
  }

  /** Completes a box; the default one when none is given at all. */
  createRectData(partial: Partial<RectData> = this.getDefaultRectData()): RectData {
    const [l, r, w] = completeSpan(partial.l, partial.r, partial.w)
    const [t, b, h] = completeSpan(partial.t, partial.b, partial.h)
    return { l, t, r, b, w, h }
  }

  createAdjustData(values?: AdjustValues | null): Record<string, number> {
    return this.extractAdjustData(values ?? this.getDefaultAdjustData() ?? {})
  }

  extractRectData(record: Partial<RectData>): Partial<RectData> {
    const rect = createGuideData({})
    for (const key of rectKeys) if (record[key] !== undefined) rect[key] = record[key]
    return rect
  }

  /** Exactly this shape's adjust values: its defaults where the record has no usable number. */
  extractAdjustData(record: AdjustValues): Record<string, number> {
    const values = createGuideData({})
    for (const name of this.adjustValueNames) {
      const value = Object.hasOwn(record, name) ? record[name] : undefined
      values[name] = Number.isFinite(value) ? (value as number) : this.defaultAdjustValues[name]!
    }
    return values
  }

  createGeometryData(box?: Partial<RectData>, adjustValues?: AdjustValues | null): GeometryData {
    const data = createGuideData({ ...this.createRectData(box) })
    return this.updateGeometryData(Object.assign(data, this.createAdjustData(adjustValues)))
  }

  /** Works the guides out anew. Like the two below, it changes the data. */
  updateGeometryData(data: GeometryData): GeometryData {
    this.geometry.updateShapeGuides(data)
    return data
  }

  adjustGeometryData(data: GeometryData, handle: AdjustHandle, x: number, y: number): GeometryData {
    handle.handler(x, y, data)
    return this.updateGeometryData(data)
  }

  resizeGeometryData(data: GeometryData, w: number, h: number): GeometryData {
    return this.updateGeometryData(Object.assign(data, this.createRectData({ w, h })))
  }

  /** Where texts go: the whole box when the shape names no place, or none that can be worked out. */
  getTextRect(data: Readonly<GeometryData>): RectData {
    const rect = this.geometry.getTextRect(data)
    if (!rect || !Object.values(rect).every(Number.isFinite)) return boxOf(data)
    return rectFromSides(rect.l, rect.t, rect.r, rect.b)
  }

  /** New records on every call, so callers may add to them. Their commands may be shared (`buildPointCommand`). */
  getPaths(data: Readonly<GeometryData>): DrawnPath[] {
    return this.geometry
      .getPaths(data)
      .map(path => ({ ...path, define: this.pathDataToStr(path.path) }))
  }

  getPathsFromSize(w: number, h: number, adjustValues?: AdjustValues): DrawnPath[] {
    return this.getPaths(this.createGeometryData({ w, h }, adjustValues))
  }

  pathDataToStr(commands: readonly PathCommand[]): string {
    return pathsToSvgPathData(commands)
  }

  /** The colour of a path: lighter or darker faces are made from the shape's one colour. */
  getFillColor(fill: PathFill | undefined, color: string): string {
    if (fill === 'none') return 'none'
    const factor = fillFactors.get(fill)
    return factor === undefined ? color : tintShadeColor(color, factor)
  }

  fillPathColor(path: DrawnPath, color: string): void {
    path.color = this.getFillColor(path.fill, color)
  }

  fillAllPathsColor(paths: readonly DrawnPath[], color: string): void {
    for (const path of paths) this.fillPathColor(path, color)
  }

  getDefaultStrokeConfig(): StrokeConfig | null {
    return { ...defaultStroke }
  }

  getDefaultFillConfig(): FillConfig | null {
    return { ...defaultFill }
  }

  getDefaultPathConfig(): PathConfig {
    return { ...this.getDefaultStrokeConfig(), ...this.getDefaultFillConfig() }
  }

  /** The default stroke with these changes; false: no stroke. */
  createStrokeConfig(overrides?: object | false | null): StrokeConfig {
    if (overrides === false) return {}
    return { ...this.getDefaultStrokeConfig(), ...extractStrokeConfig(overrides ?? {}) }
  }

  createFillConfig(overrides?: object | false | null): FillConfig {
    if (overrides === false) return {}
    return { ...this.getDefaultFillConfig(), ...extractFillConfig(overrides ?? {}) }
  }

  createPathConfig(stroke?: object | false | null, fill?: object | false | null): PathConfig {
    return { ...this.createStrokeConfig(stroke), ...this.createFillConfig(fill) }
  }

  extractStrokeConfig(record: object): StrokeConfig {
    return extractStrokeConfig(record)
  }

  extractFillConfig(record: object): FillConfig {
    return extractFillConfig(record)
  }
}

/** A drawing whose outline can't be read is a rectangle. */
function compileOrRect(definition: GeometryDefinition | undefined): PresetShapeDefinition {
  const rect = getPresetShape('rect')!
  if (!definition) return rect
  try {
    return compileShapeDefinition(customGeometryType, definition)
  } catch (error) {
    console.error('Failed to create custom geometry', error)
    return rect
  }
}

/** The frame of a slide's text holder. */
export class PlaceholderGeometry extends ShapeGeometry {
  constructor() {
    super('rect')
  }

  override getDefaultTransform(): null {
    return null
  }

  override getDefaultStrokeConfig(): StrokeConfig {
    return { ...defaultStroke, stroke: '#000000' }
  }

  override getDefaultFillConfig(): FillConfig {
    return { ...defaultFill, fill: '#ffffff' }
  }
}

export class CustomGeometry extends ShapeGeometry {
  constructor(definition?: GeometryDefinition) {
    super(customGeometryType, definition)
  }
}
