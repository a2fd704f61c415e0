import type { AttrValues } from '../attrs/attr-values.ts'
import { type MarkSet, noMarks } from '../marks/mark-set.ts'
import type { MarkType } from '../marks/mark-type.ts'
import { Fragment } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeType } from '../schema/node-type.ts'
import { type ContentCount, type ContentElement, resolveValue } from './content-element.ts'
import type { ContentExpression } from './content-expression.ts'
import { findWrapping } from './find-wrapping.ts'

/** A node that may come next, or that may be wrapped around what doesn't fit by itself. */
export interface TypeWithAttrs {
  readonly type: NodeType
  readonly attrs: AttrValues | undefined
}

/** A place inside a content expression: what stands before it is matched. It never changes. */
export class ContentMatch {
  readonly expr: ContentExpression
  /** those of the node that owns the content */
  readonly attrs: AttrValues
  /** of the current element */
  readonly index: number
  /** how many children the current element has taken */
  readonly count: number

  constructor(expr: ContentExpression, attrs: AttrValues, index: number, count: number) {
    this.expr = expr
    this.attrs = attrs
    this.index = index
    this.count = count
  }

  get element(): ContentElement | undefined {
    return this.expr.elements[this.index]
  }

  /** The first element, from the current one on, that can still take a child. */
  get nextElement(): ContentElement | undefined {
    for (const [element, count] of this.#elementsAhead()) {
      if (count < this.#countOf(element.max)) return element
    }
    return undefined
  }

  /** The current element with its count, then the later ones, which have taken nothing. */
  *#elementsAhead(): Generator<readonly [ContentElement, count: number, index: number], void> {
    const { elements } = this.expr
    for (let index = this.index; index < elements.length; index++) {
      yield [elements[index]!, index === this.index ? this.count : 0, index]
    }
  }

  #countOf(count: ContentCount): number {
    return Number(this.resolveValue(count) ?? 0)
  }

  /** Where the element at the index has taken `count` children. */
  move(index: number, count: number): ContentMatch {
    return new ContentMatch(this.expr, this.attrs, index, count)
  }

  resolveValue(value: unknown): unknown {
    return resolveValue(value, this.attrs, this.expr.nodeType)
  }

  matchNode(node: Node): ContentMatch | null {
    return this.matchType(node.type, node.attrs, node.marks)
  }

  matchType(
    type: NodeType,
    attrs?: AttrValues | null,
    marks: MarkSet = noMarks,
  ): ContentMatch | null {
    for (const [element, count, index] of this.#elementsAhead()) {
      const takes =
        count < this.#countOf(element.max) &&
        element.matchesType(type, attrs, marks, this.attrs, this.expr)
      if (takes) return this.move(index, count + 1)
      if (count < this.#countOf(element.min)) return null
    }
    return null
  }

  /**
   * The place after these children; null when something required is missing among them, false when there
   * are too many.
   */
  matchFragment(
    fragment: Fragment,
    from = 0,
    to = fragment.childCount,
  ): ContentMatch | null | false {
    if (from >= to) return this
    let next = from
    for (const [element, taken, index] of this.#elementsAhead()) {
      const max = this.#countOf(element.max)
      let count = taken
      while (count < max && element.matches(fragment.child(next), this.attrs, this.expr)) {
        count++
        next++
        if (next === to) return this.move(index, count)
      }
      if (count < this.#countOf(element.min)) return null
    }
    return false
  }

  matchToEnd(fragment: Fragment, from?: number, to?: number): boolean {
    const match = this.matchFragment(fragment, from, to)
    return match ? match.validEnd() : false
  }

  /** Whether nothing required is left to come. */
  validEnd(): boolean {
    for (const [element, count] of this.#elementsAhead()) {
      if (count < this.#countOf(element.min)) return false
    }
    return true
  }

  /**
   * The nodes that, put here, let the children of `after` follow and, with `toEnd`, complete the content.
   * Nothing when there are none that do.
   */
  fillBefore(after: Fragment, toEnd = false, startIndex = 0): Fragment | undefined {
    const fillers: Node[] = []
    let match: ContentMatch = this
    for (;;) {
      const end = match.matchFragment(after, startIndex)
      if (end && (!toEnd || end.validEnd())) return Fragment.from(fillers)
      const { element } = match
      if (end === false || !element) return undefined
      if (match.count < this.#countOf(element.min)) {
        fillers.push(element.createFiller(this.attrs, this.expr))
        match = match.move(match.index, match.count + 1)
      } else {
        match = match.move(match.index + 1, 0)
      }
    }
  }

  /** The nodes that may come next, without those that need further attributes. */
  possibleContent(): TypeWithAttrs[] {
    const found: TypeWithAttrs[] = []
    for (const [element, count] of this.#elementsAhead()) {
      const attrs = element.constrainedAttrs(this.attrs, this.expr)
      if (count < this.#countOf(element.max)) {
        const types = element.nodeTypes.filter(type => !type.isAttrsRequired(attrs))
        found.push(...types.map(type => ({ type, attrs })))
      }
      if (this.#countOf(element.min) > count) break
    }
    return found
  }

  allowsMark(type: MarkType): boolean {
    return this.element?.allowsMark(type) ?? false
  }

  /** The fewest nodes around a node of the type that make it fit here, the outermost first. */
  findWrapping(type: NodeType, attrs?: AttrValues | null): TypeWithAttrs[] | undefined {
    return findWrapping(this, type, attrs)
  }
}
