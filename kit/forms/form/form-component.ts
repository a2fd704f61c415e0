import type { ComponentPublicInstance, DirectiveBinding } from 'vue'
import { walkChildren } from '#kit/core/events/children.ts'
import { dispatch } from '#kit/core/events/emitter.ts'
import { defineDirective, directiveHooks } from '#kit/core/hooks.ts'
import { getInstance } from '#kit/core/render/instance.ts'

const registered = new WeakMap<Element, ComponentPublicInstance>()

/** Makes the component it stands on, whatever that is, the control of the form item around it. */
export const formComponent = defineDirective({
  [directiveHooks.mounted](element: Element, binding: DirectiveBinding) {
    const component = componentOf(element, getInstance(binding))
    if (!component) return
    registered.set(element, component)
    dispatch.call(component, 'FormItem', 'form.register', [component])
  },
  [directiveHooks.unmounted](element: Element) {
    const component = registered.get(element)
    if (component) dispatch.call(component, 'FormItem', 'form.unregister', [component])
  },
})

/** The framework hands directives an element. It is a component's if one has it as its root. */
function componentOf(
  element: Element,
  owner: ComponentPublicInstance | null | undefined,
): ComponentPublicInstance | undefined {
  if (!owner) return undefined
  for (const child of walkChildren(owner)) if (child.$el === element) return child
  return undefined
}
