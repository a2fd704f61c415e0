import { inject, onMounted } from 'vue'
import { dispatchKey } from '#om/framework/input/key-map.ts'
import { belongsToControl } from '../input/control-keys.ts'
import { useViewStore } from '../stores/view.ts'
import { eventBusKey } from '../viewer/event-bus.ts'
import type { ItemView } from './item-views.tsx'

/** Keys that no control has for itself are offered to the shown item, then to the viewer. */
export function useViewKeys(activeItemView: () => ItemView | undefined) {
  const bus = inject(eventBusKey)!
  const onKeydown = (event: KeyboardEvent): void => {
    if (belongsToControl(event) || dispatchKey(event, activeItemView()?.hotkeyMap)) return
    bus.emit('hotkey', event)
  }
  const onKeyup = (event: KeyboardEvent): void => {
    if (belongsToControl(event) || dispatchKey(event, activeItemView()?.keyupMap)) return
    bus.emit('keyup', event)
  }
  onMounted(() => {
    // Past the last button, or once a button with the focus has gone, keys come to the page itself.
    document.addEventListener('keydown', event => isForPage(event) && onKeydown(event))
    document.addEventListener('keyup', event => isForPage(event) && onKeyup(event))
  })
  return { onKeydown, onKeyup }
}

/** Whether nothing has the focus while the viewer is shown. */
const isForPage = ({ target }: KeyboardEvent): boolean =>
  useViewStore().visibility && (target === document.body || target === document.documentElement)
