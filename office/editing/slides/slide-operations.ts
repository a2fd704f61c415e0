// Registers the steps of older presentations.
import './legacy-slide-steps.ts'
// Registers how changes of the objects on slides are suggested.
import './floating-suggestion-handler.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { mixinClassMembers } from '#office/model/mixins/mixin.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { OrderNodeStep } from '../steps/order-node-step.ts'
import type { StepOptions } from '../transforms/step-options.ts'
import { Transform } from '../transforms/transform.ts'
import type { IndexPath } from './attr-path-walker.ts'
import { GroupFloatingStep, UngroupFloatingStep } from './group-floating-step.ts'
import { DeleteFloatingStep, InsertFloatingStep } from './insert-delete-floating-steps.ts'
import {
  InsertSlideAnimationStep,
  ModifySlideAnimationStep,
  RemoveSlideAnimationStep,
  ReorderSlideAnimationStep,
  SetSlideAnimationStep,
} from './slide-animation-steps.ts'
import { TransformFloatingStep } from './transform-floating-step.ts'

type Path = IndexPath | null

interface SlideOperations {
  /** `trans` counts from the group around the object. */
  transformFloating(pos: number, trans: Partial<TransformRecord>): this
  groupFloating(positions: readonly number[]): this
  ungroupFloating(pos: number): this
  /** `trans` counts from the slide, also in a group; without one the node's own place does. */
  insertFloating(
    pos: number,
    node: Node,
    trans?: TransformRecord | null,
    options?: StepOptions,
  ): this
  /** In any order: all positions are those of the current document. */
  deleteFloating(positions: readonly number[]): this
  /** A single one */
  _deleteFloating(pos: number): this

  // Each `pos` is that of a slide.
  insertSlideAnimation(pos: number, path: Path, index: number, value: AttrValues): this
  removeSlideAnimation(pos: number, path: Path, index: number): this
  /** Moves the effect before the one at the target. */
  reorderSlideAnimation(pos: number, path: Path, index: number, target: number): this
  modifySlideAnimation(pos: number, path: Path, index: number, value: AttrValues): this
  setSlideAnimation(pos: number, path: Path, value: readonly AttrValues[] | null): this
}

declare module '../transforms/installed-operations.ts' {
  interface InstalledOperations extends SlideOperations {}
}

mixinClassMembers<Transform, SlideOperations>(Transform, {
  transformFloating(pos, trans) {
    const end = endOfObject(this, pos)
    return this.step(new TransformFloatingStep(pos, end, trans))
  },
  groupFloating(positions) {
    for (const pos of positions) {
      endOfObject(this, pos)
      const node = this.doc.nodeAt(pos)!
      if (!node.is('FloatingObject') || !node.type.groupable) {
        throw new RangeError('No groupable node at given position')
      }
    }
    const slides = new Set(positions.map(pos => this.doc.resolve(pos).findPos('AbstractSlide')))
    if (slides.size > 1) throw new RangeError('Objects of several slides can not be grouped')
    const gathered = gatherObjects(this, positions)
    const ends = gathered.map(pos => endOfObject(this, pos))
    const group = this.schema.nodeType('object_group').create()
    return this.step(new GroupFloatingStep(gathered, ends, group))
  },
  ungroupFloating(pos) {
    const end = endOfObject(this, pos)
    if (!this.doc.nodeAt(pos)!.is('ObjectGroup')) {
      throw new RangeError('No object group at given position')
    }
    return this.step(new UngroupFloatingStep(pos, end))
  },
  insertFloating(pos, node, trans, options) {
    const place = trans ?? (node.attrs.transform as TransformRecord | undefined)
    return this.step(new InsertFloatingStep(pos, place, node), options)
  },
  deleteFloating(positions) {
    const start = this.length
    // From the last on. A deletion may also move what is left of a group.
    for (const pos of [...positions].sort((a, b) => b - a)) {
      this._deleteFloating(this.mapNode(pos, 1, start))
    }
    return this
  },
  _deleteFloating(pos) {
    const end = endOfObject(this, pos)
    return this.step(new DeleteFloatingStep(pos, end))
  },

  insertSlideAnimation(pos, path, index, value) {
    const end = endOfSlide(this, pos)
    return this.step(new InsertSlideAnimationStep(pos, end, path, index, value))
  },
  removeSlideAnimation(pos, path, index) {
    const end = endOfSlide(this, pos)
    return this.step(new RemoveSlideAnimationStep(pos, end, path, index))
  },
  reorderSlideAnimation(pos, path, index, target) {
    const end = endOfSlide(this, pos)
    return this.step(new ReorderSlideAnimationStep(pos, end, path, index, target))
  },
  modifySlideAnimation(pos, path, index, value) {
    const end = endOfSlide(this, pos)
    return this.step(new ModifySlideAnimationStep(pos, end, path, index, value))
  },
  setSlideAnimation(pos, path, value) {
    const end = endOfSlide(this, pos)
    return this.step(new SetSlideAnimationStep(pos, end, path, value))
  },
})

/**
 * Moves the objects up to the last of them, whose place the group takes. Undoing the grouping alone would
 * leave them there, above what was between them.
 */
function gatherObjects(transform: Transform, positions: readonly number[]): readonly number[] {
  // The step refuses what is named twice.
  if (new Set(positions).size < positions.length) return positions
  const start = transform.length
  const current = (pos: number) => transform.mapNode(pos, 1, start)
  const members = positions
    .filter(pos => !transform.doc.resolve(pos).parent.is('ObjectGroup'))
    .sort((a, b) => a - b)
  const last = members.pop()
  // Objects that are there already get a step, too: others may put something between before the steps reach them.
  for (const pos of members) {
    const from = current(pos)
    // The index is left to the step, which works it out from the position of `last` (`doPrepare`).
    transform.step(new OrderNodeStep(from, endOfObject(transform, from), 0, current(last!)))
  }
  return positions.map(current)
}

function endOfObject({ doc }: Transform, pos: number): number {
  const node = doc.resolve(pos).self
  if (!node?.is('FloatingObject')) throw new RangeError('No floating object at given position')
  return pos + node.nodeSize
}

function endOfSlide({ doc }: Transform, pos: number): number {
  const node = doc.resolve(pos).self
  if (!node?.is('AbstractSlide')) throw new RangeError('No slide at given position')
  return pos + node.nodeSize
}
