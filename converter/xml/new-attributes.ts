/**
 * Attribute records derive from this, so that nothing else is found in them. An object without any
 * prototype would do the same, but slowly.
 */
const bare: Record<string, string> = Object.freeze(Object.create(null))

export function newAttributes(): Record<string, string> {
  return Object.create(bare) as Record<string, string>
}
