import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { CommandExecutor } from '../execute/command-executor.ts'
import type { CommandRecord } from './command-record.ts'
import { decodeCommand } from './decode-command.ts'

/** Repeats on a workbook, record by record, what others have done to it since it was saved. */
export function createCommandReplay(workbook: Workbook): (record: FeatureJson) => void {
  const executor = new CommandExecutor(workbook)
  return record => executor.process(decodeCommand(record as FeatureJson & CommandRecord))
}
