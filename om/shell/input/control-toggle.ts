import { isMobileDevice } from '#common/browser.ts'
import { useControlStore } from '../stores/control.ts'

/** On phones and tablets a tap on `element` shows or hides the controls over the document. */
export function bindControlToggle(element: HTMLElement): void {
  if (isMobileDevice) {
    element.addEventListener('click', () => useControlStore().toggleControlComponents())
  }
}
