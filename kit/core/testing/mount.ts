import { onTestFinished } from 'vitest'
import { type App, createApp, defineComponent, type VNodeChild } from 'vue'

/** For tests: shows what `render` gives on the page until the test ends. */
export function mount(render: () => VNodeChild, prepare?: (app: App) => void): HTMLElement {
  const host = document.body.appendChild(document.createElement('div'))
  const app = createApp(defineComponent({ name: 'TestPage', render }))
  prepare?.(app)
  app.mount(host)
  onTestFinished(() => {
    app.unmount()
    host.remove()
    // Helpers may have kept the page from scrolling.
    document.documentElement.removeAttribute('style')
  })
  return host
}
