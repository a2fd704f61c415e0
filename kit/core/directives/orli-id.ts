import type { DirectiveBinding } from 'vue'
import { getAppProperties, getGlobalProperties } from '../app-properties.ts'
import { getComponentName } from '../component-name.ts'
import { remind } from '../console.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { defineDirective, directiveHooks } from '../hooks.ts'
import { makePlugin } from '../plugin.ts'
import { getInstance } from '../render/instance.ts'

/*
 * Fixed names by which tests and other automation find the controls of a page, written into the
 * attribute "orli-id". Nothing happens in an app without `orliIdPlugin`.
 */

/** The name; false for none. By default the component's property `orliId`. */
type IdBinding = DirectiveBinding<string | false | undefined>

export const orliId = defineDirective({
  [directiveHooks.mounted]: writeId,
  [directiveHooks.updated]: writeId,
})

export const orliIdMixin = {
  props: {
    orliId: { type: String, default: '' },
    useOrliId: { type: Boolean, default: true },
  },
}

export const orliIdPlugin = makePlugin({}, (app, { active = true }: { active?: boolean } = {}) => {
  const properties = getGlobalProperties(app)
  if (properties) properties.$orliIdActive = active
  app.directive('orli-id', orliId)
  if (active) app.mixin(orliIdMixin)
  // Where no names are written, what reads the member still finds a text.
  else app.mixin({ data: () => ({ orliId: '' }) })
})

/**
 * The name of an inner part: the component's own, followed by the part's role if it has one. Nothing
 * in an app without names, where no component has the property.
 */
export function partId(component: ComponentInstance, role?: string): string | undefined {
  const id = Reflect.get(component.$.props, 'orliId')
  if (typeof id !== 'string') return undefined
  return role === undefined ? id : `${id}-${role}`
}

function writeId(element: HTMLElement, binding: IdBinding): void {
  const component = getInstance(binding)
  if (!component || !getAppProperties(component).$orliIdActive) return
  if (binding.value === false || component.useOrliId === false) {
    element.removeAttribute('orli-id')
    return
  }
  if (!component.orliId) remind(`orli-id required [${getComponentName(component)}]`, component)
  element.setAttribute('orli-id', binding.value || component.orliId || '')
}

declare module 'vue' {
  interface ComponentCustomProperties {
    $orliIdActive?: boolean
    readonly orliId?: string
    readonly useOrliId?: boolean
  }
  interface ComponentCustomProps {
    orliId?: string
    useOrliId?: boolean
  }
}
