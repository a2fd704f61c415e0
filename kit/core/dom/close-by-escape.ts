import { isEsc } from './keys.ts'

/**
 * Escape closes what is open, and then is nobody else's: the window around would close with it. Says
 * whether it was that key.
 */
export function closeByEscape(event: KeyboardEvent, close: () => void): boolean {
  if (!isEsc(event)) return false
  event.preventDefault()
  event.stopPropagation()
  close()
  return true
}
