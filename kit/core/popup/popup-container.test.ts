/*
 * Mounts a popup inside two nested containers and checks which element it picks to be drawn in.
 * The candidates are real elements in the page, told apart by their ids.
 */
import { afterAll, expect, it } from 'vitest'
import { createApp, defineComponent, h } from 'vue'
import { provide } from '../provide.ts'
import { hasPopupContainer } from './popup-container.ts'
import { PopupManagerPlugin } from './popup-manager.ts'

/**
 * They must be in the document, because containers are named by selectors such as "#own".
 */
const elements = ['own', 'ancestor', 'root', 'manager'].map(id => {
  const element = document.createElement('div')
  element.id = id
  return element
})
document.body.append(...elements)
afterAll(() => {
  for (const element of elements) element.remove()
})

/**
 * Written when the popup mounts. Mounting is synchronous, so `containerOf` can return it straight
 * away.
 */
let chosen: string | undefined
const Popup = defineComponent({
  mixins: [hasPopupContainer],
  mounted() {
    chosen = this.getContainerEl()?.id
  },
  render: () => h('div'),
})

/**
 * A component that provides itself under `key` and offers the element with that id.
 */
const container = (key: string, id: string, force: boolean) =>
  defineComponent({
    mixins: [provide(key)],
    methods: {
      getAdaptiveContainer: () => `#${id}`,
      forceUseAdaptiveContainer: () => force,
    },
    render() {
      return this.$slots.default?.()
    },
  })

function containerOf(props: object, { forceRoot = false } = {}): string | undefined {
  const ancestor = () =>
    h(container('adaptive-container', 'ancestor', false), () => h(Popup, props))
  const app = createApp(() => h(container('adaptive-container-root', 'root', forceRoot), ancestor))
  app.use(PopupManagerPlugin, { popupContainer: '#manager' })
  app.mount(document.createElement('div'))
  app.unmount()
  return chosen
}

it('draws popups in the nearest container that is allowed and exists', () => {
  // An own container wins; a selector that finds nothing falls through to the nearest ancestor.
  expect(containerOf({ popupContainer: '#own' })).toBe('own')
  expect(containerOf({ popupContainer: '#missing' })).toBe('ancestor')
  expect(containerOf({ useAdaptiveContainer: false })).toBe('root')
  expect(containerOf({ useAdaptiveContainer: ['manager'] })).toBe('manager')
  expect(containerOf({ useAdaptiveContainer: ['config'] })).toBe('')
  // A root that forces its container wins even over an explicit list.
  expect(containerOf({ useAdaptiveContainer: ['config'] }, { forceRoot: true })).toBe('root')
})
