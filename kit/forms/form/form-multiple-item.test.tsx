/*
 * Mounts the two kinds of rows with a shared label in a real app and checks them through the DOM.
 * `show` creates the app for a test and waits for the first update, and the hooks around it
 * provide a fresh host and take everything down again. One test follows the disabled state from
 * the controls up to the shared label; the other goes through removing, adding and resetting rows.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import {
  type App,
  createApp,
  defineComponent,
  nextTick,
  ref,
  type VNodeChild,
  withDirectives,
} from 'vue'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { Form } from './form.tsx'
import { formComponent } from './form-component.ts'
import { FormItem } from './form-item.tsx'
import { FormMultipleItem } from './form-multiple-item.tsx'
import { IncrementalFormMultipleItem } from './incremental-form-multiple-item.tsx'

let host: HTMLElement
let app: App

beforeEach(() => {
  // Keeps whatever is logged as an error out of the output; such a message doesn't fail a test
  // here.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  host = document.body.appendChild(document.createElement('div'))
})

// The app goes before its host, so components unmount while their elements are still in the
// document. Each test must have called `show`, which sets `app`.
afterEach(() => {
  app.unmount()
  host.remove()
  vi.restoreAllMocks()
})

async function show(render: () => VNodeChild) {
  app = createApp({ render })
  app.use(BreakpointManagerPlugin).use(i18nPlugin).mount(host)
  await nextTick()
}

/**
 * Since `disabled` is declared as a prop, it doesn't end up on the `<input>` as an attribute.
 */
const Control = defineComponent({
  props: { modelValue: String, disabled: Boolean },
  render: () => <input />,
})

/**
 * Has a label of its own so that the test can show that it isn't drawn.
 */
const field = (disabled: boolean) => (
  <FormItem label="own">
    {{
      default: () =>
        withDirectives(<Control modelValue="x" disabled={disabled} />, [[formComponent]]),
    }}
  </FormItem>
)

it('puts its items under one label, which is disabled when all of them are', async () => {
  const second = ref(true)
  await show(() => (
    <Form flex="grid">
      {{
        default: () => (
          <FormMultipleItem label="Both">
            {{ default: () => [field(true), field(second.value)] }}
          </FormMultipleItem>
        ),
      }}
    </Form>
  ))
  const labels = () => [...host.querySelectorAll('.v-form-item-label')].map(el => el.className)
  // Just one label for three that were given: the two items leave theirs out.
  expect(labels()).toEqual(['v-form-item-label disabled'])
  expect(host.querySelectorAll('[role=group][aria-label=Both] .is-composite')).toHaveLength(2)
  expect(host.querySelectorAll('.v-grid > .v-col > .v-form-item.is-composite')).toHaveLength(2)
  second.value = false
  // The first tick redraws the control; the second gives the item and then the shared label time
  // to follow.
  await nextTick()
  await nextTick()
  expect(labels()).toEqual(['v-form-item-label'])
})

it('lets the person add and remove rows within the limits', async () => {
  const items = ref<unknown[]>([{ id: 1 }, { id: 2 }, { id: 3 }])
  const removed = vi.fn()
  const item = ref<InstanceType<typeof IncrementalFormMultipleItem>>()
  await show(() => (
    <IncrementalFormMultipleItem
      ref={item}
      items={items.value}
      minItemsLength={2}
      maxItemsLength={3}
      onRemove-item={removed}
      onAdd-item={() => items.value.push({ id: 9 })}
      {...{ 'onUpdate:items': (next: unknown[]) => (items.value = next) }}
    >
      {{ default: () => <input /> }}
    </IncrementalFormMultipleItem>
  ))
  const buttons = () => [...host.querySelectorAll<HTMLButtonElement>('button')]
  const disabled = () => buttons().map(button => button.getAttribute('aria-disabled'))
  // The typed text marks the third row: it lives only in the DOM and would be lost if the row were
  // made anew.
  const lastInput = [...host.querySelectorAll('input')][2]!
  lastInput.value = 'typed'

  // Three remove buttons, then the add button. Three items exceed the minimum of 2, so rows may
  // go, but they reach the maximum of 3.
  expect(disabled()).toEqual(['false', 'false', 'false', 'true'])
  buttons()[1]!.click()
  await nextTick()
  expect(items.value).toEqual([{ id: 1 }, { id: 3 }])
  expect(removed).toHaveBeenCalledWith({ id: 2 })
  expect([...host.querySelectorAll('input')].map(el => el.value)).toEqual(['', 'typed'])
  // With two items, 2 <= 2 blocks removal and 2 < 3 allows adding.
  expect(disabled()).toEqual(['true', 'true', 'false'])
  expect(item.value!.isDirty()).toBe(true)
  // This pushes `{ id: 9 }` into the owner's list, yet the reset brings back the list as it was on
  // mounting.
  buttons()[2]!.click()
  item.value!.resetField()
  expect(items.value).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }])
})
