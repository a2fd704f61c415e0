import { once } from './events.ts'

/** Calls back when nothing on the page is being pressed: at once, or after the click. */
export function afterPress(callback: () => void): void {
  if (!document.querySelector(':active')) callback()
  else once(window, 'mouseup', () => setTimeout(callback, 0), { capture: true })
}
