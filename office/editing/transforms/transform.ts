import '#office/model/selection/selection-kinds.ts'
import '../steps/registered-steps.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MixinBase } from '#office/model/mixins/mixin-base.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { SetNodeAttrsStep, SetRootNodeAttrsStep } from '../steps/attr-steps.ts'
import { fitAroundCells } from '../steps/fit-around-cells.ts'
import { joinAttrSteps, joinMarkSteps } from '../steps/joint-steps.ts'
import { AddMarkStep, RemoveMarkStep } from '../steps/mark-steps.ts'
import { DeleteNodeStep, InsertNodeStep } from '../steps/node-steps.ts'
import { OrderNodeStep } from '../steps/order-node-step.ts'
import { OverwriteStep } from '../steps/overwrite-step.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { AppliedSteps } from './applied-steps.ts'
import type { InstalledOperations } from './installed-operations.ts'
import { findMarkChanges, listChoice, type MarkChoice, type MarksFunction } from './mark-changes.ts'
import type { StepOptions } from './step-options.ts'
import { TransformError } from './transform-error.ts'

/** A change in the making: makes steps of the edits that any document may need, and applies them. */
export class Transform extends (AppliedSteps as typeof AppliedSteps &
  MixinBase<InstalledOperations>) {
  overwrite(root: NodeJson, comments: readonly CommentJson[]): this {
    if (root.type !== 'doc') throw new Error(`Invalid root type: ${root.type}`)
    const node = this.schema.nodeFromJSON(root) as RootNode
    return this.step(new OverwriteStep(node, comments))
  }

  /** null resets all attributes; undefined, as from a forgotten argument, is refused. */
  setNodeAttrs(pos: number, attrs: AttrValues | null | undefined): this {
    const { type } = this.#nodeAt(pos)
    if (attrs === undefined || !AttrSpec.checkAttrs(type.attrs, attrs)) {
      throw new TransformError(`Invalid attrs for node type ${type.name}. ${JSON.stringify(attrs)}`)
    }
    return this.step(new SetNodeAttrsStep(pos, attrs))
  }

  clearNodeAttrs(pos: number): this {
    const { type } = this.#nodeAt(pos)
    const clearable = Object.entries(type.attrs).filter(([, spec]) => spec.clearable)
    if (!type.clearable || clearable.length === 0) return this
    return this.setNodeAttrs(pos, Object.fromEntries(clearable.map(([name]) => [name, null])))
  }

  /** Clears what isn't given. */
  overwriteNodeAttrs(pos: number, attrs: AttrValues): this {
    return this.setNodeAttrs(pos, this.#nodeAt(pos).type.completeAttrValues(attrs))
  }

  setRootNodeAttrs(attrs: AttrValues): this {
    const { type } = this.doc
    if (!attrs || !AttrSpec.checkAttrs(type.attrs, attrs)) {
      throw new RangeError(`Invalid attrs ${JSON.stringify(attrs)} for node type ${type.name}`)
    }
    return this.step(new SetRootNodeAttrsStep(attrs))
  }

  insertNode(pos: number, node: Node, options?: StepOptions): this {
    return this.step(new InsertNodeStep(pos, node), options)
  }

  deleteNode(pos: number): this {
    // Throws where there is no node, before a step is made.
    DeleteNodeStep.resolvePos(this.doc, pos, true)
    return this.step(new DeleteNodeStep(pos))
  }

  orderNode(pos: number, index: number): this {
    const size = this.doc.resolve(pos).self?.nodeSize ?? 0
    return this.step(new OrderNodeStep(pos, pos + size, index))
  }

  /**
   * Splits the `depth` innermost nodes around the position. The second half of the deepest may be of another type,
   * `typeAfter`, and has the values of `attrsAfter` in place of its own then.
   */
  split(pos: number, depth = 1, typeAfter?: NodeType | null, attrsAfter?: AttrValues | null): this {
    const $pos = this.doc.resolve(pos)
    let before = Fragment.empty
    let after = Fragment.empty
    for (let level = $pos.depth; level > $pos.depth - depth; level--) {
      const node = $pos.node(level)
      const isChanged = level === $pos.depth && typeAfter != null
      const type = isChanged ? typeAfter : node.type
      const attrs = isChanged ? { ...node.attrs, ...attrsAfter } : node.attrs
      before = Fragment.from(node.copy(before, node.type.clearBackwardAttrValues()))
      after = Fragment.from(type.create(type.computeCopyableAttrValues(attrs), after))
    }
    return this.step(new ReplaceStep(pos, pos, new Slice(before.append(after), depth, depth)))
  }

  /** Joins the nodes that meet at the position. With `silent`, those that can't be joined stay, and nothing is thrown. */
  join(pos: number, depth = 1, silent = false): this {
    const from = pos - depth
    const to = pos + depth
    if (silent && (from < 0 || to > this.doc.getContentSize())) return this
    // As a structural step, it fails rather than take away any content.
    const step = new ReplaceStep(from, to, Slice.empty, true)
    if (!silent) return this.step(step)
    this.maybeStep(step)
    return this
  }

  /** The step that puts the slice there as well as it fits; null when it can't or nothing changes. Tables keep their shape. */
  getReplaceStep(from: number, to: number, slice?: Slice): ReplaceStep | null {
    const fitted = fitAroundCells(this.doc, from, to, slice)
    if (!fitted || (from === to && fitted.size === 0)) return null
    return new ReplaceStep(from, to, fitted)
  }

  // Marks

  addMarks(from: number, to: number, marks: MarksFunction | MarkChoice): this {
    return this.#changeMarks(from, to, true, marks)
  }

  removeMarks(from: number, to: number, marks: MarksFunction | MarkChoice): this {
    return this.#changeMarks(from, to, false, marks)
  }

  /** The ids of comments stay: they are no formatting. */
  clearMarks(from: number, to: number): this {
    return this.removeMarks(from, to, marks => marks.filter(({ type }) => type.clearable))
  }

  #changeMarks(from: number, to: number, add: boolean, marks: MarksFunction | MarkChoice): this {
    if (typeof marks === 'function') return this.handleMarksBy(from, to, add, marks)
    if (listChoice(marks).length === 0) return this
    return this.handleMarksBy(from, to, add, () => marks)
  }

  handleMarksBy(from: number, to: number, add: boolean, choose: MarksFunction): this {
    if (from === to) return this
    const { removed, updates, added } = findMarkChanges(this.doc, from, to, add, choose)
    // Apps see these steps in this order: removals, blocks, additions, each from the end of the range on.
    const removals = removed.map(run => new RemoveMarkStep(run.from, run.to, run.mark)).reverse()
    for (const step of joinMarkSteps(removals, this.doc)) this.step(step)
    const changes = updates.map(({ pos, attrs }) => new SetNodeAttrsStep(pos, attrs)).reverse()
    for (const step of joinAttrSteps(changes, this.doc, this.commentStore)) this.step(step)
    const additions = added.map(run => new AddMarkStep(run.from, run.to, run.mark)).reverse()
    for (const step of joinMarkSteps(additions, this.doc)) this.step(step)
    return this
  }

  // For apps: a single step each, whatever marks are there. `addMarks` and `removeMarks` make only the steps that are needed.

  _addMark(from: number, to: number, mark: Mark): this {
    return this.step(new AddMarkStep(from, to, mark))
  }

  _removeMark(from: number, to: number, mark: Mark): this {
    return this.step(new RemoveMarkStep(from, to, mark))
  }

  #nodeAt(pos: number): Node {
    const node = this.doc.resolve(pos).self
    if (!node) throw new TransformError(`No node at pos ${pos}.`)
    return node
  }
}
