import { loadWorkbook } from '../../model/workbook/load-snapshot.ts'
import type { WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createCommandReplay } from '../commands/replay-commands.ts'
import { CommandExecutor } from '../execute/command-executor.ts'
import { PivotTableManager } from '../pivot/pivot-table-manager.ts'
import type { Action } from '../undo/action.ts'
import { ActionAccumulator } from '../undo/action-accumulator.ts'
import { PivotQueries } from './pivot-queries.ts'

/** The door to a workbook that can also be changed. Every change comes in as a record. */
export class EditingDataBridge extends PivotQueries {
  readonly commandExecutor: CommandExecutor
  readonly actionAccumulator: ActionAccumulator

  constructor(workbook: Workbook) {
    super(workbook)
    // Linked workbooks may have changed since they were saved.
    workbook.createCommandReplay = createCommandReplay
    this.commandExecutor = new CommandExecutor(workbook)
    this.actionAccumulator = new ActionAccumulator(workbook)
  }

  syncInit(snapshot: WorkbookSnapshot, options?: { readonly runCalculator?: boolean }): void {
    loadWorkbook(this.getWorkbook(), snapshot, options)
    this.#fillPivotTables()
  }

  override async asyncInit(...args: Parameters<PivotQueries['asyncInit']>) {
    const loading = await super.asyncInit(...args)
    const processDelayInfo = async () => {
      const isChanged = await loading.processDelayInfo()
      return this.#fillPivotTables() || isChanged
    }
    return { ...loading, processDelayInfo }
  }

  /** Gives what has changed, so that it can be undone; nothing where nothing has. */
  async execCommand(record: CommandRecord): Promise<Action | undefined> {
    const action = await this._execCommand(record)
    if (action) this.events.emit('afterCommand', [action.toData(), true])
    return action
  }

  /** What others have done is not this person's to undo. */
  async execRemoteCommand(record: CommandRecord): Promise<void> {
    await this._execRemoteCommand(record)
    this.events.emit('afterCommand', [record, false])
  }

  async _execRemoteCommand(record: CommandRecord): Promise<void> {
    this.commandExecutor.process(record)
  }

  async _execCommand(record: CommandRecord): Promise<Action | undefined> {
    try {
      return this.actionAccumulator.accumulate(() => this.commandExecutor.process(record))
    } catch (error) {
      this.#rollBack()
      throw error
    }
  }

  #fillPivotTables(): boolean {
    const tables = this.getWorkbook().getPivotTableManager()
    return tables instanceof PivotTableManager && tables.fillTables()
  }

  /** Ends at the first change that can't be taken back: those before it may rely on it. */
  #rollBack(): void {
    const done = this.actionAccumulator.getUndoneActions()
    this.actionAccumulator.clear()
    for (const action of done.toReversed()) {
      try {
        this.commandExecutor.process(action.getUndoCommand())
      } catch (error) {
        console.error('A failed command is left half done.', error)
        return
      }
    }
  }
}
