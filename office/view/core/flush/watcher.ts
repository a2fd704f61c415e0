import { isEqual } from 'es-toolkit'
import type { EditorView } from '../view/editor-view.ts'
import type { FlushScheduler, FlushTiming } from './flush-scheduler.ts'
import { ViewHelper } from './view-helper.ts'

export interface WatcherOptions {
  /** "immediate" when absent; all others report once, however often the value changed before */
  readonly timing?: 'immediate' | FlushTiming
}

/** Reports the changes of a value. */
export class Watcher<Value> extends ViewHelper {
  #value: Value
  /** as it was last reported */
  #oldValue: Value
  readonly #callback: (value: Value, old: Value) => void
  readonly #scheduler: FlushScheduler | undefined

  constructor(
    view: EditorView,
    value: Value,
    callback: (value: Value, old: Value) => void,
    { timing = 'immediate' }: WatcherOptions = {},
  ) {
    super(view)
    this.#value = value
    this.#oldValue = value
    this.#callback = callback
    if (timing !== 'immediate') {
      const action = { handler: () => this.run(), mode: timing }
      this.#scheduler = view.createFlushScheduler({ actions: { default: action } })
    }
  }

  update(value: Value): void {
    if (this.destroyed || isEqual(value, this.#value)) return
    this.#value = value
    if (this.#scheduler) this.#scheduler.schedule(null)
    else this.run()
  }

  /** Also reports a value that changed and then changed back before its turn: both arguments are equal then. */
  run(): void {
    if (this.destroyed) return
    const old = this.#oldValue
    this.#oldValue = this.#value
    this.#callback(this.#value, old)
  }

  protected override onDestroy(): void {
    this.#scheduler?.destroy()
    super.onDestroy()
  }
}
