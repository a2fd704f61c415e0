import { getComponentName } from '../component-name.ts'

/** Whether a component's definition is the other one or extends it. Copies of one count by name. */
export function isMadeFrom(definition: unknown, base: object | string): boolean {
  if (typeof definition !== 'object' || definition === null) return false
  const name = typeof base === 'string' ? base : getComponentName(base)
  if (definition === base || (name !== '' && getComponentName(definition) === name)) return true
  return 'extends' in definition && isMadeFrom(definition.extends, base)
}
