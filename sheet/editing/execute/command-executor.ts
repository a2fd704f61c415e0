import { asComputing } from '../../formula/computing.ts'
import { makeWholeChange } from '../../model/plugin/whole-change.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { CommandRecord, PivotCommandName } from '../commands/command-map.ts'
import { cellOperations } from './cell-operations.ts'
import { featureOperations } from './feature-operations.ts'
import { takeCommand } from './operations.ts'
import {
  commentOperations,
  linkOperations,
  nameOperations,
  ruleOperations,
  worksheetOperations,
} from './workbook-operations.ts'

/** A record instead of a set, so that the compiler reports a missing one */
const pivotCommands: Readonly<Record<PivotCommandName, true>> = {
  pivot_compound: true,
  create_pivot_table: true,
  delete_pivot_table: true,
  update_pivot_table: true,
  move_pivot_table: true,
  set_pivot_table_caption: true,
  move_pivot_axis_field: true,
  insert_pivot_data_field: true,
  move_pivot_data_field: true,
  remove_pivot_data_field: true,
  set_pivot_field_attr: true,
  set_pivot_data_field_attr: true,
  set_pivot_field_item_order: true,
  set_pivot_field_item_folded: true,
  set_pivot_field_item_hidden: true,
  set_pivot_field_item_caption: true,
  group_pivot_field_item: true,
  ungroup_pivot_field_item: true,
  set_pivot_field_number_group: true,
  set_pivot_field_datetime_group: true,
}

/**
 * Applies records to a workbook. A record that has nothing to work on, as when its sheet is gone, does nothing. Whoever
 * runs records checks rights, and undoes what an exception has left half done.
 */
export class CommandExecutor {
  readonly workbook: Workbook

  constructor(workbook: Workbook) {
    this.workbook = workbook
  }

  /** Throws once all is done when somebody who listens to the changes has failed. */
  process(record: CommandRecord): void {
    makeWholeChange(() => this.#process(record))
  }

  #process(record: CommandRecord): void {
    asComputing(this.workbook).getFormulaParser().results.distrustStoredResults()
    if (record.cmd !== 'compound') {
      this._processCommand(record)
      return
    }
    for (const action of record.actions) this.#process(action)
  }

  _processCommand(record: CommandRecord): void {
    const isOfWorkbook =
      this._processComment(record) ||
      this._processWorksheet(record) ||
      this._processDefinedName(record) ||
      this._processProtection(record) ||
      this._processExternalLinks(record) ||
      this._processPivotTable(record)
    if (isOfWorkbook || !('id' in record) || !record.id) return
    const sheet = this.workbook.getSheetById(record.id)
    if (!sheet) return
    if (!takeCommand(cellOperations, sheet.controller, record)) {
      takeCommand(featureOperations, sheet.controller, record)
    }
  }

  /** Gives whether the record was for comments. Those below answer alike for their own kinds. */
  _processComment(record: CommandRecord): boolean {
    const { commentController } = this.workbook.getController()
    return takeCommand(commentOperations, commentController, record)
  }

  /** True for all records of worksheets, also for those of later versions, which do nothing. */
  _processWorksheet(record: CommandRecord): boolean {
    if (!record.cmd.startsWith('worksheet.')) return false
    takeCommand(worksheetOperations, this.workbook.getController(), record)
    return true
  }

  _processDefinedName(record: CommandRecord): boolean {
    return takeCommand(nameOperations, this.workbook.getController().nameController, record)
  }

  _processProtection(record: CommandRecord): boolean {
    return takeCommand(ruleOperations, this.workbook.getController().ruleController, record)
  }

  _processExternalLinks(record: CommandRecord): boolean {
    return takeCommand(linkOperations, this.workbook.getController(), record)
  }

  _processPivotTable(record: CommandRecord): boolean {
    if (!Object.hasOwn(pivotCommands, record.cmd)) return false
    this.workbook.getPivotTableManager().execCommand?.(record)
    return true
  }
}
