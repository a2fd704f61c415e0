import { copyPlain } from '../../shared/copy-plain.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { Action, type ActionTraits } from './action.ts'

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
