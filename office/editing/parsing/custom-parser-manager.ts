/*
 * Keeps the hooks of custom parsers under their names and runs them for one `DomParseContext`.
 * That context calls `init` at the end of its constructor, `add` and `remove` around an element's
 * content, then `finish`, and `finishCustom` last. The hooks are optional, and a parser without
 * one is passed over.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import type { DomParseContext } from './dom-parse-context.ts'
import type { CustomParser, ParseOptions } from './parse-options.ts'

/** The custom parsers of one parse, called in their order. */
export class CustomParserManager {
  readonly #parsers: ReadonlyMap<string, CustomParser>

  constructor(parsers: Readonly<Record<string, CustomParser | null>>) {
    // A null entry is dropped, so null under the name of one of the schema's parsers turns that
    // one off for a parse.
    this.#parsers = new Map(
      Object.entries(parsers).flatMap(([name, parser]) => (parser ? [[name, parser]] : [])),
    )
  }

  getParsersList(): CustomParser[] {
    return [...this.#parsers.values()]
  }

  getParser(name: string): CustomParser | null {
    return this.#parsers.get(name) ?? null
  }

  init(
    context: DomParseContext,
    $pos: ResolvedPos | null,
    options: ParseOptions['parserOptions'] = emptyObject,
  ): void {
    for (const [name, parser] of this.#parsers) parser.init?.(context, $pos, options[name] ?? {})
  }

  add(element: Element, context: DomParseContext): void {
    for (const parser of this.#parsers.values()) parser.add?.(element, context)
  }

  remove(element: Element, context: DomParseContext): void {
    for (const parser of this.#parsers.values()) parser.remove?.(element, context)
  }

  finish(node: Node, sliceFrom: number, context: DomParseContext): Node {
    let finished = node
    for (const parser of this.#parsers.values()) {
      // Gets the node that the parser before returned. Null or undefined leaves it as it is.
      finished = parser.finish?.(finished, sliceFrom, context) ?? finished
    }
    return finished
  }

  finishCustom(context: DomParseContext): Record<string, unknown> {
    const results: Record<string, unknown> = {}
    for (const [name, parser] of this.#parsers) {
      // Without this hook a parser has no entry in the results, not even an undefined one.
      if (parser.finishCustom) results[name] = parser.finishCustom(context)
    }
    return results
  }
}
