import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { CustomMap } from '#office/model/maps/custom-map.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection, SelectOptions } from '#office/model/selection/editor-state-base.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { SingleSelection } from '#office/model/selection/single-selection.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { assert } from '#office/model/values/functions.ts'
import type { Step } from '../steps/step.ts'
import type { StepResult, StepSuccess } from '../steps/step-result.ts'
import type { StepOptions } from './step-options.ts'
import { StepRecords } from './step-records.ts'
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

interface SavedSelection {
  readonly selection: MultiSelection | null
  readonly stepIndex: number
}

/**
 * Applies steps, each at once. A node has one derived state, that of the newest document it is in: whoever throws the steps away
 * and goes on with `baseDoc` calls `restoreBaseState` first. The selection is taken along when it is next read.
 */
export class AppliedSteps extends StepRecords {
  /** how many steps there were when the selection was set */
  #selectionStepIndex = 0
  readonly #savedSelections: SavedSelection[] = []

  constructor(doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null) {
    super(doc, commentStore)
    this.select(selection)
  }

  // Selection

  protected override _select(selection: MultiSelection | null, preserveMarks?: boolean): void {
    super._select(selection, preserveMarks)
    this.#selectionStepIndex = this.length
  }

  updateSelection(): void {
    const selection = this.currentSelection
    if (!selection || this.#selectionStepIndex === this.length) return
    const mapped = selection.map(this.doc, this.toRemapping(this.#selectionStepIndex))
    this.select(mapped, true)
  }

  storeSelection(): void {
    this.#savedSelections.push({
      selection: this.currentSelection,
      stepIndex: this.#selectionStepIndex,
    })
  }

  /**
   * Brings back the selection that was saved last. `all`: the first of those that are saved, and forgets the others. False when
   * none is saved.
   */
  restoreSelection(all = false): boolean {
    const saved = all ? this.#savedSelections[0] : this.#savedSelections.pop()
    if (all) this.#savedSelections.length = 0
    if (!saved) return false
    super._select(saved.selection, true)
    this.#selectionStepIndex = saved.stepIndex
    return true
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

  // Steps

  step(step: Step, options?: StepOptions): this {
    const result = this.maybeStep(step, options)
    if (!result.succ) throw new TransformError(result.reason)
    return this
  }

  maybeStep(step: Step, _options?: StepOptions): StepResult {
    return this.addStep(step.prepare(this.doc).step)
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
      // The next step counts positions after this one: they are first taken back through the inverse of this one, too.
      rebasing.mapFrom--
      if (!mapped) continue
      const result = this.maybeStep(discardBase ? mapped : mapped.deepCopy(this.schema))
      if (result.succ) rebasing.push(this.lastPosMap, this.lastCustomMap, rebasing.mapFrom)
      else if (!suppressFailure) throw new TransformError(result.reason)
    }
    return rebasing
  }
}
