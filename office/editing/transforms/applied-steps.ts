import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { CustomMap } from '#office/model/maps/custom-map.ts'
import type { MappedRange, MapResult } from '#office/model/maps/map-result.ts'
import {
  intersectThroughMaps,
  mapRangeThroughMaps,
  mapResultThroughMaps,
  mapThroughMaps,
} from '#office/model/maps/map-through.ts'
import type { Mappable, MappingOptions } from '#office/model/maps/mappable.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import {
  type AnySelection,
  EditorStateBase,
  type SelectOptions,
} from '#office/model/selection/editor-state-base.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { SingleSelection } from '#office/model/selection/single-selection.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { assert } from '#office/model/values/functions.ts'
import type { Step } from '../steps/step.ts'
import type { StepResult, StepSuccess } from '../steps/step-result.ts'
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

interface SavedSelection {
  readonly selection: MultiSelection | null
  readonly stepIndex: number
}

/**
 * The index of the step to map from. Options, which other kinds of `Mappable` take in its place, have no effect here. So other
 * steps are mapped by `toRemapping()`, which also takes along what they hold beside positions.
 */
type StartIndex = number | MappingOptions

/**
 * Steps in a row: each is applied at once and kept with what was before it. A node has one derived state, that of
 * the newest document it is in: whoever throws the steps away and goes on with `baseDoc` calls `restoreBaseState`
 * first.
 *
 * Positions of any earlier state are mapped to the current one, and the selection is taken along when it is next
 * read.
 */
export class AppliedSteps extends EditorStateBase implements Mappable {
  // Five lists of one length: the entries of a step have the same index.
  /** the documents before each step */
  readonly docs: RootNode[] = []
  readonly commentStores: CommentStore[] = []
  readonly steps: Step[] = []
  readonly posMaps: StepMap[] = []
  readonly customMaps: (CustomMap | null)[] = []
  /** how many steps there were when the selection was set */
  #selectionStepIndex = 0
  readonly #savedSelections: SavedSelection[] = []

  constructor(doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null) {
    super(doc, commentStore)
    this.select(selection)
  }

  // Apps know three of the lists by other names, too.

  get comment_stores(): CommentStore[] {
    return this.commentStores
  }

  get maps(): StepMap[] {
    return this.posMaps
  }

  get customs(): (CustomMap | null)[] {
    return this.customMaps
  }

  /** The number of steps. */
  get length(): number {
    return this.steps.length
  }

  // What the lists begin and end with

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

  // Positions

  isMappable(): boolean {
    return this.length > 0
  }

  getPosMaps(): readonly StepMap[] {
    return this.posMaps
  }

  map(pos: number, bias?: number, start?: StartIndex): number {
    return mapThroughMaps(this.posMaps, pos, bias, false, toIndex(start))
  }

  mapResult(pos: number, bias?: number, start?: StartIndex): MapResult {
    return mapResultThroughMaps(this.posMaps, pos, bias, false, toIndex(start))
  }

  mapNode(pos: number, bias?: number, start?: StartIndex): number {
    return mapThroughMaps(this.posMaps, pos, bias, true, toIndex(start))
  }

  mapNodeResult(pos: number, bias?: number, start?: StartIndex): MapResult {
    return mapResultThroughMaps(this.posMaps, pos, bias, true, toIndex(start))
  }

  mapRange(from: number, to: number, start = 0): MappedRange {
    return mapRangeThroughMaps(this.posMaps, from, to, false, start)
  }

  mapNodeRange(from: number, to: number, start = 0): MappedRange {
    return mapRangeThroughMaps(this.posMaps, from, to, true, start)
  }

  intersect(from: number, to: number): boolean {
    return intersectThroughMaps(this.posMaps, from, to)
  }

  invert(): Mapping {
    return this.toRemapping().invert()
  }

  /** Shares the transform's lists: it maps through steps that are added later, too. */
  toRemapping(start = 0): Mapping {
    const mapping = new Mapping()
    mapping.posMaps = this.posMaps
    mapping.customMaps = this.customMaps
    mapping.mapFrom = start
    return mapping
  }
}

function toIndex(start: StartIndex = 0): number {
  return typeof start === 'number' ? start : 0
}
