import type { App, Component } from 'vue'
import { isList } from '#common/is-list.ts'
import { getComponentName } from './component-name.ts'

/** Components are registered under this prefix and their own name: `Button` as `vButton`. */
export const componentNamePrefix = 'v'

export interface KitPlugin<Options extends unknown[] = unknown[]> {
  install(app: App, ...options: Options): void
}

interface PluginContent {
  components?: Component | readonly (Component | null | undefined)[]
}

/**
 * A plugin that registers the components, then runs `installMore` with what the app's `use` was
 * given. A name that the app already knows stays as it is, so plugins may share components.
 */
export function makePlugin<Options extends unknown[] = []>(
  { components = [] }: PluginContent,
  installMore?: (app: App, ...options: Options) => void,
): KitPlugin<Options> {
  const list = isList(components) ? components : [components]
  return {
    install(app, ...options) {
      for (const component of list) {
        if (!component) continue
        const name = componentNamePrefix + getComponentName(component)
        if (!app.component(name)) app.component(name, component)
      }
      installMore?.(app, ...options)
    },
  }
}
