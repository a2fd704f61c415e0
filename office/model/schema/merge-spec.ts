import { own } from '#common/own.ts'
import { MarkType, type MarkTypeClass } from '../marks/mark-type.ts'
import { NodeType } from './node-type.ts'
import type {
  GroupSpecs,
  MarkOverrides,
  MarkSpecs,
  NodeItemOverride,
  NodeItemSpec,
  NodeSpecs,
  Preset,
  SchemaSpec,
  SchemaSpecOverride,
} from './schema-spec.ts'

/** The base with each of the changes applied in turn. */
export function mergeSpec(
  base: SchemaSpec,
  ...overrides: readonly (SchemaSpecOverride | null | undefined)[]
): SchemaSpec {
  return overrides.reduce<SchemaSpec>(
    (spec, override) => (override ? applyOverride(spec, override) : spec),
    { ...base },
  )
}

function applyOverride(base: SchemaSpec, override: SchemaSpecOverride): SchemaSpec {
  const { name, version, preset } = override
  return {
    ...base,
    ...override,
    name: typeof name === 'function' ? name(base.name) : (name ?? base.name),
    version: typeof version === 'function' ? version(base.version) : (version ?? base.version),
    nodes: mergeNodes(base.nodes, override.nodes),
    groups: mergeGroups(base.groups ?? {}, override.groups),
    marks: mergeMarkSpecs(base.marks ?? [], override.marks),
    attr_marks: mergeMarkSpecs(base.attr_marks ?? [], override.attr_marks),
    preset: preset === undefined ? base.preset : derivePreset(base.preset, preset),
    parsers: mergeByName(base.parsers ?? {}, override.parsers),
  }
}

function derivePreset(base: Preset, preset: SchemaSpecOverride['preset']): Preset {
  return typeof preset === 'function' ? schema => preset(schema, base) : preset
}

function mergeByName<T>(
  base: Readonly<Record<string, T>>,
  changes: Readonly<Record<string, T | null>> = {},
): Readonly<Record<string, T>> {
  const merged = { ...base }
  for (const [name, value] of Object.entries(changes)) {
    if (value === null) delete merged[name]
    else merged[name] = value
  }
  return merged
}

function mergeGroups(base: GroupSpecs, changes: SchemaSpecOverride['groups'] = {}): GroupSpecs {
  const values = Object.entries(changes).map(([name, change]) => [
    name,
    typeof change === 'function' ? change(own(base, name) ?? [], base) : change,
  ])
  return mergeByName(base, Object.fromEntries(values))
}

function mergeNodes(base: NodeSpecs, changes: SchemaSpecOverride['nodes'] = {}): NodeSpecs {
  const nodes = { ...base }
  for (const [name, change] of Object.entries(changes)) {
    const item = own(base, name)
    const value = typeof change === 'function' ? change(item, base) : change
    if (value) nodes[name] = mergeItem(item, value)
    else delete nodes[name]
  }
  return nodes
}

function mergeItem(base: NodeItemSpec | undefined, changes: NodeItemOverride): NodeItemSpec {
  const item: Record<string, unknown> = { ...base }
  for (const [key, change] of Object.entries(changes)) {
    const value = isDerivation(change, NodeType)
      ? change(requireBase(base, key)[key], base)
      : change
    if (value === null) delete item[key]
    else item[key] = value
  }
  if (!isItem(item)) throw new Error('Invalid schema node item spec without a node type.')
  return item
}

function requireBase(
  base: NodeItemSpec | undefined,
  key: string,
): Readonly<Record<string, unknown>> {
  if (base) return { ...base }
  throw new Error(`Failed to merge ${key} in node item spec by function without base spec.`)
}

function isItem(item: object): item is NodeItemSpec {
  return 'type' in item && Boolean(item.type)
}

/** New marks rank after those of the base. */
function mergeMarkSpecs(base: MarkSpecs, changes: MarkOverrides = {}): MarkSpecs {
  const marks = [...base]
  for (const [name, change] of Object.entries(changes)) {
    const value = isDerivation(change, MarkType) ? deriveMark(base, name, change) : change
    const index = marks.findIndex(([present]) => present === name)
    const pairs = value ? [[name, value as MarkTypeClass] as const] : []
    if (index === -1) marks.push(...pairs)
    else marks.splice(index, 1, ...pairs)
  }
  return marks
}

type Derivation = (base: unknown, whole: unknown) => unknown

function deriveMark(base: MarkSpecs, name: string, derive: Derivation): unknown {
  const pair = base.find(([present]) => present === name)
  if (pair) return derive(pair[1], base)
  throw new Error(`Failed to merge mark item spec by function without base spec: ${name}`)
}

/** Whether the value is a function that derives the new one from the base's. Classes are functions, too. */
function isDerivation(
  value: unknown,
  Type: abstract new (...args: never[]) => object,
): value is Derivation {
  if (typeof value !== 'function') return false
  return value !== Type && !(value.prototype instanceof Type)
}
