import type { App, ComponentCustomProperties } from 'vue'
import type { ComponentInstance } from './events/component-instance.ts'

type GlobalProperties = ComponentCustomProperties & Record<string, unknown>

/** What every component of the app can read from itself by name; nothing where a stand-in for the app has none. */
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
