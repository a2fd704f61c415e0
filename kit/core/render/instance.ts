import type { ComponentPublicInstance, DirectiveBinding } from 'vue'
import type { ComponentInstance } from '../events/component-instance.ts'

/** The component in whose template a directive stands. */
export function getInstance(
  binding: Pick<DirectiveBinding, 'instance'> | null | undefined,
): ComponentPublicInstance | null | undefined {
  return binding?.instance as ComponentPublicInstance | null | undefined
}

/** The number that the framework gives every instance of an app. */
export function getUid(component: ComponentInstance): number {
  return component.$.uid
}

/** Whether the component has been unmounted. */
export function isDestroy(component: ComponentInstance): boolean {
  return component.$.isUnmounted
}

// Apps write and remove members of reactive records by these two. The framework also notices a plain
// assignment or `delete`, so there is nothing more to do.

export function set<Target extends object, Key extends keyof Target>(
  target: Target,
  key: Key,
  value: Target[Key],
): Target[Key] {
  target[key] = value
  return value
}

export function del(target: object, key: PropertyKey): void {
  Reflect.deleteProperty(target, key)
}
