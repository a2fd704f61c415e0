/** px from which on a finger drags and doesn't tap */
const tapDistance = 10

/**
 * Reports drags with a single finger or a pen that begin on `element`, also on a button in it. The element needs
 * `touch-action: none`, or the browser scrolls instead. Gives a function that unbinds.
 */
export function bindFingerDrag(
  element: HTMLElement,
  start: (event: PointerEvent) => void,
  move: (event: PointerEvent) => void,
): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let drag: { readonly from: PointerEvent; hasBegun: boolean } | null = null

  const onMove = (event: PointerEvent): void => {
    if (!drag || event.pointerId !== drag.from.pointerId) return
    const { from } = drag
    if (!drag.hasBegun) {
      const distance = Math.hypot(event.clientX - from.clientX, event.clientY - from.clientY)
      if (distance < tapDistance) return
      drag.hasBegun = true
      start(from)
    }
    move(event)
  }
  const listen = (
    type: 'down' | 'move' | 'up' | 'cancel',
    listener: (event: PointerEvent) => void,
  ) => element.addEventListener(`pointer${type}`, listener, { signal })
  listen('down', event => {
    if (event.pointerType !== 'mouse' && event.isPrimary) drag = { from: event, hasBegun: false }
  })
  // With a second finger anywhere on the page it is a zoom, and no drag any more.
  const endBySecondFinger = (event: PointerEvent): void => {
    if (!event.isPrimary) drag = null
  }
  const secondFinger = { capture: true, signal }
  element.ownerDocument.addEventListener('pointerdown', endBySecondFinger, secondFinger)
  listen('move', onMove)
  const end = (event: PointerEvent): void => {
    if (event.pointerId === drag?.from.pointerId) drag = null
  }
  listen('up', end)
  listen('cancel', end)
  return () => listening.abort()
}
