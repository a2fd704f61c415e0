import type { HandlerOptions } from '#office/model/lists/handler-list.ts'

/**
 * Whatever can be listened to: the view, the draw plugin, other plugins, page elements and windows. The parameters are
 * `never` so that targets fit whose own methods take certain listeners only.
 */
export interface ListenerTarget {
  addEventListener(name: string, listener: never, options?: never): unknown
  removeEventListener(name: string, listener: never, options?: never): unknown
}

export type Listener = (...args: never[]) => unknown

/**
 * A target of the engine says by this member, which exists for the compiler only, what its listeners look
 * like: a record from event name to function type.
 */
export interface TypedTarget<Listeners extends object> {
  readonly listenerTypes: Listeners
}

/**
 * The handlers of one event, whatever its arguments are. A target keeps all of its events in such terms;
 * its own typed methods see to it that handlers and arguments belong together.
 */
export interface AnySubscription {
  add(handler: never, options?: HandlerOptions): boolean
  remove(handler: never): boolean
  hasHandler(): boolean
  dispatch(...args: never[]): unknown
}

type PageEvents = WindowEventMap & DocumentEventMap & HTMLElementEventMap
type PageListeners = { [Name in keyof PageEvents]: (event: PageEvents[Name]) => void }

export type ListenersOf<Target> =
  Target extends TypedTarget<infer Listeners> ? Listeners : PageListeners
