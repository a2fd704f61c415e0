import { isMobileDevice } from '#common/browser.ts'
import { useControlStore } from '../stores/control.ts'

/** Here a tap has something else to do: the button that opens a locked file, for one. */
const controls = 'a, button, input, select, textarea, summary'

/** On phones and tablets a tap on `element` shows or hides the controls over the document. */
export function bindControlToggle(element: HTMLElement): void {
  if (!isMobileDevice) return
  element.addEventListener('click', event => {
    if (!(event.target as Element).closest(controls)) useControlStore().toggleControlComponents()
  })
}
