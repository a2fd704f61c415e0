/*
 * Steps that change attributes, either of one node found by its position or of the document's
 * root. Given values pass through the node type's `settableAttrValues` before they are applied.
 * Inverting reads the old values with `invertAttrs`, so it needs the document from before the
 * step. `changeNode` is separate from the replacement in the document because `joinAttrSteps` also
 * calls it, to change many nodes in one pass.
 */
import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { PositionStep, rootOf, storedPos } from './position-step.ts'
import type { Step, StepJson } from './step.ts'
import { StepResult } from './step-result.ts'
import { UnmappedStep } from './unmapped-step.ts'

/** The attribute that holds the ids of the comments anchored on a node. */
const commentsAttr = 'orlicomment'

/** Changes some attributes of a node; without attributes it resets all that steps may set. */
export class SetNodeAttrsStep extends PositionStep {
  readonly attrs: AttrValues | null

  constructor(pos: number, attrs: AttrValues | null) {
    super(pos)
    this.attrs = attrs
  }

  static override fromJSON(_schema: Schema, json: StepJson): SetNodeAttrsStep {
    return new SetNodeAttrsStep(storedPos(json), (json.attrs ?? null) as AttrValues | null)
  }

  protected override applyAtPos($pos: ResolvedPos, commentStore: CommentStore): RootNode {
    const node = $pos.self!
    const changed = this.changeNode(node, commentStore)
    return rootOf($pos).replace($pos.pos, $pos.pos + node.nodeSize, Slice.from(changed))
  }

  /**
   * The content is passed on untouched, so the node keeps its size, as `changeNodesBetween`
   * requires for joined steps. A reset builds the node anew, so its marks have to be handed over
   * or they would be lost.
   */
  changeNode(node: Node, commentStore: CommentStore): Node {
    const { type, content } = node
    return this.attrs
      ? node.copy(content, type.settableAttrValues(dropUnknownComments(this.attrs, commentStore)))
      : type.create(fixedAttrs(node), content, node.marksRaw)
  }

  protected override invertAtPos({ pos, self }: ResolvedPos): Step {
    const { type, attrs } = self!
    // A reset names no attributes, so its inverse is worked out as if the step had set the
    // settable ones among the type's complete values.
    const changes = this.attrs ?? type.settableAttrValues(type.completeAttrValues())
    // Never null, which would reset the node.
    return new SetNodeAttrsStep(pos, type.invertAttrs(attrs, changes) ?? {})
  }
}

/** What steps can't set stays: undoing couldn't bring it back. */
function fixedAttrs({ type, attrs }: Node): AttrValues {
  // Only an explicit `settable: false` keeps an attribute. One that the type doesn't declare
  // yields undefined here and is dropped.
  return Object.fromEntries(
    Object.entries(attrs).filter(([name]) => own(type.attrs, name)?.settable === false),
  )
}

/**
 * If the store knows `a` but not `b`, the ids `['a', 'b']` become `['a']`; if it knows neither,
 * the attribute becomes null, not an empty list. The given object is never mutated, and comes back
 * itself where nothing has to go.
 */
function dropUnknownComments(attrs: AttrValues, commentStore: CommentStore): AttrValues {
  const ids = own(attrs, commentsAttr)
  if (!Array.isArray(ids) || ids.length === 0) return attrs
  const known = ids.filter(id => commentStore.getCommentById(id))
  if (known.length === ids.length) return attrs
  return { ...attrs, [commentsAttr]: known.length > 0 ? known : null }
}

/** Changes some attributes of the document itself. Unlike with other steps, all errors are the caller's. */
export class SetRootNodeAttrsStep extends UnmappedStep {
  readonly attrs: AttrValues

  constructor(attrs: AttrValues) {
    super()
    this.attrs = attrs
  }

  static override fromJSON(_schema: Schema, json: StepJson): SetRootNodeAttrsStep {
    return new SetRootNodeAttrsStep(json.attrs as AttrValues)
  }

  override apply(doc: RootNode): StepResult {
    return StepResult.ok(doc.replaceRootAttrs(doc.type.settableAttrValues(this.attrs) ?? {}))
  }

  override invert(doc: RootNode): Step {
    return new SetRootNodeAttrsStep(doc.type.invertAttrs(doc.attrs, this.attrs) ?? {})
  }
}

SetNodeAttrsStep.register('setNodeAttrs')
SetRootNodeAttrsStep.register('setRootNodeAttrs')
