import mitt from 'mitt'
import type { CommandRecord } from '../editing/commands/command-map.ts'
import type { BridgeEvent } from '../model/workbook/bridge-notifier.ts'

type DataBridgeEvents = {
  /** Also tells whether the command was given here. */
  afterCommand: readonly [record: CommandRecord, isLocal: boolean]
} & Record<BridgeEvent, undefined>

/** What every way to a workbook has: a channel to hear of its changes. */
export class DataBridgeBase {
  readonly events = mitt<DataBridgeEvents>()

  notify(event: BridgeEvent): void {
    this.events.emit(event)
  }

  // For a workbook that lives elsewhere, and isn't up to date at once. There is nothing to wait for here.

  async forceUpdate(): Promise<void> {}

  async flushDirty(): Promise<void> {}
}
