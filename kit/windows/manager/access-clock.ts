import type { ManagedWindow, WindowRecord } from './managed-window.ts'

/** Notes when windows are used, which says what lies on top. */
export class AccessClock {
  #last = 0

  /** The time in ms. Two accesses in one ms keep their order. */
  now(): number {
    this.#last = Math.max(Date.now(), this.#last + 1)
    return this.#last
  }

  /** Raises the windows below a modal one with it, down to the first that isn't modal. */
  stamp(record: WindowRecord, records: ReadonlyMap<string, WindowRecord>): void {
    const now = this.now()
    record.lastClick = now
    let current: WindowRecord | undefined = record
    while (current) {
      current.lastAccess = now
      const window: ManagedWindow = current.component
      const below = window.isModalized?.() === false ? undefined : window.owner
      current = below ? records.get(below.id) : undefined
    }
  }
}
