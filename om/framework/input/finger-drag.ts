/** px from which on a finger drags and doesn't tap */
const tapDistance = 10

/**
 * Reports drags with a single finger or a pen that begin on `element`, also on a button in it. There the browser must
 * leave fingers alone (`touch-action: none`). Gives a function that unbinds.
 */
export function bindFingerDrag<Data extends object>(
  element: HTMLElement,
  start: (event: PointerEvent, data: Partial<Data>) => void,
  move: (event: PointerEvent, data: Partial<Data>) => void,
): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let drag: { readonly from: PointerEvent; data: Partial<Data> | null } | null = null

  const onMove = (event: PointerEvent): void => {
    if (!drag || event.pointerId !== drag.from.pointerId) return
    const { from } = drag
    if (!drag.data) {
      const distance = Math.hypot(event.clientX - from.clientX, event.clientY - from.clientY)
      if (distance < tapDistance) return
      drag.data = {}
      start(from, drag.data)
    }
    move(event, drag.data)
  }
  const listen = (
    type: 'down' | 'move' | 'up' | 'cancel',
    listener: (event: PointerEvent) => void,
  ) => element.addEventListener(`pointer${type}`, listener, { signal })
  listen('down', event => {
    if (event.pointerType !== 'mouse' && event.isPrimary) drag = { from: event, data: null }
  })
  // Two fingers zoom, wherever the other one is.
  const endByOther = (event: PointerEvent): void => {
    if (!event.isPrimary) drag = null
  }
  element.ownerDocument.addEventListener('pointerdown', endByOther, { capture: true, signal })
  listen('move', onMove)
  const end = (event: PointerEvent): void => {
    if (event.pointerId === drag?.from.pointerId) drag = null
  }
  listen('up', end)
  listen('cancel', end)
  return () => listening.abort()
}
