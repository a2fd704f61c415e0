import type { App, Component, ComponentCustomProperties } from 'vue'
import { isList } from '#common/is-list.ts'
import type { ComponentInstance } from './events/component-instance.ts'

type GlobalProperties = ComponentCustomProperties & Record<string, unknown>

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

/** The name that a component's definition declares, or that of an instance's definition. */
export function getComponentName(component: unknown): string {
  const definition = definitionOf(component)
  if (!hasMembers(definition)) return ''
  // The `name` of a functional component is that of its function, which a build may shorten.
  const isFunctional = typeof definition === 'function'
  return String((isFunctional && definition.componentName) || definition.name || '')
}

function definitionOf(component: unknown): unknown {
  if (!hasMembers(component)) return component
  const internal = component.$
  return hasMembers(internal) && 'type' in internal ? internal.type : component
}

interface Members {
  readonly [name: string]: unknown
}

function hasMembers(value: unknown): value is Members | (Members & (() => unknown)) {
  return (typeof value === 'object' && value !== null) || typeof value === 'function'
}

/** What every component of the app can read from itself by name. */
export function getGlobalProperties(app: App): GlobalProperties | undefined {
  return app.config?.globalProperties
}

/**
 * The global properties of the component's app. Managers may be absent: asked for on the component
 * itself, one that isn't installed makes the framework warn.
 */
export function getAppProperties(component: ComponentInstance): GlobalProperties {
  return component.$.appContext.config.globalProperties
}
