import { getPresetShape } from '#office/drawing/presets/preset-shapes.ts'
import { isRecord } from '#office/model/values/records.ts'
import { LineGeometry } from './line-geometry.ts'
import { CustomGeometry, PlaceholderGeometry, ShapeGeometry } from './shape-geometry.ts'
import { customGeometryType, shapeTypeToPreset } from './shape-types.ts'
import type { GeometryDefinition } from './stored-outline.ts'

/** Geometries by name, each made when it is first asked for and then shared. */
class GeometryRegistry<G extends ShapeGeometry> {
  readonly #made = new Map<string, G>()
  readonly #names: ReadonlySet<string>
  readonly #create: (name: string) => G | undefined

  /** `create` gives nothing for a rare shape whose outline isn't there. */
  constructor(names: Iterable<string>, create: (name: string) => G | undefined) {
    this.#names = new Set(names)
    this.#create = create
  }

  get(name: unknown): G | undefined {
    if (typeof name !== 'string' || !this.#names.has(name)) return undefined
    const known = this.#made.get(name)
    if (known) return known
    const geometry = this.#create(name)
    if (geometry) this.#made.set(name, geometry)
    return geometry
  }

  keys(): Iterable<string> {
    return this.#names
  }
}

/** As documents name them: `connect_line` is the preset `bentConnector3`. */
const lineTypes = [
  'line',
  'connect_line',
  'curvedConnector2',
  'curvedConnector3',
  'curvedConnector4',
  'curvedConnector5',
  'bentConnector2',
  'bentConnector4',
  'bentConnector5',
  'straightConnector1',
  'lineInv',
]

/** The geometries of lines and connectors, by shape type. */
export const lineGeometries = new GeometryRegistry(lineTypes, type =>
  hasOutline(type) ? new LineGeometry(type) : undefined,
)

/** The geometries of the text holders of slides, by the holder's kind. */
export const placeholderGeometries = new GeometryRegistry(
  ['text', 'title', 'sub_title', 'body'],
  () => new PlaceholderGeometry(),
)

/** The geometries of all other shapes, by shape type. */
const plainGeometries = new GeometryRegistry(
  [...shapeTypeToPreset.keys()].filter(
    type => type !== customGeometryType && !lineTypes.includes(type),
  ),
  type => (hasOutline(type) ? new ShapeGeometry(type) : undefined),
)

/** A page loads the outlines of rare shapes late, so they may be missing. */
function hasOutline(shapeType: string): boolean {
  return getPresetShape(shapeTypeToPreset.get(shapeType) ?? '') !== undefined
}

/** The geometries of lines, text holders and all other shapes. */
export const shapeGeometries = {
  get: (name: unknown): ShapeGeometry | undefined =>
    lineGeometries.get(name) ?? placeholderGeometries.get(name) ?? plainGeometries.get(name),
  keys: (): string[] => [
    ...lineGeometries.keys(),
    ...placeholderGeometries.keys(),
    ...plainGeometries.keys(),
  ],
}

/** Takes a shape type ("rect_round"), not the preset's own name ("roundRect"). */
export function geometryFromPresetName(shapeType: unknown): ShapeGeometry | null {
  return shapeGeometries.get(shapeType) ?? null
}

/** The outline that a drawing names or, for an outline of its own, brings along; null without one. */
export function findGeometry(shapeType: unknown, definition: unknown): ShapeGeometry | null {
  if (shapeType !== customGeometryType) return geometryFromPresetName(shapeType)
  return isRecord(definition) ? customGeometryOf(definition as GeometryDefinition) : null
}

const customGeometries = new WeakMap<object, CustomGeometry>()

/** The outline that a drawing brings along, compiled once for as long as its definition lives. */
export function customGeometryOf(definition: GeometryDefinition): CustomGeometry {
  let geometry = customGeometries.get(definition)
  if (!geometry) {
    geometry = new CustomGeometry(definition)
    customGeometries.set(definition, geometry)
  }
  return geometry
}
