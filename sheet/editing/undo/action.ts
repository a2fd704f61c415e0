import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { copyPlain } from '../../shared/copy-plain.ts'
import { type CommandRecord, createCompoundCommand } from '../commands/command-record.ts'
import { createPivotCompoundCommand } from '../commands/pivot-commands.ts'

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

/** Several actions that are undone as one */
class ActionList extends Action {
  readonly #actions: readonly Action[]
  readonly #join: (records: readonly CommandRecord[]) => CommandRecord

  constructor(
    actions: readonly Action[],
    join: (records: readonly CommandRecord[]) => CommandRecord,
    needLockUI: boolean,
  ) {
    super({ needInstance: actions.some(action => action.needInstance), needLockUI })
    this.#actions = actions
    this.#join = join
  }

  /** In the order in which they were done */
  iterateActions(): IterableIterator<Action> {
    return this.#actions.values()
  }

  override getUndoCommand(): CommandRecord {
    return this.#join(this.#actions.toReversed().map(action => action.getUndoCommand()))
  }

  override getRedoCommand(): CommandRecord {
    return this.#join(this.#actions.map(action => action.getRedoCommand()))
  }

  override _toData(): CommandRecord {
    return this.#join(
      this.#actions.filter(action => action.needSync).map(action => action.toData()),
    )
  }

  override dumpArgs(): readonly unknown[] {
    return [this.#actions.map(action => action.serialize())]
  }
}

export class CompoundedAction extends ActionList {
  constructor(actions: readonly Action[]) {
    const needLockUI = actions.some(action => action.needLockUI)
    super(actions, createCompoundCommand, needLockUI)
  }

  static override getName(): string {
    return 'CompoundedAction'
  }
}

export class PivotCompoundAction extends ActionList {
  constructor(actions: readonly Action[]) {
    super(actions, createPivotCompoundCommand, true)
  }

  static override getName(): string {
    return 'PivotCompoundAction'
  }
}

/** How an action's records are made from what it has recorded */
export interface ActionKind<Args extends readonly unknown[]> {
  readonly undo: (...args: Args) => CommandRecord
  readonly redo: (...args: Args) => CommandRecord
  /** The record for others, where that of the redo isn't right for them */
  readonly synced?: (...args: Args) => CommandRecord
  readonly traits?: ActionTraits | ((...args: Args) => ActionTraits)
  /** The arguments are large, and nobody else changes them, so they aren't copied. */
  readonly isFixed?: boolean
  /** Where the history keeps something else than the arguments */
  readonly dump?: (...args: Args) => readonly unknown[]
}

class RecordedAction<Args extends readonly unknown[]> extends Action {
  /** A copy unless `isFixed`, as the workbook goes on changing what it reported. */
  readonly args: Args
  readonly #kind: ActionKind<Args>
  readonly #copy: <Value>(value: Value) => Value

  constructor(kind: ActionKind<Args>, args: Args) {
    super(typeof kind.traits === 'function' ? kind.traits(...args) : kind.traits)
    this.#kind = kind
    this.#copy = kind.isFixed ? value => value : copyPlain
    this.args = this.#copy(args)
  }

  override getUndoCommand(): CommandRecord {
    return this.#copy(this.#kind.undo(...this.args))
  }

  override getRedoCommand(): CommandRecord {
    return this.#copy(this.#kind.redo(...this.args))
  }

  override _toData(): CommandRecord {
    return this.#copy((this.#kind.synced ?? this.#kind.redo)(...this.args))
  }

  override dumpArgs(): readonly unknown[] {
    return this.#kind.dump?.(...this.args) ?? this.args
  }
}

export type ActionClass<Args extends readonly unknown[]> = (new (
  ...args: Args
) => RecordedAction<Args>) & { getName(): string }

/** A class of actions, known to the history by its name */
export function defineAction<Args extends readonly unknown[]>(
  name: string,
  kind: ActionKind<Args>,
): ActionClass<Args> {
  return class extends RecordedAction<Args> {
    constructor(...args: Args) {
      super(kind, args)
    }

    static override getName(): string {
      return name
    }
  }
}

/** As `defineAction`, for a change of one sheet, whose id comes first. */
export function defineSheetAction<Args extends readonly [sheetId: string, ...unknown[]]>(
  name: string,
  kind: ActionKind<Args>,
): ActionClass<Args> {
  return defineAction(name, { traits: { needInstance: true }, ...kind })
}
