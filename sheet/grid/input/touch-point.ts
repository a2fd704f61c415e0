/** A finger at one moment, in px of the window and of the screen. */
export interface TouchPoint {
  readonly identifier: number
  readonly clientX: number
  readonly clientY: number
  readonly screenX: number
  readonly screenY: number
  /** ms */
  readonly timestamp: number
}

export function recordTouch(touch: Touch, timestamp: number): TouchPoint {
  const { identifier, clientX, clientY, screenX, screenY } = touch
  return { identifier, clientX, clientY, screenX, screenY, timestamp }
}

/** The event of a mouse that is where the finger is. */
export function createMouseEvent(
  { clientX, clientY, screenX, screenY }: TouchPoint,
  type: string,
  init: MouseEventInit = {},
): MouseEvent {
  const place = { clientX, clientY, screenX, screenY }
  return new MouseEvent(type, { bubbles: true, cancelable: true, ...place, ...init })
}
