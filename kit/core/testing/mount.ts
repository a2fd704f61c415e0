import { afterEach } from 'vitest'
import { type App, createApp, defineComponent, type VNodeChild } from 'vue'

const cleanups: (() => void)[] = []

afterEach(() => {
  for (const clean of cleanups.splice(0)) clean()
})

/** For tests: shows what `render` gives on the page until the test ends. */
export function mount(render: () => VNodeChild, prepare?: (app: App) => void): HTMLElement {
  const host = document.body.appendChild(document.createElement('div'))
  const app = createApp(defineComponent({ name: 'TestPage', render }))
  prepare?.(app)
  app.mount(host)
  cleanups.push(() => {
    app.unmount()
    host.remove()
  })
  return host
}
