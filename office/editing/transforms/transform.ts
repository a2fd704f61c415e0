import '../steps/registered-steps.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { CustomMap } from '#office/model/maps/custom-map.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { MixinBase } from '#office/model/mixins/mixin-base.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { SelectOptions } from '#office/model/selection/editor-state-base.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { SingleSelection } from '#office/model/selection/single-selection.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { assert } from '#office/model/values/functions.ts'
import type { Step } from '../steps/step.ts'
import type { StepResult, StepSuccess } from '../steps/step-result.ts'
import type { InstalledOperations } from './installed-operations.ts'
import { MarkOperations } from './mark-operations.ts'
import type { StepOptions } from './step-options.ts'
import { TransformError } from './transform-error.ts'

export interface TransformSelectOptions extends SelectOptions {
  /** how many steps there were when the given positions counted */
  readonly stateIndex?: number
}

export interface RebaseOptions {
  /** The steps belong to this transform's schema and may be used as they are. */
  readonly discardBase?: boolean
  /** leaves out steps that can't be applied any more */
  readonly suppressFailure?: boolean
}

type StepVisitor = (
  step: Step,
  posMap: StepMap,
  customMap: CustomMap | null,
  index: number,
) => unknown

/**
 * A change in the making: every step is applied at once and kept with what was before it. A node has one
 * derived state, that of the newest document it is in: whoever throws a transform away and goes on with
 * `baseDoc` calls `restoreBaseState` first.
 */
export class Transform extends (MarkOperations as typeof MarkOperations &
  MixinBase<InstalledOperations>) {
  get baseDoc(): RootNode {
    return this.docs[0] ?? this.doc
  }

  get baseCommentStore(): CommentStore {
    return this.commentStores[0] ?? this.commentStore
  }

  get lastDoc(): RootNode | undefined {
    return this.docs.at(-1)
  }

  get lastCommentStore(): CommentStore | undefined {
    return this.commentStores.at(-1)
  }

  get lastStep(): Step | undefined {
    return this.steps.at(-1)
  }

  get lastPosMap(): StepMap | undefined {
    return this.posMaps.at(-1)
  }

  get lastCustomMap(): CustomMap | null | undefined {
    return this.customMaps.at(-1)
  }

  override get selection(): SingleSelection | null {
    this.updateSelection()
    return this.currentRange
  }

  override get multiSelection(): MultiSelection | null {
    this.updateSelection()
    return this.currentSelection
  }

  override selectText(
    anchor?: number | null,
    head?: number | null,
    options: TransformSelectOptions = emptyObject,
  ): this {
    const { stateIndex = this.length } = options
    const toCurrent = (pos?: number | null) => (pos == null ? pos : this.map(pos, 1, stateIndex))
    return super.selectText(toCurrent(anchor), toCurrent(head), options)
  }

  override selectNode(pos: number, options: TransformSelectOptions = emptyObject): this {
    const { stateIndex = this.length } = options
    return super.selectNode(this.mapNode(pos, 1, stateIndex), options)
  }

  /** Whatever the callback selects, the selection is the old one again, where the steps took it. */
  runWithSelectionRecovery<R>(callback: (transform: this) => R): R {
    this.storeSelection()
    try {
      return callback(this)
    } finally {
      this.restoreSelection()
    }
  }

  step(step: Step, options?: StepOptions): this {
    const result = this.maybeStep(step, options)
    if (!result.succ) throw new TransformError(result.reason)
    return this
  }

  maybeStep(step: Step, _options?: StepOptions): StepResult {
    return this.addStep(step.prepare().step)
  }

  /** Applies a prepared step. A failure changes nothing. */
  addStep(step: Step): StepResult {
    const result = step.apply(this.doc, this.commentStore)
    if (!result.succ) return result
    result.commentStore ??= this.commentStore
    this.saveStepResult(step, result)
    return result
  }

  saveStepResult(step: Step, result: StepSuccess): void {
    const { doc } = this
    this.docs.push(doc)
    this.commentStores.push(this.commentStore)
    this.steps.push(step)
    this.posMaps.push(step.posMap(doc))
    this.customMaps.push(step.customMap(doc))
    this.doc = result.doc
    this.commentStore = result.commentStore ?? this.commentStore
    this.clearActiveMarks()
  }

  /**
   * Applies steps that were made elsewhere from the state at which this transform began, or one that
   * `mapping` leads here from. The result maps positions of their final state to this one's.
   */
  cherryPick(
    steps: readonly Step[],
    posMaps: readonly (StepMap | null)[],
    customMaps: readonly (CustomMap | null)[],
    mapping: Mapping = Mapping.empty,
    { discardBase = false, suppressFailure = false }: RebaseOptions = emptyObject,
  ): Mapping {
    assert(
      steps.length === posMaps.length && steps.length === customMaps.length,
      `In rebasing, the length of given steps (${steps.length}), posMaps (${posMaps.length}), customMaps (${customMaps.length}) must be same.`,
    )
    const inverses = new Mapping(
      posMaps.map(map => map?.invert() ?? ReplacePosMap.empty).reverse(),
      customMaps.map(map => map?.invert() ?? null).reverse(),
    )
    const rebasing = inverses.append(mapping, this)
    rebasing.mapFrom = steps.length
    for (const step of steps) {
      const mapped = step.map(rebasing)
      // From now on positions count after this step, so its inverse has to take them back.
      rebasing.mapFrom--
      if (!mapped) continue
      const result = this.maybeStep(discardBase ? mapped : mapped.deepCopy(this.schema))
      if (result.succ) rebasing.push(this.lastPosMap, this.lastCustomMap, rebasing.mapFrom)
      else if (!suppressFailure) throw new TransformError(result.reason)
    }
    return rebasing
  }

  /** Gives nodes that `baseDoc` shares with later documents back the state that they have in it. */
  restoreBaseState(): void {
    // Each document knows only what the step after it has changed.
    for (const doc of this.docs.toReversed()) doc.maybeUpdateState({ partialUpdate: true })
  }

  hasDoneReplace(): boolean {
    return this.steps.some(step => step.is('replace') || step.is('replaceAround'))
  }

  toMapping(from?: number, to?: number): Mapping {
    return new Mapping(this.posMaps.slice(from, to), this.customMaps.slice(from, to))
  }

  /** A result of true ends the walk. */
  forEach(visit: StepVisitor, receiver?: unknown): void {
    for (const [i, step] of this.steps.entries()) {
      if (visit.call(receiver, step, this.posMaps[i]!, this.customMaps[i]!, i) === true) return
    }
  }
}
