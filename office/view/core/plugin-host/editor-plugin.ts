import type { HandlerOptions } from '#office/model/lists/handler-list.ts'
import type { EditorView } from '../view/editor-view.ts'
import type { AnySubscription, Listener, ListenersOf, ListenerTarget } from './listener-target.ts'
import type { PluginName } from './view-plugins.ts'

export interface ListenerOptions extends HandlerOptions {
  /** false: the listener outlives the plugin's `detach` */
  readonly monitor?: boolean
  /** for the draw plugin: which node or mark types to listen for */
  readonly checker?: string | ((type: never) => boolean)
}

interface ListenerIdentity {
  readonly target: ListenerTarget
  readonly name: string
  readonly handler: Listener
  readonly scope: unknown
}

export interface MonitoredListener extends ListenerIdentity {
  /** what the target holds in place of the handler */
  readonly registered: Listener
  readonly options: ListenerOptions | undefined
}

export type PluginSubscriptions = Readonly<Record<string, AnySubscription>>

/**
 * The base of everything that a view does beyond holding its state: drawing, line breaking, pagination, …
 * The constructor may use the plugins before it in the view's list, `bindEvents` all of them. Most take part
 * in the drawing: they bind to the plugin "draw", whose events are those of `DrawListeners`. The smallest
 * line breaker and paginator stand in `pages-and-lines.test.ts`.
 */
export class EditorPlugin<Options extends object = object> {
  static readonly pluginName: string = ''
  /** Plugins of one group stand in for each other: a view has at most one, found by either name. */
  static readonly pluginGroupName: string = ''
  /** the plugins that have to be attached before this one */
  static readonly pluginDependency: readonly PluginName[] = []

  readonly pm: EditorView
  readonly options: Options
  readonly #stoppers: (() => void)[] = []
  readonly #monitored: MonitoredListener[] = []

  constructor(view: EditorView, options: Options) {
    this.pm = view
    this.options = options
  }

  /** The events that the plugin adds to the view: new subscriptions for each view that asks. */
  static get pluginSubscriptions(): PluginSubscriptions | undefined {
    return undefined
  }

  /** What the names of the plugin's CSS classes start with. */
  static get pluginClassPrefix(): string {
    const name = this.pluginGroupName || this.pluginName
    return `orli-o-pm-plugin-${name.replaceAll('_', '-')}-`
  }

  get pluginClassPrefix(): string {
    return (this.constructor as typeof EditorPlugin).pluginClassPrefix
  }

  init(): void {
    this.bindEvents()
  }

  bindEvents(): void {}

  /** Listens until the plugin is detached. The handler is called with the scope as `this`. */
  bindEvent<Target extends ListenerTarget, Name extends keyof ListenersOf<Target> & string>(
    target: Target,
    name: Name,
    handler: ListenersOf<Target>[Name] & Listener,
    scope?: unknown,
    options?: ListenerOptions,
  ): void {
    const identity = { target, name, handler, scope }
    const isMonitored = options?.monitor !== false
    let registered: Listener = handler.bind(scope)
    if (isMonitored && options?.once) {
      registered = (...args) => {
        this.unmonitorEvent(identity)
        return handler.apply(scope, args)
      }
    }
    if (isMonitored) this.monitorEvent({ ...identity, registered, options })
    target.addEventListener(name, registered as never, options as never)
  }

  /** False when the plugin doesn't listen that way. */
  unbindEvent<Target extends ListenerTarget, Name extends keyof ListenersOf<Target> & string>(
    target: Target,
    name: Name,
    handler: ListenersOf<Target>[Name] & Listener,
    scope?: unknown,
  ): boolean {
    const listener = this.unmonitorEvent({ target, name, handler, scope })
    if (!listener) return false
    target.removeEventListener(name, listener.registered as never, listener.options as never)
    return true
  }

  monitorEvent(listener: MonitoredListener): MonitoredListener {
    this.#monitored.push(listener)
    return listener
  }

  unmonitorEvent({
    target,
    name,
    handler,
    scope,
  }: ListenerIdentity): MonitoredListener | undefined {
    const index = this.#monitored.findLastIndex(
      other =>
        other.target === target &&
        other.name === name &&
        other.handler === handler &&
        other.scope === scope,
    )
    return index === -1 ? undefined : this.#monitored.splice(index, 1)[0]
  }

  /** Has the function called when the plugin is detached. */
  monStopper(stop: () => void): void {
    this.#stoppers.push(stop)
  }

  detach(): void {
    for (const stop of this.#stoppers.splice(0)) stop()
    for (const { target, name, registered, options } of this.#monitored.splice(0).reverse()) {
      target.removeEventListener(name, registered as never, options as never)
    }
  }

  destroy(): void {
    this.detach()
  }
}
