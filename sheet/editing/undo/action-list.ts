import { type CommandRecord, createCompoundCommand } from '../commands/command-record.ts'
import { createPivotCompoundCommand } from '../commands/pivot-commands.ts'
import { Action } from './action.ts'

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
