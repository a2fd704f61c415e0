/** An element, the selector of one, or a function that gives either. */
export type MountTarget =
  Element | string | null | undefined | (() => Element | string | null | undefined)

export function getMountElement(target: MountTarget): HTMLElement | undefined {
  const found = typeof target === 'function' ? target() : target
  const element = typeof found === 'string' ? document.querySelector(found) : found
  return element instanceof HTMLElement ? element : undefined
}
