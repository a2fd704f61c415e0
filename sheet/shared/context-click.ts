import { isMac } from './platform.ts'

/** Whether the click asks for the context menu. */
export function isContextClick(event: Pick<MouseEvent, 'button' | 'ctrlKey'>): boolean {
  return event.button === 2 || (isMac && event.ctrlKey)
}
