import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { HandlerOptions } from '#office/model/lists/handler-list.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { EditorStateBase } from '#office/model/selection/editor-state-base.ts'
import type { EditorPlugin } from '../plugin-host/editor-plugin.ts'
import type { AnySubscription, TypedTarget } from '../plugin-host/listener-target.ts'
import type { PluginName, ViewPlugins } from '../plugin-host/view-plugins.ts'
import { createEventTable, type ViewEvent, type ViewListeners } from './view-events.ts'

/** The state of a view with the events and plugins through which everybody talks to it. */
export abstract class EventView extends EditorStateBase implements TypedTarget<ViewListeners> {
  declare readonly listenerTypes: ViewListeners
  readonly on = createEventTable()
  /** by name and, where it has one, by the name of its group, in the order in which they were attached */
  readonly plugin: Record<string, EditorPlugin | undefined> = Object.create(null)

  /** Without a selection: that comes once the fields are there. */
  constructor(doc: RootNode, commentStore: CommentStore) {
    super(doc, commentStore)
  }

  getEventSubscription(name: string, required: true): AnySubscription
  getEventSubscription(name: string, required?: boolean): AnySubscription | undefined
  getEventSubscription(name: string, required = false): AnySubscription | undefined {
    const subscription = this.on[name]
    if (!subscription && required) throw new Error(`There is no subscription named \`${name}\`.`)
    return subscription
  }

  hasEventListener(name: ViewEvent): boolean {
    return this.getEventSubscription(name)?.hasHandler() ?? false
  }

  addEventListener<Name extends ViewEvent>(
    name: Name,
    handler: ViewListeners[Name],
    options?: HandlerOptions,
  ): void {
    this.getEventSubscription(name, true).add(handler as never, options)
  }

  removeEventListener<Name extends ViewEvent>(name: Name, handler: ViewListeners[Name]): void {
    this.getEventSubscription(name, true).remove(handler as never)
  }

  /** Gives what the event's kind makes of the answers; nothing for most. */
  dispatchEvent<Name extends ViewEvent>(
    name: Name,
    ...args: Parameters<ViewListeners[Name]>
  ): ReturnType<ViewListeners[Name]> {
    const subscription = this.getEventSubscription(name, true)
    return subscription.dispatch(...(args as never[])) as ReturnType<ViewListeners[Name]>
  }

  /** By its name or that of its group. */
  getPlugin<Name extends PluginName>(name: Name): ViewPlugins[Name] | undefined {
    return this.plugin[name] as ViewPlugins[Name] | undefined
  }
}
