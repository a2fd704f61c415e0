import { type Component, type ComponentPublicInstance, createApp } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { orliIdPlugin } from '#kit/core/directives/orli-id.ts'
import { IconManagerPlugin } from '#kit/core/icon/icon-manager.ts'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { i18nText } from '#om/strings/lookup.ts'
import { OMView } from '../components/om-view.tsx'
import { viewerIcons } from '../icons/viewer-icons.ts'
import { pinia } from '../stores/pinia.ts'
import { type EventBus, eventBusKey } from './event-bus.ts'

/** What the viewer uses of the component at the top of the view. */
export interface RootView {
  focus(): void
}

/**
 * Draws the view into `rootEl`, where it stays for the life of the page. The host's icons come
 * after the viewer's own, so one of the same name replaces it.
 */
export function mountView(
  rootEl: HTMLElement,
  eventBus: EventBus,
  hostIcons: Readonly<Record<string, Component>> = {},
): RootView {
  const icons = Object.entries(hostIcons).map(([name, component]) => ({ name, component }))
  const app = createApp(OMView)
  app.use(pinia)
  app.use(PopupManagerPlugin)
  app.use(AlignManagerPlugin)
  app.use(BreakpointManagerPlugin)
  app.use(IconManagerPlugin, { iconType: 'svg', icons: [...viewerIcons, ...icons] })
  app.use(orliIdPlugin)
  app.provide(eventBusKey, eventBus)
  // Of the kit's own texts the viewer needs one: it names the button that shows a password. Another component that has
  // texts would show this one, too, and needs the kit's `i18nText` for all keys.
  app.config.globalProperties.$i18n = () => i18nText('password', 'placeholder')
  // Mounting empties the element. By then a first file may have brought styles into the page's body, and whoever waits
  // for a style that is taken away waits for ever.
  const place = rootEl.appendChild(document.createElement('div'))
  return app.mount(place) as ComponentPublicInstance & RootView
}
