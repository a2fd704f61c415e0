import type { Message } from '../../model/workbook/message.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import { type CommandRecord, createCompoundCommand } from '../commands/command-record.ts'
import type { SelectionSnapshot } from '../undo/action.ts'
import type {
  CommandTask,
  DoneOptions,
  EditingGrid,
  Transport,
  UndoHistory,
  WorkbookActionOptions,
} from './action-options.ts'
import { askServer } from './ask-server.ts'
import { EditContext, type EditingUIBridge } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand, Refusal } from './refusal.ts'

/** What an edit says about how it runs. */
export interface RunOptions {
  /** for the interface, once it is done */
  readonly done?: DoneOptions
  /** What an undo selects, if not what is selected now. */
  readonly selections?: SelectionSnapshot
}

/** Runs the records of each edit as one, and has the history keep what was selected before. */
export class EditRunner {
  readonly dataBridge: EditingDataBridge
  readonly uiBridge: EditingUIBridge
  readonly undoRedo: UndoHistory | null
  readonly transport: Transport | null
  /** The grid on the page; apps know it by this name. */
  hot: EditingGrid | null = null
  protected readonly context: EditContext

  constructor({ dataBridge, uiBridge, undoRedo, transport }: WorkbookActionOptions) {
    this.dataBridge = dataBridge
    this.uiBridge = uiBridge
    this.undoRedo = undoRedo ?? null
    this.transport = transport ?? null
    this.context = new EditContext(dataBridge, uiBridge)
  }

  bindHot(grid: EditingGrid): this {
    this.hot = grid
    return this
  }

  getUIBridge(): EditingUIBridge {
    return this.uiBridge
  }

  /** Runs what `build` gives, unless that refuses. */
  protected run(
    build: (context: EditContext) => Records | Promise<Records>,
    options?: RunOptions,
  ): Promise<boolean> {
    return this.whenWhole(() => this.#runBuilt(build, options))
  }

  /** As `run`, also while the rest of the workbook is still loading. */
  protected runAtOnce(
    build: (context: EditContext) => Records | Promise<Records>,
  ): Promise<boolean> {
    return this.whileAllowed(() => this.#runBuilt(build))
  }

  async #runBuilt(
    build: (context: EditContext) => Records | Promise<Records>,
    options: RunOptions = {},
  ): Promise<boolean> {
    const before = options.selections ?? this._getUserSelections()
    await this.execCompound(() => build(this.context), before)
    return this.done(options.done)
  }

  /** Waits for a workbook that is still loading, and for a cell in which somebody types: the edit may concern it. */
  protected async whenWhole<Result>(run: () => Promise<Result>): Promise<Result | false> {
    const typing = this.hot?.finishTyping?.()
    if (typing) await typing
    const loading = this.dataBridge.untilWhole()
    if (loading) await loading
    return this.whileAllowed(run)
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

  /**
   * Ends a refused edit by a failure for the caller, which apps know as a plain record. Who overrides this may tell
   * the person instead, and give false.
   */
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
    return askServer(transport, request)
  }
}
