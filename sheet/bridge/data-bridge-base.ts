import type { BridgeEvent } from '../model/workbook/bridge-notifier.ts'
import { BridgeEvents } from './bridge-events.ts'

/** What every way to a workbook has: a channel to hear of its changes. */
export class DataBridgeBase {
  readonly events = new BridgeEvents()

  notify(event: BridgeEvent): void {
    this.events.emit(event)
  }

  // For a workbook that lives elsewhere, and isn't up to date at once. There is nothing to wait for here.

  async forceUpdate(): Promise<void> {}

  async flushDirty(): Promise<void> {}
}
