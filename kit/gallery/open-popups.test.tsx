/*
 * Checks in a real browser when the kit's popups close and when they must stay open. Each test
 * draws a small component through show, which gives it the gallery's plugins, then clicks an
 * opener and polls the document until the popup is there. Popups are looked up in the whole
 * document, not just in the host element. The running app is kept in one shared variable, so that
 * the clean-up after a test can unmount it.
 */
import { afterEach, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type App, reactive, type VNodeChild } from 'vue'
import {
  vButton as Button,
  vDatePicker as DatePicker,
  vInputSteppers as InputSteppers,
  vMenu as Menu,
  vMenuItem as MenuItem,
  vModalWindow as ModalWindow,
  vMultipleSelect as MultipleSelect,
  vOverflowToolbar as OverflowToolbar,
  vSearchInput as SearchInput,
  vSemanticSearch as SemanticSearch,
  vSingleSelect as SingleSelect,
} from '../index.ts'
import { createGallery } from './gallery.tsx'

let app: App | undefined

/**
 * Resolves once the component is mounted in a fresh element of the body. The render function is
 * tracked by Vue, so reactive state read inside it makes the component draw again.
 */
async function show(render: () => VNodeChild) {
  app = await createGallery({ render })
  const host = document.body.appendChild(document.createElement('div'))
  app.mount(host)
  return host
}

// Unmounting comes first, while the elements are still in place for the components' own clean-up.
// Emptying the body then removes the host, which unmounting leaves behind.
afterEach(() => {
  app?.unmount()
  document.body.replaceChildren()
})

/**
 * Returns a function, so that expect.poll can ask again and again; called at once, as in
 * isThere('.v-window')(), it checks just this moment.
 */
const isThere = (selector: string) => () => document.querySelector(selector) !== null
const panel = { 'advanced-panel': () => <p class="panel">finer settings</p> }
const cities = ['Oslo', 'Rome'].map(label => ({ label, value: label }))
const menu = () => <Menu>{{ default: () => <MenuItem title="One" /> }}</Menu>
const query = {
  categories: [{ title: 'status', value: 'status' }],
  fetchOperators: () => [{ title: '=', value: '=' }],
  fetchValueTypes: () => 'string',
  groupingInfo: {},
}

// A row holds the name for the test's title, the selector of what to click inside the window, the
// selector of the popup, and the control to draw.
it.each<[string, string, string, () => VNodeChild]>([
  [
    'numbers to choose from',
    'input',
    '.v-menu',
    () => <InputSteppers menu={[{ value: 1, title: 'One' }]} />,
  ],
  [
    "a select's panel",
    '.v-icon',
    '.panel',
    () => (
      <SingleSelect search={async () => cities} advanced>
        {panel}
      </SingleSelect>
    ),
  ],
  [
    "a search field's panel",
    '.v-icon',
    '.panel',
    () => (
      <SearchInput modelValue="" advanced>
        {panel}
      </SearchInput>
    ),
  ],
  [
    "a button's box",
    'button',
    '.panel',
    () => (
      <Button type="dropdown">
        {{ default: () => 'Open', dropdown: panel['advanced-panel'] }}
      </Button>
    ),
  ],
  [
    'a list of several choices',
    'input',
    '[role=option]',
    () => <MultipleSelect options={cities} />,
  ],
  [
    'suggestions',
    '[contenteditable]',
    '.v-search-suggestions',
    () => <SemanticSearch {...query} />,
  ],
])('Escape closes %s, and only then the window around', async (_, opener, popup, control) => {
  await show(() => <button type="button">opener</button>)
  const render = () => (
    <ModalWindow title="T" width={500} height={300}>
      {{ default: () => <div class="mine">{control()}</div> }}
    </ModalWindow>
  )
  app!.config.globalProperties.$windowManager!.openModalWindow({ name: 'W', render })
  // The prefix .mine keeps a selector such as 'button' from finding the button on the page or one
  // that belongs to the window itself.
  await expect.poll(isThere(`.mine ${opener}`)).toBe(true)
  await userEvent.click(document.querySelector(`.mine ${opener}`)!)
  await expect.poll(isThere(popup)).toBe(true)
  await userEvent.keyboard('{Escape}')
  await expect.poll(isThere(popup)).toBe(false)
  // The first Escape must be used up by the popup. Were it to reach the window too, the window
  // would be gone here or the next Escape would have nothing to close.
  expect(isThere('.v-window')()).toBe(true)
  await userEvent.keyboard('{Escape}')
  await expect.poll(isThere('.v-window')).toBe(false)
})

it.each<[string, string, string, (disabled: boolean) => VNodeChild]>([
  [
    'list',
    'input',
    '[role=option]',
    disabled => <SingleSelect {...{ disabled }} options={cities} />,
  ],
  ['calendar', 'input', '.v-dt-date', disabled => <DatePicker {...{ disabled }} />],
  [
    'menu',
    'button',
    '.v-menu',
    disabled => (
      <Button type="dropdown" disabled={disabled}>
        {{ default: () => 'More', dropdown: menu }}
      </Button>
    ),
  ],
])('an open %s closes when its field is disabled', async (_, opener, popup, control) => {
  const state = reactive({ disabled: false })
  // state.disabled is read inside the render function; read outside it, the later change would
  // never reach the control.
  const host = await show(() => control(state.disabled))
  await userEvent.click(host.querySelector(opener)!)
  await expect.poll(isThere(popup)).toBe(true)
  state.disabled = true
  await expect.poll(isThere(popup)).toBe(false)
})

it('the menu of what a toolbar has no room for stays open while its owner draws again', async () => {
  const state = reactive({ isReady: false })
  // Called on each render, so the toolbar gets a new array of new objects with the same ids. Tool
  // 7, the last, is disabled until isReady is set.
  const tools = () =>
    Array.from({ length: 8 }, (_, id) => ({
      id,
      title: `Tool ${id}`,
      bind: { disabled: id === 7 && !state.isReady },
    }))
  const host = await show(() => (
    <div style="width: 300px">
      <OverflowToolbar items={tools()} />
    </div>
  ))
  // Fewer than eight buttons in the host shows that some tools had no room in the 300px. The last
  // button left is then clicked to open the menu.
  await expect.poll(() => host.querySelectorAll('.v-btn').length).toBeLessThan(8)
  await userEvent.click([...host.querySelectorAll('.v-btn')].at(-1)!)
  await expect.poll(isThere('.v-menu')).toBe(true)
  const opened = document.querySelector('.v-menu')
  expect(isThere('.v-menu-item-disabled')()).toBe(true)
  state.isReady = true
  await expect.poll(isThere('.v-menu-item-disabled')).toBe(false)
  // Compares the element itself: a menu that was closed and replaced by an equal one would fail
  // here.
  expect(document.querySelector('.v-menu')).toBe(opened)
})
