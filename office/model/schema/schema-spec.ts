import type { MarkTypeClass } from '../marks/mark-type.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import type { NodeTypeClass } from './node-type.ts'
import type { Schema } from './schema.ts'

export interface NodeItemSpec {
  readonly type: NodeTypeClass
  /** the content expression; without one the type is a leaf */
  readonly content?: string
}

export type NodeSpecs = Readonly<Record<string, NodeItemSpec>>
export type GroupSpecs = Readonly<Record<string, readonly string[]>>

/** In the order of their ranks. */
export type MarkSpecs = readonly (readonly [name: string, type: MarkTypeClass])[]

/** A document: as a node, as JSON or as the text of it. */
export type PresetValue = NodeJson | string | Node | null | undefined
export type Preset = PresetValue | ((schema: Schema) => PresetValue)

/** Makes a `CustomParser`, whose type belongs to `editing/parsing`, a layer above this one. */
export type ParserFactory = (schema: Schema) => object

/** What higher layers read from a spec. Each declares its own members, as `selection-kinds.ts` does. */
// biome-ignore lint/suspicious/noEmptyInterface: its members are declared where they are read
export interface SpecExtras {}

/** What a schema is made from. */
export interface SchemaSpec extends SpecExtras {
  readonly name: string
  readonly version: number
  readonly nodes: NodeSpecs
  readonly groups?: GroupSpecs
  readonly marks?: MarkSpecs
  /** types of attribute marks, which format whole blocks */
  readonly attr_marks?: MarkSpecs
  /** what a new, empty document starts from */
  readonly preset?: Preset
  readonly parsers?: Readonly<Record<string, ParserFactory>>
}

/**
 * Changes of a spec. What is left out stays, null removes, a function is given what the base has. The name and the
 * version can't be removed: with null they stay.
 */
export interface SchemaSpecOverride extends SpecExtras {
  readonly name?: string | null | ((base: string) => string)
  readonly version?: number | null | ((base: number) => number)
  readonly nodes?: Readonly<Record<string, NodeOverride>>
  readonly groups?: Readonly<Record<string, GroupOverride>>
  readonly marks?: MarkOverrides
  readonly attr_marks?: MarkOverrides
  /** null: new documents have the least content that the root needs */
  readonly preset?: PresetValue | ((schema: Schema, basePreset: Preset) => PresetValue)
  readonly parsers?: Readonly<Record<string, ParserFactory | null>>
}

export interface NodeItemOverride {
  readonly type?: NodeTypeClass | ((base: NodeTypeClass, item: NodeItemSpec) => NodeTypeClass)
  readonly content?:
    | string
    | null
    | ((base: string | undefined, item: NodeItemSpec) => string | null)
}

export type NodeOverride =
  | NodeItemOverride
  | null
  | undefined
  | ((base: NodeItemSpec | undefined, nodes: NodeSpecs) => NodeItemOverride | null | undefined)

export type GroupOverride =
  | readonly string[]
  | null
  | ((base: readonly string[], groups: GroupSpecs) => readonly string[] | null)

export type MarkOverrides = Readonly<
  Record<
    string,
    MarkTypeClass | null | ((base: MarkTypeClass, marks: MarkSpecs) => MarkTypeClass | null)
  >
>
