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
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { type AnySelection, EditorStateBase } from '#office/model/selection/editor-state-base.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { Step } from '../steps/step.ts'
import type { StepResult } from '../steps/step-result.ts'
import type { StepOptions } from './step-options.ts'

interface SavedSelection {
  readonly selection: MultiSelection | null
  readonly stepIndex: number
}

/** The step to map from. Options, which other things that map take here, count as none. */
type StartIndex = number | MappingOptions

/**
 * A state with the steps that led to it. It maps positions of any earlier state to the current one, and
 * takes its selection along when that is next read.
 */
export abstract class TransformBase extends EditorStateBase implements Mappable {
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

  /** Applies a step or throws a `TransformError` that says why it can't be applied. */
  abstract step(step: Step, options?: StepOptions): this

  /** Applies a step if it can be applied. */
  abstract maybeStep(step: Step, options?: StepOptions): StepResult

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

  /** Takes back the selection that was saved last, or the first of all; false when there is none. */
  restoreSelection(all = false): boolean {
    const saved = all ? this.#savedSelections[0] : this.#savedSelections.pop()
    if (all) this.#savedSelections.length = 0
    if (!saved) return false
    super._select(saved.selection, true)
    this.#selectionStepIndex = saved.stepIndex
    return true
  }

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
