/*
 * Checks the ids of heading elements during a parse and writes a new one into `orlihead` where it
 * is missing or taken. `init` has to come first, as it brings the target document, whose ids are
 * collected once, when the first heading arrives.
 */
import { randomId } from '#common/random-id.ts'
import type { DomParseContext } from '#office/editing/parsing/dom-parse-context.ts'
import type { CustomParser } from '#office/editing/parsing/parse-options.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { headingIdOf, headingLevelOfTag } from './heading.ts'

/** Gives parsed headings ids that the document they go into doesn't have yet. One lives for one parse. */
export class HeadingParser implements CustomParser {
  doc: Node | null = null
  headingIdSet: Set<string> | null = null

  init(_context: DomParseContext, $pos: ResolvedPos | null): void {
    this.doc = $pos?.doc ?? null
  }

  add(element: Element): void {
    if (headingLevelOfTag(element) === undefined) return
    const id = element.getAttribute('orlihead') ?? ''
    const validId = this.ensureValidId(id)
    if (validId !== id) element.setAttribute('orlihead', validId)
  }

  buildIdSet(): Set<string> {
    const ids = new Set<string>()
    this.doc?.descendants(node => {
      const id = node.is('HeadingBlock') ? headingIdOf(node) : undefined
      if (id) ids.add(id)
    })
    return ids
  }

  getIdSet(): Set<string> {
    this.headingIdSet ??= this.buildIdSet()
    return this.headingIdSet
  }

  ensureValidId(id: string): string {
    const ids = this.getIdSet()
    // Ids given out join the set, so of two pasted headings with the same unused id, the first
    // keeps it and the second gets a new one.
    const validId = !id || ids.has(id) ? randomId() : id
    ids.add(validId)
    return validId
  }
}
