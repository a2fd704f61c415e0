import { keyCodes } from './keys.ts'

/** Listens for one event or several. The function that it gives ends all of that. */
export function on<Name extends keyof HTMLElementEventMap>(
  element: EventTarget,
  names: Name | readonly Name[],
  listener: (event: HTMLElementEventMap[Name]) => void,
  options?: AddEventListenerOptions,
): () => void
export function on(
  element: EventTarget,
  names: string | readonly string[],
  listener: (event: Event) => void,
  options?: AddEventListenerOptions,
): () => void
export function on(
  element: EventTarget,
  names: string | readonly string[],
  listener: (event: never) => void,
  options: AddEventListenerOptions = {},
): () => void {
  const list = typeof names === 'string' ? [names] : names
  const eventListener = listener as EventListener
  for (const name of list) element.addEventListener(name, eventListener, options)
  return () => {
    for (const name of list) element.removeEventListener(name, eventListener, options)
  }
}

/** As `on`, but each event is heard once at most. */
export const once: typeof on = (
  element: EventTarget,
  names: string | readonly string[],
  listener: (event: Event) => void,
  options?: AddEventListenerOptions,
) => on(element, names, listener, { ...options, once: true })

export function off(
  element: EventTarget,
  name: string,
  listener: (event: never) => void,
  options: AddEventListenerOptions = {},
): void {
  element.removeEventListener(name, listener as EventListener, options)
}

export function isTouchEvent(event: unknown): event is TouchEvent {
  return typeof TouchEvent !== 'undefined' && event instanceof TouchEvent
}

export function isMouseEvent(event: unknown): event is MouseEvent {
  return typeof MouseEvent !== 'undefined' && event instanceof MouseEvent
}

/** Where on the page a press is; of a touch, its first finger that is still on the target. */
export function getEventPageXY(event: MouseEvent | TouchEvent): [x: number, y: number] {
  const point = isTouchEvent(event) ? event.targetTouches[0] : event
  return [point?.pageX ?? 0, point?.pageY ?? 0]
}

export function createEvent(name: string): Event {
  return new Event(name)
}

/**
 * An event to dispatch. "keydown.enter" is a keydown that carries the code of Enter. All that `init`
 * holds can be read from the event, also what a plain `Event` doesn't have, such as `pageX`.
 */
export function createDOMEvent(name: string, init: Readonly<Record<string, unknown>> = {}): Event {
  const [type = '', key = ''] = name.split('.')
  const keyCode = Object.hasOwn(keyCodes, key) ? Reflect.get(keyCodes, key) : undefined
  const event = new Event(type, { bubbles: true, cancelable: true, ...init })
  const details = keyCode === undefined ? init : { keyCode, ...init }
  for (const [member, value] of Object.entries(details)) {
    // Does nothing to members that every event has, such as `bubbles`: they can only be read.
    Reflect.set(event, member, value)
  }
  return event
}
