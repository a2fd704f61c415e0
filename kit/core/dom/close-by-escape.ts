import { isEsc } from './keys.ts'

/**
 * Closes what is open if the key is Escape, and says whether it was. The event ends here, or the window
 * around would close, too.
 */
export function closeByEscape(event: KeyboardEvent, close: () => void): boolean {
  if (!isEsc(event)) return false
  event.preventDefault()
  event.stopPropagation()
  close()
  return true
}
