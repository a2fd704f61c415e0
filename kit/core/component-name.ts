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
