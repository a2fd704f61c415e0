/*
 * Creates flush schedulers and watchers for one view and remembers them in a set, so that they can
 * be destroyed singly or all together. The two watch methods tie a watcher to an event of the
 * view: the value selected now is the starting point, and each later event selects again and hands
 * the result to the watcher. The function they return cuts that tie and destroys the watcher.
 */
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { FlushScheduler, type FlushSchedulerConfig } from '../flush/flush-scheduler.ts'
import type { ViewHelper } from '../flush/view-helper.ts'
import { Watcher, type WatcherOptions } from '../flush/watcher.ts'
import type { EditorView } from './editor-view.ts'
import type { ViewEvent, ViewListeners } from './view-events.ts'

/** Makes what helps the plugins of a view, and ends it with the view. */
export class HelperStore {
  readonly #view: EditorView
  readonly helpers = new Set<ViewHelper>()

  constructor(view: EditorView) {
    this.#view = view
  }

  addHelper<Helper extends ViewHelper>(helper: Helper): Helper {
    this.helpers.add(helper)
    return helper
  }

  destroyHelper(helper: ViewHelper): void {
    helper.destroy()
    this.helpers.delete(helper)
  }

  destroyHelpers(): void {
    // Walks a copy, so a helper that changes the set while it is being destroyed does not disturb
    // the loop.
    for (const helper of [...this.helpers]) helper.destroy()
    this.helpers.clear()
  }

  createFlushScheduler(config: FlushSchedulerConfig): FlushScheduler {
    return this.addHelper(new FlushScheduler(this.#view, config))
  }

  createWatcher<Value>(
    value: Value,
    callback: (value: Value, old: Value) => void,
    options?: WatcherOptions,
  ): Watcher<Value> {
    return this.addHelper(new Watcher(this.#view, value, callback, options))
  }

  /** Reports changes of what `select` gives for the state. Gives a function that ends the reports. */
  watchState<Value>(
    select: (this: EditorView, doc: RootNode, commentStore: CommentStore) => Value,
    callback: (this: EditorView, value: Value, old: Value) => void,
    options?: WatcherOptions,
  ): () => void {
    const view = this.#view
    // The value selected now is the `old` of the first report: with 4 now and 5 after a change,
    // the callback gets 5 and 4.
    const watcher = this.createWatcher(
      select.call(view, view.doc, view.commentStore),
      callback.bind(view),
      options,
    )
    // Selects from the state that the event hands over, not from the view's fields.
    return this.#follow(watcher, 'stateChange', (_mapping, doc, commentStore) =>
      watcher.update(select.call(view, doc, commentStore)),
    )
  }

  watchSelection<Value>(
    select: (this: EditorView, selection: MultiSelection | null) => Value,
    callback: (this: EditorView, value: Value, old: Value) => void,
    options?: WatcherOptions,
  ): () => void {
    const view = this.#view
    const value = select.call(view, view.currentSelection)
    const watcher = this.createWatcher(value, callback.bind(view), options)
    return this.#follow(watcher, 'selectionChange', selection =>
      watcher.update(select.call(view, selection)),
    )
  }

  /** Has an event update the watcher. Gives a function that ends both. */
  #follow<Name extends ViewEvent>(
    watcher: ViewHelper,
    event: Name,
    update: ViewListeners[Name],
  ): () => void {
    this.#view.addEventListener(event, update)
    return () => {
      // The listener is found by the same function object that was added. It goes first, so no
      // event reaches a destroyed watcher.
      this.#view.removeEventListener(event, update)
      watcher.destroy()
    }
  }
}
