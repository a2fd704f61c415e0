import { own } from '#common/own.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import type { MarkSet } from '../marks/mark-set.ts'
import type { MarkType } from '../marks/mark-type.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeType } from '../schema/node-type.ts'
import type { ContentExpression } from './content-expression.ts'

/** A count that no content reaches. */
export const unbounded = 2_000_000_000

/** Stands for an attribute of the node that owns the content. */
export class AttrReference {
  readonly attr: string

  constructor(attr: string) {
    this.attr = attr
  }
}

export type ContentCount = number | AttrReference

/** The node's own value, or else the one that nodes of its type start with. */
export function resolveValue(value: unknown, attrs: AttrValues, owner: NodeType): unknown {
  if (!(value instanceof AttrReference)) return value
  if (Object.hasOwn(attrs, value.attr)) return attrs[value.attr]
  return own(owner.getPresetAttrValues() ?? {}, value.attr)
}

/** One term of a content expression: which children it takes, and how many in a row. */
export class ContentElement {
  readonly nodeTypes: readonly NodeType[]
  /** attributes that the children must have */
  readonly attrs: AttrValues | undefined
  /** the marks that the children may have: any, none, or of these types */
  readonly marks: boolean | readonly MarkType[]
  readonly min: ContentCount
  readonly max: ContentCount

  constructor(
    nodeTypes: readonly NodeType[],
    attrs: AttrValues | undefined,
    marks: boolean | readonly MarkType[],
    min: ContentCount,
    max: ContentCount,
  ) {
    this.nodeTypes = nodeTypes
    this.attrs = attrs
    this.marks = marks
    this.min = min
    this.max = max
  }

  /** `ownerAttrs` and `expr` are those of the node that would hold the child. */
  matchesType(
    type: NodeType,
    attrs: AttrValues | null | undefined,
    marks: MarkSet,
    ownerAttrs: AttrValues,
    expr: ContentExpression,
  ): boolean {
    return (
      this.nodeTypes.includes(type) &&
      this.#hasConstrainedAttrs(type, attrs, ownerAttrs, expr) &&
      (this.marks === true || marks.every(({ type: mark }) => this.allowsMark(mark)))
    )
  }

  #hasConstrainedAttrs(
    type: NodeType,
    attrs: AttrValues | null | undefined,
    ownerAttrs: AttrValues,
    expr: ContentExpression,
  ): boolean {
    if (!this.attrs) return true
    if (!attrs) return false
    return Object.entries(this.attrs).every(([name, constraint]) => {
      const value = own(attrs, name) ?? own(type.attrs, name)?.getEmptyValue()
      return isSameValue(value, resolveValue(constraint, ownerAttrs, expr.nodeType))
    })
  }

  matches(node: Node, ownerAttrs: AttrValues, expr: ContentExpression): boolean {
    return this.matchesType(node.type, node.attrs, node.marks, ownerAttrs, expr)
  }

  /** Whether both take nodes of some type. What they ask of attributes and marks doesn't count. */
  compatible(other: ContentElement): boolean {
    return this.nodeTypes.some(type => other.nodeTypes.includes(type))
  }

  /** Apps know it by both names. */
  overlaps(other: ContentElement): boolean {
    return this.compatible(other)
  }

  constrainedAttrs(ownerAttrs: AttrValues, expr: ContentExpression): AttrValues | undefined {
    if (!this.attrs) return undefined
    return Object.fromEntries(
      Object.entries(this.attrs).map(([name, constraint]) => [
        name,
        resolveValue(constraint, ownerAttrs, expr.nodeType),
      ]),
    )
  }

  /** The node that stands in where the expression asks for one and there is none. */
  createFiller(ownerAttrs: AttrValues, expr: ContentExpression): Node {
    const type = this.nodeTypes[0]!
    const attrs = type.computeAttrs(this.constrainedAttrs(ownerAttrs, expr))
    return type.create(attrs, type.contentExpr.generateContent(attrs))
  }

  /** The first type, if its nodes can be made without any attributes given. */
  defaultType(): NodeType | null {
    const type = this.nodeTypes[0]
    return type?.getPresetAttrValues() ? type : null
  }

  allowsMark(type: MarkType): boolean {
    return typeof this.marks === 'boolean' ? this.marks : this.marks.includes(type)
  }
}

/** A number and its decimal text count as the same, and so do null and nothing. */
function isSameValue(a: unknown, b: unknown): boolean {
  if (typeof a === 'number' || typeof b === 'number') return String(a) === String(b)
  return (a ?? null) === (b ?? null)
}
