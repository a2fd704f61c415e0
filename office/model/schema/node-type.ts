import type { AttrValues } from '../attrs/attr-values.ts'
import type { ContentExpression } from '../content/content-expression.ts'
import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import { filterSet, type MarkSet, setFrom } from '../marks/mark-set.ts'
import { Fragment, type NodesLike } from '../nodes/fragment.ts'
import { Node } from '../nodes/node.ts'
import type { NodeContent, NodeOptions } from '../nodes/node-base.ts'
import { DrawnNodeType } from './drawn-node-type.ts'
import type { ParseContext } from './parse-context.ts'
import type { Schema } from './schema.ts'
import type { NodeItemSpec } from './schema-spec.ts'

/**
 * How content is made: "check" refuses what the content expression doesn't allow, "fill" completes it;
 * without a mode anything goes.
 */
export type CreationMode = 'check' | 'fill'

export type NodeTypeClass = new (name: string, schema: Schema, spec: NodeItemSpec) => NodeType

export type NodeClass = new (
  type: NodeType,
  attrs: AttrValues,
  content?: NodeContent | null,
  marks?: MarkSet | null,
  options?: NodeOptions,
) => Node

/** What is read from an element: attributes, perhaps with the content, or false for no match. */
export type ParsedNode = AttrValues | readonly [attrs: AttrValues, content: Fragment] | false

/** Null or nothing: a match, whose node has the attributes of a new one. */
export type NodeMatcher =
  AttrValues | null | ((dom: Element, context: ParseContext) => ParsedNode | null | undefined)

/** What nodes are made with. Only text types take a text. */
export type CreatedContent = NodesLike | string
export type CreatedMarks = Parameters<typeof setFrom>[0]

/** One kind of node of a schema: how its nodes are made, checked and written as JSON. */
export class NodeType extends DrawnNodeType {
  /** Whether a node of the type may be made just to hold what doesn't fit otherwise. */
  get allowContentMatchInside(): boolean {
    return true
  }

  /** The class of the type's nodes. */
  get Node(): NodeClass {
    return Node
  }

  initContentExpression(expression: ContentExpression): void {
    this.contentExpr = expression
  }

  validContent(content: Fragment, attrs: AttrValues): boolean {
    return this.contentExpr.matches(attrs, content)
  }

  create(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
    mode?: 'check' | null,
  ): Node
  create(
    attrs: AttrValues | null | undefined,
    content: CreatedContent,
    marks: CreatedMarks,
    mode: CreationMode | null | undefined,
  ): Node | undefined
  create(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
    mode?: CreationMode | null,
  ): Node | undefined {
    if (mode === 'check') return this.createChecked(attrs, content, marks)
    if (mode === 'fill') return this.maybeCreateFilled(attrs, content, marks)
    return this.createComputed(attrs, content, marks)
  }

  /** The attributes are made valid; the content is taken as it is. */
  createComputed(attrs?: AttrValues | null, content?: CreatedContent, marks?: CreatedMarks): Node {
    const nodes = typeof content === 'string' ? Fragment.empty : Fragment.from(content)
    return this._create(this.computeAttrs(attrs), nodes, marks)
  }

  /** What the parser makes of an element. The context is the one that `matchDOMTag` was given. */
  createFromDOM(
    attrs: AttrValues | null | undefined,
    content: CreatedContent,
    marks: CreatedMarks,
    _context: ParseContext,
  ): Node {
    return this.createComputed(attrs, content, marks)
  }

  maybeCreateChecked(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node | undefined {
    if (typeof content === 'string') return undefined
    const computed = this.computeAttrs(attrs)
    const nodes = Fragment.from(content)
    return this.validContent(nodes, computed) ? this._create(computed, nodes, marks) : undefined
  }

  createChecked(attrs?: AttrValues | null, content?: CreatedContent, marks?: CreatedMarks): Node {
    const node = this.maybeCreateChecked(attrs, content, marks)
    if (!node) throw new RangeError(`Invalid content for node ${this.name}`)
    return node
  }

  /** Adds what the content expression asks for before and after the content. */
  maybeCreateFilled(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node | undefined {
    if (typeof content === 'string') return undefined
    const computed = this.computeAttrs(attrs)
    let nodes = Fragment.from(content)
    if (nodes.size > 0) {
      const before = this.contentExpr.start(computed).fillBefore(nodes)
      if (!before) return undefined
      nodes = before.append(nodes)
    }
    const after = this.contentExpr.getMatchAt(computed, nodes)?.fillBefore(Fragment.empty, true)
    return after && this._create(computed, nodes.append(after), marks)
  }

  createFilled(attrs?: AttrValues | null, content?: CreatedContent, marks?: CreatedMarks): Node {
    const node = this.maybeCreateFilled(attrs, content, marks)
    if (!node) throw new RangeError(`Unable to fill a valid content for node ${this.name}`)
    return node
  }

  /** Another name of `maybeCreateFilled`. */
  createAndFill(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node | undefined {
    return this.maybeCreateFilled(attrs, content, marks)
  }

  _create(attrs: AttrValues, content: NodeContent, marks?: CreatedMarks): Node {
    return new this.Node(this, attrs, content, setFrom(marks))
  }

  /** The id of the file that a node shows, or ids; nothing for most. */
  getFileId(_node: Node): string | readonly string[] | null | undefined {
    return undefined
  }

  collectFileIds(list: string[], node: Node): void {
    const ids = this.getFileId(node)
    if (ids) list.push(...[ids].flat())
  }

  /** The node without attributes and marks that it would inherit anyway; null or undefined when it stays as it is. */
  trimNode(_node: Node, _options?: object): Node | null | undefined {
    return undefined
  }

  computeJsonConversionAttrs(node: Node, { target }: JsonConversionOptions): AttrValues {
    if (target === 'clipboard' && !this.isAttrsCopyable) {
      return this.computeCopyableAttrValues(node.attrs)
    }
    if (target === 'replace' && !this.isSettableAttrs()) {
      return this.settableAttrValues(node.attrs) ?? {}
    }
    return node.attrs
  }

  computeJsonConversionMarks(
    node: Node,
    { target, useComputedStyle }: JsonConversionOptions,
  ): MarkSet {
    if (target === 'clipboard') {
      return filterSet(node.getMarks(!useComputedStyle), ({ type }) => type.copyable)
    }
    if (target === 'replace') return filterSet(node.marksRaw, ({ type }) => type.settable)
    return node.marksRaw
  }

  overrideJsonConversionContentOptions(
    _node: Node,
    options: JsonConversionOptions,
  ): JsonConversionOptions {
    return options
  }
}
