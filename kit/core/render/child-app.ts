import { type App, type Component, createApp } from 'vue'

/**
 * The key under which the window manager gives each window a record of its own. The windows that it
 * opens must not inherit that.
 */
export const WINDOW_INJECT_SYMBOL = Symbol('window_mgr_inject')

/** A new app that shares all that the parent app offers its components. The caller mounts it. */
export function createChildApp(
  component: Component,
  props: Record<string, unknown> | null,
  parentApp: App | null | undefined,
): App {
  if (!parentApp) throw new Error('parentApp is required')
  const app = createApp(component, props)
  const { components, directives, mixins, config, provides } = parentApp._context
  const ownProvides: Record<string | symbol, unknown> = Object.assign(Object.create(null), provides)
  delete ownProvides[WINDOW_INJECT_SYMBOL]
  Object.assign(app._context, { components, directives, mixins, config, provides: ownProvides })
  return app
}
