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
import { EditorStateBase } from '#office/model/selection/editor-state-base.ts'
import type { Step } from '../steps/step.ts'

type StepVisitor = (
  step: Step,
  posMap: StepMap,
  customMap: CustomMap | null,
  index: number,
) => unknown

/**
 * The index of the step to map from. Options, which other kinds of `Mappable` take in its place, have no effect here. So other
 * steps are mapped by `toRemapping()`, which also takes along what they hold beside positions.
 */
type StartIndex = number | MappingOptions

/** Steps in a row, each kept with what was before it. Positions of any earlier state are mapped to the current one. */
export class StepRecords extends EditorStateBase implements Mappable {
  // Five lists of one length: the entries of a step have the same index.
  /** the documents before each step */
  readonly docs: RootNode[] = []
  readonly commentStores: CommentStore[] = []
  readonly steps: Step[] = []
  readonly posMaps: StepMap[] = []
  readonly customMaps: (CustomMap | null)[] = []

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
