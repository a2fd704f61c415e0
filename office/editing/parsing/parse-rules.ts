/*
 * Turns the ways in which a schema's types describe themselves in DOM into flat lists of rules,
 * and tries single rules on elements. `createMatchSpec` gathers the lists from the nodes, marks
 * and attribute marks of a schema. A caller then hands one rule and one element to the match
 * function for that kind of rule, which gives null when the rule doesn't apply. A rule's value is
 * either ready or a function that works it out from the element, and false refuses the match.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkMatcher, MarkType } from '#office/model/marks/mark-type.ts'
import type { Fragment } from '#office/model/nodes/fragment.ts'
import type { NodeMatcher, NodeType, ParsedNode } from '#office/model/schema/node-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { Schema } from '#office/model/schema/schema.ts'

export interface NodeTagRule {
  readonly type: NodeType
  readonly selector: string
  readonly value: NodeMatcher | ParsedNode
}

export interface MarkTagRule {
  readonly type: MarkType
  readonly selector: string
  readonly value: MarkMatcher<[Element, ParseContext]>
}

/** Tried only on elements whose own style has the property. */
export interface MarkStyleRule {
  readonly type: MarkType
  readonly style: string
  readonly value: MarkMatcher<[string, Element, ParseContext]>
}

/** How the types of a schema recognise themselves in DOM, in the order in which they are tried. */
export interface SchemaMatchSpec {
  readonly nodeDomMatches: readonly NodeTagRule[]
  readonly markDomMatches: readonly MarkTagRule[]
  readonly markCssMatches: readonly MarkStyleRule[]
  readonly blockMarkDomMatches: readonly MarkTagRule[]
  readonly blockMarkCssMatches: readonly MarkStyleRule[]
  /** of blocks such as tables, before and after which text needs a paragraph to stand in */
  readonly blockSelector: string
}

/**
 * Rules keep the order of the types in the schema and, within a type, that of its matchers.
 * Reordering either changes which rule is tried first.
 */
export function createMatchSpec(schema: Schema): SchemaMatchSpec {
  const nodeTypes = Object.values(schema.nodes)
  const markTypes = Object.values(schema.marks)
  const attrMarkTypes = Object.values(schema.attr_marks)
  return {
    nodeDomMatches: nodeTypes.flatMap(type => tagRules(type, type.matchDOMTag)),
    markDomMatches: markTypes.flatMap(markTagRules),
    markCssMatches: markTypes.flatMap(markStyleRules),
    blockMarkDomMatches: attrMarkTypes.flatMap(markTagRules),
    blockMarkCssMatches: attrMarkTypes.flatMap(markStyleRules),
    blockSelector: nodeTypes
      .filter(isOtherThanText)
      .flatMap(type => Object.keys(type.matchDOMTag ?? {}))
      .join(', '),
  }
}

/** The basic blocks are the kinds of paragraphs. */
function isOtherThanText({ group }: NodeType): boolean {
  // A type in both `block` and `basic_block` is left out, so that `separateBlocks` doesn't put
  // empty paragraphs around ordinary ones.
  const isBlock = group.includes('block') || group.includes('first_level_block')
  return isBlock && !group.includes('basic_block')
}

function tagRules<Type, Value>(
  type: Type,
  matchers: Readonly<Record<string, Value>> | null | undefined,
): { type: Type; selector: string; value: Value }[] {
  return Object.entries(matchers ?? {}).map(([selector, value]) => ({ type, selector, value }))
}

const markTagRules = (type: MarkType): MarkTagRule[] => tagRules(type, type.matchDOMTag)

function markStyleRules(type: MarkType): MarkStyleRule[] {
  const rules = Object.entries(type.matchDOMStyle ?? {})
  return rules.map(([style, value]) => ({ type, style, value }))
}

/** What an element says it is. With ready content its children aren't parsed. */
export interface MatchedNode {
  readonly type: NodeType
  readonly attrs: AttrValues | null
  readonly content: Fragment | null
}

export function matchNodeRule(
  { type, selector, value }: NodeTagRule,
  element: Element,
  options: ParseContext,
): MatchedNode | null {
  if (!element.matches(selector)) return null
  // A function runs only after the selector has matched, so it can count on the kind of element it
  // gets.
  const parsed = typeof value === 'function' ? value(element, options) : value
  // Only false refuses. Null and undefined still match, and the node then has null for its
  // attributes.
  if (parsed === false) return null
  if (isWithContent(parsed)) return { type, attrs: parsed[0], content: parsed[1] }
  return { type, attrs: parsed ?? null, content: null }
}

/**
 * Attributes alone are a plain object, while ready content comes as a pair of attributes and
 * fragment. Being an array is what tells them apart.
 */
function isWithContent(
  parsed: ParsedNode | null | undefined,
): parsed is readonly [AttrValues, Fragment] {
  return Array.isArray(parsed)
}

export function matchMarkTagRule(
  { type, selector, value }: MarkTagRule,
  element: Element,
  options: ParseContext,
): Mark | null {
  if (!element.matches(selector)) return null
  const attrs = typeof value === 'function' ? value(element, options) : value
  return attrs === false ? null : type.create(attrs)
}

export function matchMarkStyleRule(
  { type, style, value }: MarkStyleRule,
  element: Element,
  options: ParseContext,
): Mark | null {
  // This reads the inline style, not what style sheets add. An element without a `style` property
  // counts as one that lacks the style, and the matcher isn't called for it.
  const css = 'style' in element ? (element as HTMLElement).style.getPropertyValue(style) : ''
  if (!css) return null
  const attrs = typeof value === 'function' ? value(css, element, options) : value
  return attrs === false ? null : type.create(attrs)
}
