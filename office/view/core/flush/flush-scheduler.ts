import type { EditorView } from '../view/editor-view.ts'
import type { TickMode } from './flush-ticks.ts'
import { getPresetMerger, type Merger, type PresetMergerName } from './preset-mergers.ts'
import { ViewHelper } from './view-helper.ts'

/** Inside the next flush, or once the next tick of a mode has come. */
export type FlushTiming = 'flush_sync' | TickMode

export interface FlushAction {
  /** gets all that was scheduled since it last ran, merged */
  handler(data: unknown): unknown
  /** new data replaces pending data when absent */
  readonly merger?: Merger | PresetMergerName
  /** "flush_sync" when absent */
  readonly mode?: FlushTiming
}

export interface FlushSchedulerConfig {
  readonly actions: Readonly<Record<string, FlushAction>>
}

interface ActionItem {
  readonly handler: FlushAction['handler']
  readonly merger: Merger | undefined
  readonly mode: FlushTiming
  /** boxed, because any value may be pending */
  pending: { value: unknown } | undefined
}

/** Collects data for named actions and runs each action once per flush or tick. */
export class FlushScheduler extends ViewHelper {
  readonly #actions = new Map<string, ActionItem>()

  static getPresetMerger = getPresetMerger

  constructor(view: EditorView, { actions }: FlushSchedulerConfig) {
    super(view)
    for (const [name, action] of Object.entries(actions)) {
      const { merger, mode = 'flush_sync' } = action
      this.#actions.set(name, {
        handler: data => action.handler(data),
        merger: typeof merger === 'string' ? getPresetMerger(merger) : merger,
        mode,
        pending: undefined,
      })
    }
  }

  getActionItem(name: string): ActionItem | undefined {
    return this.#actions.get(name)
  }

  /** With a single argument, that is the data of the action "default". */
  schedule(...args: readonly [data: unknown] | readonly [name: string, data: unknown]): void {
    if (this.destroyed) return
    const [name, data] = args.length === 1 ? ['default', args[0]] : args
    const item = this.getActionItem(name)
    if (!item) throw new RangeError(`There is no action named ${name}.`)
    if (item.pending) {
      item.pending.value = this.mergeData(item, data)
      // The flush that it waits for may have failed.
      if (item.mode === 'flush_sync') this.pm.ensureFlush()
      return
    }
    item.pending = { value: this.mergeData(item, data) }
    this.#arrange(item)
  }

  #arrange(item: ActionItem): void {
    const handle = () => this.handleData(item)
    if (item.mode === 'flush_sync') {
      // Without `once`, which would drop it uncalled in a flush in which a listener before it fails.
      const handleOnce = () => {
        this.pm.removeEventListener('flush', handleOnce)
        handle()
      }
      this.pm.addEventListener('flush', handleOnce)
      this.pm.ensureFlush()
      return
    }
    // What was collected is handled even when the flush failed: it isn't asked for again.
    this.pm.nextTick({ mode: item.mode }).then(handle, handle)
  }

  handleData(item: ActionItem): void {
    const { pending } = item
    if (this.destroyed || !pending) return
    item.pending = undefined
    item.handler(pending.value)
  }

  mergeData({ merger, pending }: ActionItem, data: unknown): unknown {
    return merger ? merger(data as never, pending?.value as never) : data
  }
}
