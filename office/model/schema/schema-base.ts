import { isList } from '#common/is-list.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import { ContentExpression } from '../content/content-expression.ts'
import { JsonPool } from '../marks/json-pool.ts'
import { Mark } from '../marks/mark.ts'
import type { MarkJson, MarkJsonSet } from '../marks/mark-json.ts'
import { type MarkSet, noMarks, setFrom } from '../marks/mark-set.ts'
import { MarkType } from '../marks/mark-type.ts'
import { Fragment, type NodesLike } from '../nodes/fragment.ts'
import { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { StateMap } from '../state/state-map.ts'
import { capitalize } from '../values/capitalize.ts'
import { type CreationMode, NodeType } from './node-type.ts'
import type { Schema } from './schema.ts'
import type { NodeItemSpec, ParserFactory, SchemaSpec } from './schema-spec.ts'

/** A mark, in any of the forms that descriptions of nodes allow. */
export type MarkLike =
  string | MarkType | Mark | readonly [name: string, attrs?: AttrValues | null] | MarkJson

/** A node, in any of the forms that preset content is written in. */
export type NodeLike =
  | Node
  | NodeDescription
  | readonly [
      type: string,
      attrs?: AttrValues | null,
      marks?: readonly MarkLike[] | null,
      ...children: (NodeLike | string | null | undefined)[],
    ]

export interface NodeDescription {
  readonly type: string
  readonly attrs?: AttrValues | null
  readonly marks?: readonly MarkLike[] | null
  readonly content?: readonly (NodeLike | null | undefined)[] | null
  readonly text?: string
}

/** The compiled types of a schema, and how nodes and marks are made of them. */
export abstract class SchemaBase {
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
  readonly #markPool = new JsonPool((json: MarkJson) => Mark.fromJSON(this.#asSchema(), json))
  readonly #markSetPool = new JsonPool((list: MarkJsonSet) =>
    Mark.setFromJSON(this.#asSchema(), list),
  )

  constructor(rawSpec: SchemaSpec) {
    const spec = this.transformSpec(rawSpec)
    this.rawSpec = rawSpec
    this.spec = spec
    this.name = spec.name
    this.#setNameFlag()
    this.nodeSpec = new Map(Object.entries(spec.nodes))
    this.groupSpec = new Map(Object.entries(spec.groups ?? {}))
    this.marks = MarkType.compile(this.#asSchema(), spec.marks ?? [])
    this.attr_marks = MarkType.compile(this.#asSchema(), spec.attr_marks ?? [])
    this.nodes = NodeType.compile(this.nodeSpec, this.#asSchema())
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
  #asSchema(): Schema {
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

  /** A node whose content is checked, unless the mode says otherwise: with null, anything goes. */
  node(
    type: string | NodeType,
    attrs?: AttrValues | null,
    content?: NodesLike | string,
    marks?: MarkSet | null,
    mode: CreationMode | null = 'check',
  ): Node {
    const nodeType = this.#ownNodeType(type)
    const node = nodeType.create(attrs, content, marks, mode)
    if (!node) throw new RangeError(`Invalid content for node ${nodeType.name}`)
    return node
  }

  #ownNodeType(type: string | NodeType): NodeType {
    if (typeof type === 'string') return this.nodeType(type)
    if (!(type instanceof NodeType)) throw new RangeError(`Invalid node type: ${type}`)
    if (type.schema === this.#asSchema()) return type
    throw new RangeError(`Node type from different schema used (${type.name})`)
  }

  inline(type: string | NodeType, attrs?: AttrValues | null, marks?: MarkSet | null): Node {
    return this.node(type, attrs, null, marks)
  }

  text(text: string, marks?: MarkSet | null): Node {
    return this.nodeType('text').create(null, text, marks)
  }

  nodeFrom(value: NodeLike, mode?: CreationMode | null): Node {
    if (value instanceof Node) return value
    const { type, attrs, marks, content, text } = isList(value) ? readArrayForm(value) : value
    return this.node(
      type,
      attrs,
      type === 'text' ? text : this.nodesFrom(content, mode),
      this.marksFrom(marks),
      mode,
    )
  }

  nodesFrom(
    values?: readonly (NodeLike | null | undefined)[] | null,
    mode?: CreationMode | null,
  ): Fragment {
    const present = values?.filter(value => value != null) ?? []
    return Fragment.from(present.map(value => this.nodeFrom(value, mode)))
  }

  mark(type: string | MarkType, attrs?: AttrValues | null): Mark {
    return this.#ownMarkType(type).create(attrs)
  }

  #ownMarkType(type: string | MarkType): MarkType {
    if (typeof type === 'string') return this.markType(type)
    if (!(type instanceof MarkType)) throw new RangeError(`Invalid mark type: ${type}`)
    if (type.schema === this.#asSchema()) return type
    throw new RangeError(`Mark type from different schema used (${type.name})`)
  }

  markFrom(value: MarkLike): Mark {
    if (typeof value === 'string') return this.markType(value).getPresetMark()
    if (value instanceof MarkType) return value.getPresetMark()
    if (value instanceof Mark) return value
    return isList(value) ? this.mark(value[0], value[1]) : this.markFromJSON(value)
  }

  marksFrom(values?: readonly MarkLike[] | null): MarkSet {
    return setFrom(values?.map(value => this.markFrom(value)))
  }

  nodeFromJSON(json: NodeJson): Node {
    return Node.fromJSON(this.#asSchema(), json)
  }

  nodesFromJSON(json?: readonly NodeJson[] | null): Fragment {
    return Fragment.fromJSON(this.#asSchema(), json)
  }

  /** Equal JSON gives the same mark, here and for whole sets. */
  markFromJSON(json: MarkJson): Mark {
    return this.#markPool.get(json)
  }

  marksFromJSON(json?: MarkJsonSet | null): MarkSet {
    return json?.length ? this.#markSetPool.get(json) : noMarks
  }
}

function readArrayForm([type, attrs, marks, ...children]: Extract<
  NodeLike,
  readonly unknown[]
>): NodeDescription {
  // A string among the children is only allowed as that of "text", which the type of the form can't say.
  if (type !== 'text')
    return { type, attrs, marks, content: children as NodeDescription['content'] }
  return { type, attrs, marks, text: children[0] as string }
}
