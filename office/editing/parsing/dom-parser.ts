import type { Mark } from '#office/model/marks/mark.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { ListMap } from '#office/schema/lists/list-map.ts'
import { DomParseContext } from './dom-parse-context.ts'
import type { ParsePlace } from './open-nodes.ts'
import type { ParseOptions } from './parse-options.ts'
import {
  createMatchSpec,
  type MarkStyleRule,
  type MarkTagRule,
  type MatchedNode,
  matchMarkStyleRule,
  matchMarkTagRule,
  matchNodeRule,
  type NodeTagRule,
  type SchemaMatchSpec,
} from './parse-rules.ts'

/** Results of the custom parsers, by their names. */
export interface CustomResults {
  /**
   * The lists of the parsed paragraphs that the container at their place doesn't have yet; null for none. Add them with
   * `addListMap` of a transform, or the paragraphs get bullets.
   */
  readonly list?: { readonly listMap: ListMap | null }
  readonly [parser: string]: unknown
}

/** Turns DOM, such as what the clipboard holds, into content of one schema. */
export class DomParser {
  readonly schema: Schema
  readonly schemaMatchSpec: SchemaMatchSpec

  constructor(schema: Schema) {
    this.schema = schema
    this.schemaMatchSpec = createMatchSpec(schema)
  }

  /** A whole node, of the type of `place` or else a document. Changes the given DOM. */
  parse(
    element: Element,
    place?: ParsePlace | null,
    options: ParseOptions = {},
  ): { node: Node; custom: CustomResults } {
    return new DomParseContext(this, place, options).parse(element)
  }

  /**
   * Content to insert at a position, open as far as it can be joined there. Changes the given DOM.
   */
  parseContext(
    element: Element,
    place?: ParsePlace | null,
    options: ParseOptions = {},
  ): { slice: Slice; custom: CustomResults } {
    return new DomParseContext(this, place, options).parseContext(element)
  }

  getBlockSelector(): string {
    return this.schemaMatchSpec.blockSelector
  }

  matchNode(element: Element, options: ParseContext): MatchedNode | null {
    for (const rule of this.schemaMatchSpec.nodeDomMatches) {
      const matched = this.matchNodeDom(rule, element, options)
      if (matched) return matched
    }
    return null
  }

  matchNodeDom(rule: NodeTagRule, element: Element, options: ParseContext): MatchedNode | null {
    return matchNodeRule(rule, element, options)
  }

  matchMarkDom(rule: MarkTagRule, element: Element, options: ParseContext): Mark | null {
    return matchMarkTagRule(rule, element, options)
  }

  matchMarkStyle(rule: MarkStyleRule, element: Element, options: ParseContext): Mark | null {
    return matchMarkStyleRule(rule, element, options)
  }

  /** In the order of the rules; of two marks of one type the later counts. */
  matchMarks(element: Element, options: ParseContext): Mark[] {
    const { markDomMatches, markCssMatches } = this.schemaMatchSpec
    return this.#matchAll(markDomMatches, markCssMatches, element, options)
  }

  /** The same for attribute marks, which format whole blocks. */
  matchBlockMarks(element: Element, options: ParseContext): Mark[] {
    const { blockMarkDomMatches, blockMarkCssMatches } = this.schemaMatchSpec
    return this.#matchAll(blockMarkDomMatches, blockMarkCssMatches, element, options)
  }

  #matchAll(
    tagRules: readonly MarkTagRule[],
    styleRules: readonly MarkStyleRule[],
    element: Element,
    options: ParseContext,
  ): Mark[] {
    return [
      ...tagRules.map(rule => this.matchMarkDom(rule, element, options)),
      ...styleRules.map(rule => this.matchMarkStyle(rule, element, options)),
    ].filter(mark => mark !== null)
  }
}
