import type { CommandRecord } from '../editing/commands/command-map.ts'
import type { BridgeEvent } from '../model/workbook/bridge-notifier.ts'

/** What the listeners to each event are called with */
type BridgeEventArgs = {
  /** Also tells whether the command was given here. */
  readonly afterCommand: readonly [record: CommandRecord, isLocal: boolean]
} & Readonly<Record<BridgeEvent, readonly []>>

type EventName = keyof BridgeEventArgs
type Listener<Name extends EventName> = (...args: BridgeEventArgs[Name]) => void

/** Tells apps and the grid of changes, in the order in which they have begun to listen. */
export class BridgeEvents {
  readonly #listeners: { [Name in EventName]?: readonly Listener<Name>[] } = {}

  on<Name extends EventName>(name: Name, listener: Listener<Name>): void {
    this.#set(name, [...this.#get(name), listener])
  }

  off<Name extends EventName>(name: Name, listener: Listener<Name>): void {
    this.#set(
      name,
      this.#get(name).filter(one => one !== listener),
    )
  }

  emit<Name extends EventName>(name: Name, ...args: BridgeEventArgs[Name]): void {
    for (const listener of this.#get(name)) listener(...args)
  }

  #get<Name extends EventName>(name: Name): readonly Listener<Name>[] {
    return this.#listeners[name] ?? []
  }

  #set<Name extends EventName>(name: Name, listeners: readonly Listener<Name>[]): void {
    Object.assign(this.#listeners, { [name]: listeners })
  }
}
