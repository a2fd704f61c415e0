import { vi } from 'vitest'

/**
 * For tests: copies what is selected, or has the page take what is pasted. On busy machines, too, that takes no longer than
 * the event may last, unless the test has a clock of its own.
 */
export function sendClipboardEvent(
  type: 'copy' | 'cut' | 'paste' = 'copy',
  target: EventTarget = document.body,
  clipboardData = new DataTransfer(),
): DataTransfer {
  const event = new ClipboardEvent(type, { clipboardData, bubbles: true, cancelable: true })
  const clock = vi.isMockFunction(performance.now)
    ? undefined
    : vi.spyOn(performance, 'now').mockReturnValue(0)
  target.dispatchEvent(event)
  clock?.mockRestore()
  return clipboardData
}
