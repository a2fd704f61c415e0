import { ContentExpression } from '../content/content-expression.ts'
import { MarkType } from '../marks/mark-type.ts'
import { StateMap } from '../state/state-map.ts'
import { capitalize } from '../values/capitalize.ts'
import { NodeType } from './node-type.ts'
import type { Schema } from './schema.ts'
import type { NodeItemSpec, ParserFactory, SchemaSpec } from './schema-spec.ts'

/** The types of a schema, made from its spec. */
export abstract class CompiledTypes {
  /** as it was given */
  readonly rawSpec: SchemaSpec
  /** the same after `transformSpec` */
  readonly spec: SchemaSpec
  readonly name: string
  /** Set for schemas with these names, see `#setNameFlag`. */
  declare readonly isDocument?: boolean
  declare readonly isPresentation?: boolean

  readonly state_map = new StateMap()
  readonly nodeSpec: ReadonlyMap<string, NodeItemSpec>
  readonly groupSpec: ReadonlyMap<string, readonly string[]>
  // These four have no inherited members: any name from a file may be looked up in them.
  readonly marks: Readonly<Record<string, MarkType>>
  readonly attr_marks: Readonly<Record<string, MarkType>>
  readonly nodes: Readonly<Record<string, NodeType>>
  readonly groups: Readonly<Record<string, readonly NodeType[]>>
  /** as the spec has them; `createCustomParsers` makes the parsers */
  readonly parsers: Readonly<Record<string, ParserFactory>>
  /** the one that new documents store in the root's attribute `schema` */
  readonly version: number

  /** Types are made here before there are any nodes or marks: what a type makes of its own, it makes when first asked. */
  constructor(rawSpec: SchemaSpec) {
    const spec = this.transformSpec(rawSpec)
    this.rawSpec = rawSpec
    this.spec = spec
    this.name = spec.name
    this.#setNameFlag()
    this.nodeSpec = new Map(Object.entries(spec.nodes))
    this.groupSpec = new Map(Object.entries(spec.groups ?? {}))
    this.marks = MarkType.compile(this.asSchema(), spec.marks ?? [])
    this.attr_marks = MarkType.compile(this.asSchema(), spec.attr_marks ?? [])
    this.nodes = NodeType.compile(this.nodeSpec, this.asSchema())
    this.groups = this.#compileGroups()
    this.parsers = spec.parsers ?? {}
    this.version = this.getRootType().attrs.schema?.getValue() as number
    this.#refuseSharedNames()
    this.#compileContentExpressions()
  }

  /** What a class of schemas changes in every spec. Runs before any field is set. */
  transformSpec(spec: SchemaSpec): SchemaSpec {
    return spec
  }

  /** Every schema is of the class `Schema`, whose types refer to it. */
  protected asSchema(): Schema {
    return this as unknown as Schema
  }

  /** Only names of one or two words have a flag. */
  #setNameFlag(): void {
    const name = this.name.replace(/_([a-z])/i, (_pair, letter: string) => letter.toUpperCase())
    if (!name.includes('_')) Reflect.set(this, `is${capitalize(name)}`, true)
  }

  #compileGroups(): Record<string, readonly NodeType[]> {
    const groups: Record<string, readonly NodeType[]> = Object.create(null)
    for (const [group, names] of this.groupSpec) {
      const types = names.map(name => this.nodeType(name))
      for (const type of types) type.group.push(group)
      groups[group] = types
    }
    return groups
  }

  #refuseSharedNames(): void {
    const name = Object.keys(this.nodes).find(name => name in this.marks || name in this.attr_marks)
    if (name) throw new RangeError(`Type name (${name}) can not be both a node and a mark`)
  }

  #compileContentExpressions(): void {
    for (const [name, type] of Object.entries(this.nodes)) {
      type.initContentExpression(
        ContentExpression.parse(type, this.nodeSpec.get(name)?.content ?? ''),
      )
    }
  }

  maybeNodeType(name: string): NodeType | undefined {
    return this.nodes[name]
  }

  nodeType(name: string): NodeType {
    const type = this.nodes[name]
    if (!type) throw new RangeError(`Unknown node type: ${name}`)
    return type
  }

  getRootType(): NodeType {
    return this.nodeType('doc')
  }

  /** What text outside any block is put into. */
  getDefaultTextblockType(): NodeType {
    const blocks = this.groups.block
    if (!blocks) throw new RangeError('There is no block types.')
    const type = blocks.find(block => block.is('Textblock'))
    if (!type) throw new RangeError('There is no textblock types.')
    return type
  }

  nodeTypes(): IteratorObject<NodeType> {
    return Object.values(this.nodes).values()
  }

  maybeMarkType(name: string): MarkType | undefined {
    return this.marks[name]
  }

  markType(name: string): MarkType {
    const type = this.marks[name]
    if (!type) throw new RangeError(`Unknown mark type: ${name}`)
    return type
  }

  markTypes(): IteratorObject<MarkType> {
    return Object.values(this.marks).values()
  }

  maybeAttrMarkType(name: string): MarkType | undefined {
    return this.attr_marks[name]
  }

  attrMarkType(name: string): MarkType {
    const type = this.attr_marks[name]
    if (!type) throw new RangeError(`Unknown attr mark type: ${name}`)
    return type
  }
}
