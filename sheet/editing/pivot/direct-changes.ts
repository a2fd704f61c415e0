import type { CommandRecord } from '../commands/command-record.ts'
import * as commands from '../commands/pivot-commands.ts'

/**
 * Each change of a pivot table by its own name, for those who have the manager at hand. The arguments are
 * those of its record. True when it was made. Nobody hears of it who records what can be undone.
 */
export abstract class DirectPivotChanges {
  readonly createPivotTable = this.#direct(commands.createPivotTableCommand)
  readonly updatePivotTable = this.#direct(commands.updatePivotTableCommand)
  readonly deletePivotTable = this.#direct(commands.deletePivotTableCommand)
  readonly movePivotTable = this.#direct(commands.movePivotTableCommand)
  readonly setPivotTableCaption = this.#direct(commands.setPivotTableCaptionCommand)
  readonly movePivotAxisField = this.#direct(commands.movePivotAxisFieldCommand)
  readonly insertPivotDataField = this.#direct(commands.insertPivotDataFieldCommand)
  readonly movePivotDataField = this.#direct(commands.movePivotDataFieldCommand)
  readonly removePivotDataField = this.#direct(commands.removePivotDataFieldCommand)
  readonly setPivotFieldAttr = this.#direct(commands.setPivotFieldAttrCommand)
  readonly setPivotDataFieldAttr = this.#direct(commands.setPivotDataFieldAttrCommand)
  readonly setPivotFieldItemAttr = this.#direct(commands.setPivotFieldItemAttrCommand)
  readonly groupPivotFieldItem = this.#direct(commands.groupPivotFieldItemsCommand)
  readonly ungroupPivotFieldItem = this.#direct(commands.ungroupPivotFieldItemsCommand)
  readonly setPivotFieldNumberGroup = this.#direct(commands.setPivotFieldNumberGroupCommand)
  readonly setPivotFieldDatetimeGroup = this.#direct(commands.setPivotFieldDatetimeGroupCommand)

  /** Runs a record without telling of it. */
  protected abstract runSilently(record: CommandRecord): boolean

  #direct<Args extends readonly unknown[]>(create: (...args: Args) => CommandRecord) {
    return (...args: Args): boolean => this.runSilently(create(...args))
  }
}
