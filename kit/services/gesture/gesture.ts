import { createDOMEvent } from '#kit/core/dom/events.ts'

/** What the gesture manager passes touches to. */
export interface TouchHandler {
  onTouchStart(event: TouchEvent): void
  onTouchMove(event: TouchEvent): void
  onTouchEnd(event: TouchEvent): void
  /** The system took the touch away, for example to scroll the page. */
  onTouchCancel?(event: TouchEvent): void
}

const coordinates = ['pageX', 'pageY', 'screenX', 'screenY', 'clientX', 'clientY'] as const

export type TouchCoordinates = { readonly [name in (typeof coordinates)[number]]: number }

/** Recognises one gesture in the touches of the page and reports it as an event where it began. */
export class Gesture implements TouchHandler {
  targetEl: EventTarget | null = null
  startEvent: TouchEvent | null = null
  endEvent: TouchEvent | null = null

  /** Takes a touch and no event, whatever its name says. */
  transformTouchEvent(touch: Touch | undefined): TouchCoordinates | Record<string, never> {
    if (!touch) return {}
    return Object.fromEntries(coordinates.map(name => [name, touch[name]])) as TouchCoordinates
  }

  dispatchEvent(type: string, fields: Readonly<Record<string, unknown>> = {}): void {
    const event = createDOMEvent(type, {
      ...this.transformTouchEvent(this.startEvent?.touches[0]),
      ...fields,
    })
    this.targetEl?.dispatchEvent(event)
  }

  onTouchStart(event: TouchEvent): void {
    if (event.target) this.targetEl = event.target
    this.startEvent = event
  }

  onTouchEnd(event: TouchEvent): void {
    this.endEvent = event
  }

  onTouchMove(_event: TouchEvent): void {}

  onTouchCancel(_event: TouchEvent): void {}
}
