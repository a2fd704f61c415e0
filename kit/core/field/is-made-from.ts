import { getComponentName } from '../component-name.ts'

/**
 * Whether a component's definition is `base` or extends it. A definition of the same name counts as the
 * same, as it may be a copy; `base` may also be just that name.
 */
export function isMadeFrom(definition: unknown, base: object | string): boolean {
  if (typeof definition !== 'object' || definition === null) return false
  const name = typeof base === 'string' ? base : getComponentName(base)
  if (definition === base || (name !== '' && getComponentName(definition) === name)) return true
  return 'extends' in definition && isMadeFrom(definition.extends, base)
}
