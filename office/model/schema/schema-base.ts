/*
 * Turns loose descriptions into nodes and marks of one schema. `nodeFrom` unpacks a value into
 * type, attributes, marks and content, comes back to itself through `nodesFrom` for the children,
 * and ends in `node`, which asks the type to create the result and throws if there is none. JSON
 * takes another path, through `fromJSON` of nodes and fragments, while marks from JSON go through
 * two pools that belong to the schema. Types may be given by name or as objects, but `node` and
 * `mark` refuse an object that belongs to another schema.
 */
import { isList } from '#common/is-list.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import { JsonPool } from '../marks/json-pool.ts'
import { Mark } from '../marks/mark.ts'
import type { MarkJson, MarkJsonSet } from '../marks/mark-json.ts'
import { type MarkSet, noMarks, setFrom } from '../marks/mark-set.ts'
import { MarkType } from '../marks/mark-type.ts'
import { Fragment, type NodesLike } from '../nodes/fragment.ts'
import { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { CompiledTypes } from './compiled-types.ts'
import { type CreationMode, NodeType } from './node-type.ts'

/** A mark, in any of the forms that descriptions of nodes allow. */
export type MarkLike =
  string | MarkType | Mark | readonly [name: string, attrs?: AttrValues | null] | MarkJson

/** A node, in any of the forms that preset content is written in. */
export type NodeLike = Node | NodeDescription | TextForm | ParentForm

/**
 * All four places are needed here: the text comes last, so attributes and marks that are absent
 * are written as null.
 */
type TextForm = readonly [
  type: 'text',
  attrs: AttrValues | null | undefined,
  marks: readonly MarkLike[] | null | undefined,
  text: string,
]

/**
 * Children begin at the fourth place, so a parent with children but no attributes or marks needs
 * two nulls before them.
 */
type ParentForm = readonly [
  type: string,
  attrs?: AttrValues | null,
  marks?: readonly MarkLike[] | null,
  ...children: (NodeLike | null | undefined)[],
]

/**
 * For the type "text" only `text` is read and `content` is ignored; for other types it is the
 * other way round.
 */
export interface NodeDescription {
  readonly type: string
  readonly attrs?: AttrValues | null
  readonly marks?: readonly MarkLike[] | null
  readonly content?: readonly (NodeLike | null | undefined)[] | null
  readonly text?: string
}

/** Makes the nodes and marks of a schema, of all that may describe them. */
export abstract class SchemaBase extends CompiledTypes {
  readonly #markPool = new JsonPool((json: MarkJson) => Mark.fromJSON(this.asSchema(), json))
  readonly #markSetPool = new JsonPool((list: MarkJsonSet) =>
    Mark.setFromJSON(this.asSchema(), list),
  )

  /** A node whose content is checked, unless the mode says otherwise: with null, anything goes. */
  node(
    type: string | NodeType,
    attrs?: AttrValues | null,
    content?: NodesLike | string,
    marks?: MarkSet | null,
    mode: CreationMode | null = 'check',
  ): Node {
    // Resolving the type comes first, so that a type of another schema fails before anything is
    // created.
    const nodeType = this.#ownNodeType(type)
    const node = nodeType.create(attrs, content, marks, mode)
    if (!node) throw new RangeError(`Invalid content for node ${nodeType.name}`)
    return node
  }

  #ownNodeType(type: string | NodeType): NodeType {
    if (typeof type === 'string') return this.nodeType(type)
    if (!(type instanceof NodeType)) throw new RangeError(`Invalid node type: ${type}`)
    // Compared by identity: two schemas made from the same spec still don't share their types.
    if (type.schema === this.asSchema()) return type
    throw new RangeError(`Node type from different schema used (${type.name})`)
  }

  inline(type: string | NodeType, attrs?: AttrValues | null, marks?: MarkSet | null): Node {
    return this.node(type, attrs, null, marks)
  }

  text(text: string, marks?: MarkSet | null): Node {
    return this.nodeType('text').create(null, text, marks)
  }

  nodeFrom(value: NodeLike, mode?: CreationMode | null): Node {
    // A finished node is passed through as it is, with neither its schema nor its content looked
    // at again.
    if (value instanceof Node) return value
    const { type, attrs, marks, content, text } = isList(value) ? readArrayForm(value) : value
    // An undefined `mode` becomes "check" by the default of `node`, while null is passed on and
    // turns the check off. The children were built with the same mode.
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
    // Null children are dropped, so a list may hold entries that are there only under some
    // condition.
    const present = values?.filter(value => value != null) ?? []
    return Fragment.from(present.map(value => this.nodeFrom(value, mode)))
  }

  mark(type: string | MarkType, attrs?: AttrValues | null): Mark {
    return this.#ownMarkType(type).create(attrs)
  }

  #ownMarkType(type: string | MarkType): MarkType {
    if (typeof type === 'string') return this.markType(type)
    if (!(type instanceof MarkType)) throw new RangeError(`Invalid mark type: ${type}`)
    if (type.schema === this.asSchema()) return type
    throw new RangeError(`Mark type from different schema used (${type.name})`)
  }

  markFrom(value: MarkLike): Mark {
    // A bare name or type means the mark with its preset attributes; a pair goes through `mark`
    // with its own, and a plain record is read as JSON.
    if (typeof value === 'string') return this.markType(value).getPresetMark()
    if (value instanceof MarkType) return value.getPresetMark()
    if (value instanceof Mark) return value
    return isList(value) ? this.mark(value[0], value[1]) : this.markFromJSON(value)
  }

  marksFrom(values?: readonly MarkLike[] | null): MarkSet {
    return setFrom(values?.map(value => this.markFrom(value)))
  }

  nodeFromJSON(json: NodeJson): Node {
    return Node.fromJSON(this.asSchema(), json)
  }

  nodesFromJSON(json?: readonly NodeJson[] | null): Fragment {
    return Fragment.fromJSON(this.asSchema(), json)
  }

  /** Equal JSON gives the same mark, here and for whole sets. */
  markFromJSON(json: MarkJson): Mark {
    return this.#markPool.get(json)
  }

  marksFromJSON(json?: MarkJsonSet | null): MarkSet {
    // Null, undefined and an empty list all give the shared `noMarks` and never reach the pool.
    return json?.length ? this.#markSetPool.get(json) : noMarks
  }
}

function readArrayForm(form: TextForm | ParentForm): NodeDescription {
  if (isTextForm(form)) {
    const [type, attrs, marks, text] = form
    return { type, attrs, marks, text }
  }
  // With ['table'] the attributes and marks are undefined and `content` is an empty list.
  const [type, attrs, marks, ...content] = form
  return { type, attrs, marks, content }
}

function isTextForm(form: TextForm | ParentForm): form is TextForm {
  // The name alone decides, so whatever stands fourth after "text" is taken as its text.
  return form[0] === 'text'
}
