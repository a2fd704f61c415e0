import { getDocument } from '../dom/documents.ts'
import type { Fragment } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import type { Schema } from '../schema/schema.ts'
import { DomRenderPass, type RenderSequence } from './dom-render-pass.ts'
import type { RenderPassOptions, StopThreshold } from './render-pass-options.ts'
import type { RenderContainer } from './render-spec.ts'
import { createStopChecker, type StopChecker } from './stop-checker.ts'

/** A drawing in slices: each `next` draws up to the next pause. */
export type RenderTask = Generator<void, void>

/** Draws the content of one schema, at once or in slices. */
export class DomRenderer {
  readonly schema: Schema

  constructor(schema: Schema) {
    this.schema = schema
  }

  *getFragmentGenerator(
    fragment: Fragment,
    container: RenderContainer,
    options: RenderPassOptions = {},
  ): RenderTask {
    const records = DomRenderPass.renderFragment(fragment, container, options)
    // The first records are those of the children, one each.
    for (let i = 0; i < fragment.childCount; i++) {
      records.next()
      if (options.progressiveRenderContent) yield
    }
    if (!options.progressiveRenderContent) yield
    yield* this.handleProgressiveGenerator(records, options)
  }

  *getNodeGenerator(
    node: Node,
    container: RenderContainer,
    options: RenderPassOptions = {},
  ): RenderTask {
    const records = DomRenderPass.renderNode(node, container, options)
    records.next()
    yield
    yield* this.handleProgressiveGenerator(records, options)
  }

  /** Draws the rest, with pauses where the threshold of the options asks for them. */
  *handleProgressiveGenerator(records: RenderSequence, options: RenderPassOptions): RenderTask {
    const isDue = this.ensureProgressiveStopChecker(options.progressiveStopThreshold)
    for (const record of records) if (isDue(record)) yield
  }

  /** Tells after which records to pause. A new one each time, as it counts from its making. */
  ensureProgressiveStopChecker(threshold?: StopThreshold | null): StopChecker {
    return createStopChecker(threshold)
  }

  renderFragment(fragment: Fragment, options: RenderPassOptions = {}): DocumentFragment {
    const container = getDocument(options).createDocumentFragment()
    finish(DomRenderPass.renderFragment(fragment, container, options))
    return container
  }

  renderNode(node: Node, options: RenderPassOptions = {}): DocumentFragment {
    const container = getDocument(options).createDocumentFragment()
    finish(DomRenderPass.renderNode(node, container, options))
    return container
  }
}

function finish(records: RenderSequence): void {
  while (!records.next().done);
}
