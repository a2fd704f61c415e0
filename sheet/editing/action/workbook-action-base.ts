import type { Message } from '../../model/workbook/message.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import * as commandFactory from '../commands/command-factory.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createCompoundCommand } from '../commands/command-record.ts'
import type { Action, SelectionSnapshot } from '../undo/action.ts'
import { RPCAction } from '../undo/workbook-actions.ts'
import { EditContext, type EditingUIBridge } from './edit-context.ts'
import { demand, type Records, Refusal } from './refusal.ts'

export interface UndoHistory {
  /** The latest last */
  readonly doneActions: readonly Action[]
  done(action: Action): void
}

export interface CommandTask {
  readonly action: Action | undefined
  readonly callback?: (first: unknown, isDone: boolean, answer: unknown) => void
}

/** Decides when a command may run where others change the workbook, too. */
export interface Transport {
  reserveLocalCommand(task: () => Promise<CommandTask>): Promise<unknown>
}

export interface EditingGrid {
  serializeSelections(): SelectionSnapshot
  selectRanges(ranges: readonly (readonly [number, number, number, number])[]): void
}

export interface WorkbookActionOptions {
  readonly dataBridge: EditingDataBridge
  readonly uiBridge: EditingUIBridge
  readonly undoRedo?: UndoHistory | null
  readonly transport?: Transport | null
}

export interface DoneOptions {
  readonly resetCopySelection?: boolean
}

/** What was copied can still be pasted. */
export const keepsCopy: DoneOptions = { resetCopySelection: false }

/**
 * The course of every edit: its records are built, which may refuse it; they run as one; what has changed
 * enters the history with what was selected before.
 */
export class WorkbookActionBase {
  readonly dataBridge: EditingDataBridge
  readonly uiBridge: EditingUIBridge
  readonly undoRedo: UndoHistory | null
  readonly transport: Transport | null
  hot: EditingGrid | null = null
  protected readonly context: EditContext

  constructor({ dataBridge, uiBridge, undoRedo, transport }: WorkbookActionOptions) {
    this.dataBridge = dataBridge
    this.uiBridge = uiBridge
    this.undoRedo = undoRedo ?? null
    this.transport = transport ?? null
    this.context = new EditContext(dataBridge, uiBridge)
  }

  bindHot(hot: EditingGrid): this {
    this.hot = hot
    return this
  }

  getUIBridge(): EditingUIBridge {
    return this.uiBridge
  }

  getCommandFactory(): typeof commandFactory {
    return commandFactory
  }

  async checkProtectedWorksheet(id: string, strict = false): Promise<boolean> {
    return this.context.confirmProtection([await this.context.checkSheets([id], strict)])
  }

  _getUserSelections(): SelectionSnapshot | undefined {
    return this.hot?.serializeSelections()
  }

  async execCommand(record: CommandRecord): Promise<unknown> {
    return this.reserveLocalCommand(async () => {
      const action = await this.dataBridge.execCommand(record)
      if (action) this.undoRedo?.done(action)
      return { action }
    })
  }

  async reserveLocalCommand(task: () => Promise<CommandTask>): Promise<unknown> {
    return this.transport ? this.transport.reserveLocalCommand(task) : (await task()).action
  }

  /** Several records are one step for who undoes them. */
  async execCompound(
    build: () => Records | Promise<Records>,
    selections?: SelectionSnapshot,
  ): Promise<void> {
    await this._recordSels(async () => {
      const records = await build()
      const [only] = records
      if (!only) return
      await this.execCommand(records.length === 1 ? only : createCompoundCommand(records))
    }, selections)
  }

  /** The newest action gets what was selected before the step. */
  async _recordSels(step: () => Promise<unknown>, selections?: SelectionSnapshot): Promise<void> {
    const before = this.undoRedo?.doneActions.at(-1)
    const snapshot = selections ?? this._getUserSelections()
    await step()
    const after = this.undoRedo?.doneActions.at(-1)
    if (after && after !== before && snapshot) after.setSelections(snapshot)
  }

  /** Runs what `build` gives, unless that refuses. */
  protected async edit(
    build: (context: EditContext) => Records | Promise<Records>,
    options?: DoneOptions,
    selections?: SelectionSnapshot,
  ): Promise<boolean> {
    return this.whileAllowed(async () => {
      const before = selections ?? this._getUserSelections()
      await this.execCompound(() => build(this.context), before)
      return this.done(options)
    })
  }

  /** As `edit` for one record that has nothing to do with what is selected. */
  protected async editUnselected(
    build: (context: EditContext) => CommandRecord | Promise<CommandRecord>,
    options?: DoneOptions,
  ): Promise<boolean> {
    return this.whileAllowed(async () => {
      await this.execCommand(await build(this.context))
      return this.done(options)
    })
  }

  /** Turns a refusal into a failure that the caller knows. */
  protected async whileAllowed<Result>(run: () => Promise<Result>): Promise<Result | false> {
    try {
      return await run()
    } catch (error) {
      if (error instanceof Refusal) return this.fail(error.reason)
      throw error
    }
  }

  /** The person can't begin anything else meanwhile. */
  protected async lockUIWhile<Result>(run: () => Promise<Result>): Promise<Result> {
    this.uiBridge.onLockUI()
    try {
      return await run()
    } finally {
      this.uiBridge.onReleaseUI()
    }
  }

  async fail(message?: Message): Promise<false> {
    throw message === undefined ? {} : { message }
  }

  async done(options?: DoneOptions): Promise<boolean> {
    this.uiBridge.onActionDone(options)
    await this.dataBridge.forceUpdate()
    return true
  }

  /** The server's answer; without a connection to it there is none. */
  async _rpc<Answer>(request: CommandRecord): Promise<Answer> {
    const { transport } = this
    demand(transport)
    return new Promise<Answer>((resolve, reject) => {
      const callback = (_: unknown, isDone: boolean, answer: unknown) => {
        if (isDone && answer) resolve(answer as Answer)
        else reject(new Error('The server has refused.'))
      }
      void transport
        .reserveLocalCommand(async () => ({ action: new RPCAction(request), callback }))
        .catch(reject)
    })
  }
}
