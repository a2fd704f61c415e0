import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { isRecord } from '../values/records.ts'
import { mergeSpec } from './merge-spec.ts'
import { RootType } from './root-type.ts'
import { SchemaBase } from './schema-base.ts'
import type { Preset, SchemaSpec, SchemaSpecOverride } from './schema-spec.ts'

type SchemaClass<S> = new (spec: SchemaSpec, data?: Record<string, unknown>) => S

/**
 * The vocabulary of one kind of document: its node and mark types, the rules of their content, and a
 * version. These never change once it is made.
 */
export class Schema extends SchemaBase {
  static readonly mergeSpec = mergeSpec

  /** for whoever makes the schema; the schema itself reads nothing from it */
  readonly data: Record<string, unknown>
  readonly preset: Preset
  /** made when first asked for */
  defaultContentStyles: Readonly<Record<string, unknown>> | undefined
  /** what others have worked out from the schema */
  readonly cached = new Map<string, unknown>()

  constructor(spec: SchemaSpec, data: Record<string, unknown> = {}) {
    super(spec)
    this.data = data
    this.preset = this.spec.preset
    for (const name of this.getBindList()) {
      Object.defineProperty(this, name, { value: this[name].bind(this) })
    }
  }

  /** Operations that may be handed around as plain functions. */
  getBindList() {
    return [
      'node',
      'text',
      'mark',
      'nodeFromJSON',
      'nodesFromJSON',
      'markFromJSON',
      'marksFromJSON',
      'nodeFrom',
      'nodesFrom',
      'markFrom',
      'marksFrom',
    ] as const
  }

  /** Every root says which version of the schema it was made for. */
  override transformSpec(spec: SchemaSpec): SchemaSpec {
    const schema = new AttrSpec({ default: spec.version })
    return mergeSpec(spec, {
      nodes: {
        doc: {
          type: Root =>
            class extends Root {
              override get attrs(): AttrMap {
                return { ...super.attrs, schema }
              }
            },
        },
      },
    })
  }

  /** A new schema with the changes. It has the `data` given here, none of this one's. */
  copy(overrides?: SchemaSpecOverride | null, data?: Record<string, unknown>): this {
    const Class = this.constructor as SchemaClass<this>
    return new Class(mergeSpec(this.rawSpec, overrides), data)
  }

  getVersion(): number {
    return this.version
  }

  /** The version that a root node, or its JSON, was made for; −1 when it doesn't say. */
  static findSchemaVersion(root?: { readonly attrs?: AttrValues } | null): number {
    const version = root?.attrs?.schema
    return typeof version === 'number' ? version : -1
  }

  testVersion(root?: { readonly attrs?: AttrValues } | null): boolean {
    return Schema.findSchemaVersion(root) === this.version
  }

  /** The document that a new one starts from. */
  getPreset(): Node {
    return this.getPresetData(this.preset, 'node')
  }

  getPresetJson(): NodeJson {
    return this.getPresetData(this.preset, 'json')
  }

  getPresetData(preset: Preset, kind: 'node'): Node
  getPresetData(preset: Preset, kind: 'json'): NodeJson
  getPresetData(preset: Preset, kind: 'node' | 'json'): Node | NodeJson {
    const root = this.#readPreset(preset)
    if (root instanceof Node) return kind === 'node' ? root : root.toJSON()
    return kind === 'node' ? this.nodeFromJSON(root) : root
  }

  #readPreset(preset: Preset): Node | NodeJson {
    const given = typeof preset === 'function' ? preset(this) : preset
    const root =
      typeof given === 'string' ? parsePreset(given) : (given ?? this.getRootType().createFilled())
    if (!this.testVersion(root)) {
      const found = Schema.findSchemaVersion(root)
      throw new Error(`Mismatched schema version for preset data: ${found}, ${this.version}`)
    }
    return root
  }

  /** The text style of a document that sets none. */
  getDefaultContentStyles(): Readonly<Record<string, unknown>> {
    const root = this.getRootType()
    this.defaultContentStyles ??= root instanceof RootType ? root.createDefaultContentStyles() : {}
    return this.defaultContentStyles
  }

  createCustomParsers(): Record<string, object> {
    const parsers: Record<string, object> = Object.create(null)
    for (const [name, create] of Object.entries(this.parsers)) parsers[name] = create(this)
    return parsers
  }

  setCache(key: string, value: unknown): void {
    this.cached.set(key, value)
  }

  getCache(key: string): unknown {
    return this.cached.get(key)
  }
}

function parsePreset(text: string): NodeJson {
  const json: unknown = JSON.parse(text)
  // Whether it is a node shows when one is made of it.
  if (isRecord(json)) return json as unknown as NodeJson
  throw new Error(`Given json string is invalid: ${text}`)
}
