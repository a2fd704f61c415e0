/*
 * Holds the single changes that can be made to a list in a node's attributes: insert, remove,
 * reorder, modify and set. `AttrPathStep` finds the list and calls `changeList` to apply a step
 * and `invertFields` to undo it. For steps of others, `createIndexMap` tells how entries move,
 * while `getIndexes` and `mapFields` carry a step's own indexes through such moves. Both must list
 * the indexes in the same order.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { CustomMap } from '#office/model/maps/custom-map.ts'
import {
  PositionedClearMap,
  PositionedReplaceMap,
  PositionedShiftMap,
} from '#office/model/maps/positioned-maps.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { AttrPathStep, type List, type MappedIndex, type StepFields } from './attr-path-step.ts'
import type { IndexPath } from './attr-path-walker.ts'

abstract class AttrPathIndexStep extends AttrPathStep {
  readonly index: number

  /**
   * The order of arguments is the one in which `AttrPathStep.fromJSON` passes them on.
   */
  constructor(from: number, to: number, path: IndexPath | null, index: number) {
    super(from, to, path)
    this.index = index
  }

  /**
   * The index stands for an entry, so it is sticky: if another step deletes that entry, this step
   * is dropped.
   */
  protected override getIndexes(): readonly MappedIndex[] {
    return [{ index: this.index, bias: 1, sticky: true }]
  }

  protected override mapFields([index]: readonly number[]): object {
    return { index }
  }
}

abstract class AttrPathIndexValueStep<V = unknown> extends AttrPathIndexStep {
  readonly value: V

  constructor(from: number, to: number, path: IndexPath | null, index: number, value: V) {
    super(from, to, path, index)
    this.value = value
  }
}

export class AttrPathInsertStep extends AttrPathIndexValueStep {
  /** Where the index is beyond the end, entries of null fill the gap. */
  protected override changeList(list?: List): List {
    if (!list) return [this.value]
    // With two entries and index 5, three nulls are added and the value lands at 5.
    const gap = Array.from({ length: Math.max(this.index - list.length, 0) }, () => null)
    return [...list.slice(0, this.index), ...gap, this.value, ...list.slice(this.index)]
  }

  /** Without a list, the entry became its only one, whatever the index. */
  protected override invertFields(list?: List): StepFields {
    return { index: list ? this.index : 0 }
  }

  protected override createIndexMap(): CustomMap {
    return new PositionedReplaceMap(this.from, [this.index, 0, 1])
  }

  /**
   * Here the index is a place between entries, not an entry, so it isn't sticky.
   */
  protected override getIndexes(): readonly MappedIndex[] {
    return [{ index: this.index, bias: 1, sticky: false }]
  }
}

export class AttrPathRemoveStep extends AttrPathIndexStep {
  protected override changeList(list: List = []): List {
    return list.filter((_entry, i) => i !== this.index)
  }

  protected override invertFields(list: List = []): StepFields | null {
    // Asks whether the index is there, not what it holds, because an entry may be null. Without
    // the entry there is nothing to undo.
    return this.index in list ? { index: this.index, value: list[this.index] } : null
  }

  protected override createIndexMap(): CustomMap {
    return new PositionedReplaceMap(this.from, [this.index, 1, 0])
  }
}

/** Moves the entry before the one whose index is `value`. */
export class AttrPathReorderStep extends AttrPathIndexValueStep<number> {
  /** The entry's index after the move; nothing when it stays where it is, or isn't there. */
  #findNewIndex(list: List = []): number | undefined {
    if (!(this.index in list)) return undefined
    // `value` counts in the list as it was before the move. Taking the entry out shifts later ones
    // down by one: in `[a, b, c, d]`, index 0 with value 3 gives new index 2 and `[b, c, a, d]`.
    // Values 0 and 1 would leave `a` where it is.
    const next = Math.min(this.value, list.length)
    const newIndex = next > this.index ? next - 1 : next
    return newIndex === this.index ? undefined : newIndex
  }

  protected override changeList(list?: List): List | undefined {
    const newIndex = this.#findNewIndex(list)
    if (!list || newIndex === undefined) return undefined
    return list.toSpliced(this.index, 1).toSpliced(newIndex, 0, list[this.index])
  }

  protected override invertFields(list?: List): StepFields | null {
    const index = this.#findNewIndex(list)
    if (index === undefined) return null
    // An entry that moved up goes back before the one that followed it, now one further down. From
    // index 3 to 1, the inverse has index 1 and value 4, which is the end of a list of four.
    return { index, value: index < this.index ? this.index + 1 : this.index }
  }

  protected override createIndexMap(): CustomMap {
    return new PositionedShiftMap(this.from, [this.index, 1, this.value])
  }

  protected override getIndexes(): readonly MappedIndex[] {
    // The target is a place, so only the moved entry's own index is sticky.
    return [...super.getIndexes(), { index: this.value, bias: 1, sticky: false }]
  }

  protected override mapFields([index, value]: readonly number[]): object {
    return { index, value }
  }
}

/** Changes some fields of an entry; null removes one. */
export class AttrPathModifyStep extends AttrPathIndexValueStep<AttrValues | null> {
  protected override changeList(): AttrValues {
    // An object keyed by index instead of a list: only this entry changes. No index moves, so
    // there is no index map.
    return { [this.index]: this.value }
  }

  protected override invertFields(list: List | undefined, entrySpec: AttrSpec): StepFields {
    const value = AttrSpec.invertAttr(entrySpec, list?.[this.index], this.value, true)
    return { index: this.index, value }
  }
}

/** Replaces the list; null removes it. */
export class AttrPathSetStep extends AttrPathStep {
  readonly value: List | null

  constructor(from: number, to: number, path: IndexPath | null, value: List | null) {
    super(from, to, path)
    this.value = value
  }

  protected override changeList(): List | null {
    return this.value
  }

  protected override invertFields(list?: List): StepFields {
    // Null stands for a list that wasn't there, so undoing removes it again.
    return { value: list ?? null }
  }

  protected override createIndexMap(): CustomMap {
    return new PositionedClearMap(this.from)
  }

  /**
   * There is no index here, and the inherited method would pass it where the value belongs.
   */
  static override fromJSON(_schema: Schema, json: StepJson): Step {
    const { from, to, path, value } = json
    return this.create(from, to, path, value)
  }
}
