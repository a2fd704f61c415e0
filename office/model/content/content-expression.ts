import type { AttrValues } from '../attrs/attr-values.ts'
import { type MarkSet, noMarks } from '../marks/mark-set.ts'
import { Fragment } from '../nodes/fragment.ts'
import type { NodeType } from '../schema/node-type.ts'
import { type ContentElement, resolveValue } from './content-element.ts'
import { ContentMatch } from './content-match.ts'
import { parseElements } from './parse-elements.ts'

/** What the nodes of one type may hold: in which order, how many, with which attributes and marks. */
export class ContentExpression {
  readonly nodeType: NodeType
  readonly elements: readonly ContentElement[]
  readonly inlineContent: boolean

  constructor(nodeType: NodeType, elements: readonly ContentElement[], inlineContent: boolean) {
    this.nodeType = nodeType
    this.elements = elements
    this.inlineContent = inlineContent
  }

  /** Every type and group that the text names must exist by now. */
  static parse(nodeType: NodeType, text: string): ContentExpression {
    const elements = parseElements(nodeType, text)
    return new ContentExpression(nodeType, elements, elements[0]?.nodeTypes[0]?.isInline ?? false)
  }

  get isLeaf(): boolean {
    return this.elements.length === 0
  }

  start(attrs: AttrValues): ContentMatch {
    return new ContentMatch(this, attrs, 0, 0)
  }

  matches(attrs: AttrValues, fragment: Fragment, from?: number, to?: number): boolean {
    return this.start(attrs).matchToEnd(fragment, from, to)
  }

  /**
   * The place after the first `index` children, or null when they don't match. With a single element,
   * they aren't checked.
   */
  getMatchAt(
    attrs: AttrValues,
    fragment: Fragment,
    index = fragment.childCount,
  ): ContentMatch | null {
    if (this.elements.length === 1) return new ContentMatch(this, attrs, 0, index)
    return this.start(attrs).matchFragment(fragment, 0, index) || null
  }

  /** Whether the content stays valid with some of its children replaced by others. */
  checkReplace(
    attrs: AttrValues,
    content: Fragment,
    from: number,
    to: number,
    replacement = Fragment.empty,
    start = 0,
    end = replacement.childCount,
  ): boolean {
    const [element, second] = this.elements
    if (element && !second) {
      const count = content.childCount - (to - from) + (end - start)
      if (!this.#allowsCount(element, count, attrs)) return false
      return replacement.content.slice(start, end).every(node => element.matches(node, attrs, this))
    }
    const match = this.getMatchAt(attrs, content, from)?.matchFragment(replacement, start, end)
    return match ? match.matchToEnd(content, to) : false
  }

  checkReplaceWith(
    attrs: AttrValues,
    content: Fragment,
    from: number,
    to: number,
    type: NodeType,
    typeAttrs?: AttrValues | null,
    marks: MarkSet = noMarks,
  ): boolean {
    const [element, second] = this.elements
    if (element && !second) {
      const count = content.childCount - (to - from) + 1
      return (
        this.#allowsCount(element, count, attrs) &&
        element.matchesType(type, typeAttrs, marks, attrs, this)
      )
    }
    const match = this.getMatchAt(attrs, content, from)?.matchType(type, typeAttrs, marks)
    return match ? match.matchToEnd(content, to) : false
  }

  #allowsCount({ min, max }: ContentElement, count: number, attrs: AttrValues): boolean {
    return (
      count >= Number(resolveValue(min, attrs, this.nodeType) ?? 0) &&
      count <= Number(resolveValue(max, attrs, this.nodeType) ?? 0)
    )
  }

  /** Whether nodes of some type may stand in either content, whatever attributes and marks these ask for. */
  compatible(other: ContentExpression): boolean {
    return this.elements.some(element => other.elements.some(match => element.compatible(match)))
  }

  /** The least content that makes a valid node. */
  generateContent(attrs: AttrValues): Fragment | undefined {
    return this.start(attrs).fillBefore(Fragment.empty, true)
  }
}
