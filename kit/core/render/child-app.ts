import { type App, type Component, createApp } from 'vue'

/** The key of what the window manager keeps for each window: a window never hands on its own. */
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
