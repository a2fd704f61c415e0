/*
 * Mounts the list in a browser and checks what the mouse and the arrow keys select, and how that
 * selection fares when the owner renders again. `show` draws four items, of which `c` is disabled
 * and `b` holds a text box, and returns the mock that gets the ids at each change.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { DataViewList, type ViewItem } from './data-view.tsx'

function show(props: object) {
  const changed = vi.fn()
  const items = ['a', 'b', 'c', 'd'].map((id): ViewItem => ({ id, disabled: id === 'c' }))
  const item = ({ item }: { item: ViewItem }) =>
    item.id === 'b' ? <input aria-label="b" value="text" /> : String(item.id)
  mount(() => (
    <DataViewList items={items} onSelectedChange={changed} {...props}>
      {{ item }}
    </DataViewList>
  ))
  return changed
}

it('selects by arrow key, stops at a disabled item, and passes it with Shift', async () => {
  // With `focusInner` on, the focus would go from `b` into its text box, and the arrow keys would
  // then be left to the text.
  const changed = show({ singleSelect: false, focusInner: false })
  page.getByRole('listbox').element().focus()
  // The third ArrowDown meets the disabled `c` and changes nothing, hence two calls.
  await userEvent.keyboard('{ArrowUp}{ArrowDown}{ArrowDown}{ArrowDown}')
  expect(changed.mock.calls).toEqual([[['a']], [['b']]])
  await userEvent.keyboard('{Shift>}{ArrowDown}{ArrowDown}{/Shift}')
  expect(changed.mock.lastCall).toEqual([['b', 'd']])
})

it('leaves the arrow keys to a text that is being edited', async () => {
  const changed = show({})
  await userEvent.click(page.getByRole('textbox'))
  await userEvent.keyboard('{ArrowRight}')
  expect(changed.mock.calls).toEqual([[['b']]])
})

it('keeps what a person selects while its owner renders anew, until the default changes', async () => {
  const label = ref('')
  const first = ref(0)
  const items: ViewItem[] = [{ id: 'a' }, { id: 'b' }, { id: 'c' }]
  const item = ({ item }: { item: ViewItem }) => String(item.id)
  mount(() => (
    <DataViewList items={items} aria-label={label.value} defaultSelected={[first.value]}>
      {{ item }}
    </DataViewList>
  ))
  const selected = () =>
    [...document.querySelectorAll('[aria-selected=true]')].map(option => option.textContent)
  await userEvent.click(page.getByText('b', { exact: true }))
  // This render writes out another `[0]`, equal to the one before, so the default must not be
  // applied again over `b`.
  label.value = 'Files'
  await nextTick()
  expect(selected()).toEqual(['b'])
  first.value = 2
  await nextTick()
  expect(selected()).toEqual(['c'])
})
