import { isEnter, isSpace } from './keys.ts'

/** Whether Enter or Space presses the element that listens, and not something inside it. */
export function isPressByKey(event: KeyboardEvent): boolean {
  return event.target === event.currentTarget && (isEnter(event) || isSpace(event))
}

export function clickByKey(event: KeyboardEvent): void {
  if (!isPressByKey(event)) return
  event.preventDefault()
  if (event.currentTarget instanceof HTMLElement) event.currentTarget.click()
}
