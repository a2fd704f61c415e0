import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { CommandRecord } from '../commands/command-record.ts'

/**
 * What the undo history must know of a kind of actions, and what sends them to others. "Others" are, in all files here,
 * the people who have the same workbook open.
 */
export interface ActionTraits {
  /** It changes a sheet, which must still be there when it is undone. */
  readonly needInstance?: boolean
  /** Others are told of it. */
  readonly needSync?: boolean
  /** The interface waits while it is undone. */
  readonly needLockUI?: boolean
  /** Enters the history, and so can be undone. */
  readonly pushToQueue?: boolean
}

/** What the person had selected, as the grid writes it */
export interface SelectionSnapshot {
  readonly ranges: readonly RangeJson[]
  readonly activeIndex: number
  readonly highlight?: { readonly row: number; readonly col: number } | null
}

export interface SerializedAction {
  readonly name: string
  readonly args: readonly unknown[]
}

/** One completed change, with what it takes to undo it, to do it again and to tell others. */
export abstract class Action {
  /** what an undo selects */
  userSels: SelectionSnapshot | null = null
  readonly #traits: ActionTraits

  constructor(traits: ActionTraits = {}) {
    this.#traits = traits
  }

  static getName(): string {
    return 'Action'
  }

  get needInstance(): boolean {
    return this.#traits.needInstance ?? false
  }

  get needSync(): boolean {
    return this.#traits.needSync ?? true
  }

  get needLockUI(): boolean {
    return this.#traits.needLockUI ?? false
  }

  get pushToQueue(): boolean {
    return this.#traits.pushToQueue ?? true
  }

  setSelections(selections: SelectionSnapshot): void {
    this.userSels = selections
  }

  getSelections(): SelectionSnapshot | null {
    return this.userSels
  }

  /** Each call gives a new record, which may be run and changed freely. */
  abstract getUndoCommand(): CommandRecord
  abstract getRedoCommand(): CommandRecord
  abstract dumpArgs(): readonly unknown[]

  /** The record by which others get the same change */
  toData(): CommandRecord {
    return this._toData()
  }

  /** What `toData` gives. Kinds of actions that others do in another way override it. */
  _toData(): CommandRecord {
    return this.getRedoCommand()
  }

  serialize(): SerializedAction {
    const kind = this.constructor as typeof Action
    return { name: kind.getName(), args: this.dumpArgs() }
  }
}
