/** The element of a template reference, which may be to the element itself or to a component. */
export function elementOf(reference: unknown): HTMLElement | undefined {
  if (reference instanceof HTMLElement) return reference
  const root = typeof reference === 'object' && reference && Reflect.get(reference, '$el')
  return root instanceof HTMLElement ? root : undefined
}
