/*
 * Runs the module list in a real browser, with real key presses and clicks, and checks which page
 * ends up chosen. Where a test needs the choice to stick, it plays the owner: it keeps the value
 * in a ref and feeds it back as `modelValue`.
 */
import { expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { ModuleList } from './module-list.tsx'
import { ModuleListOption } from './module-list-option.tsx'
import { ModuleListSection } from './module-list-section.tsx'

it('is used by keyboard alone: pages below others, none chosen yet, disabled ones', async () => {
  const chosen = ref<string>()
  // Without content no default slot is passed at all, since an option renders its sub-options
  // wherever that slot exists.
  const option = (name: string, more: object = {}, content?: () => unknown) => (
    <ModuleListOption modelValue={name} display={name} {...more}>
      {{ ...(content && { default: content }) }}
    </ModuleListOption>
  )
  const options = () => [
    option('more', { collapsible: true, collapsed: true }, () => [option('inner')]),
    option('locked', { disabled: true }),
    option('last'),
  ]
  const select = (value: string) => {
    chosen.value = value
  }
  mount(() => (
    <ModuleList {...{ tabindex: 0 }} modelValue={chosen.value} onSelected={select}>
      {{ default: options }}
    </ModuleList>
  ))
  const press = async (keys: string) => {
    await userEvent.keyboard(keys)
    return chosen.value
  }
  await press('{Tab}')
  // 'more' only folds, 'inner' is folded away and 'locked' is disabled, which leaves 'last'.
  expect(await press('{ArrowDown}')).toBe('last')
  // 'more' is a tab stop of its own because it can only fold; Enter unfolds it, and so 'inner'
  // comes within reach of the arrows.
  await press('{Shift>}{Tab}{/Shift}{Enter}')
  expect(await press('{ArrowUp}')).toBe('inner')
  // At the first page that can be chosen, the arrow stays put and doesn't wrap round to 'last'.
  expect(await press('{ArrowUp}')).toBe('inner')
  expect(await press('{ArrowDown}')).toBe('last')
  // Owners may choose what a person can't.
  chosen.value = 'locked'
  // The list has to receive the owner's value first; the arrow then goes on from 'locked', though
  // no key could have chosen it.
  await nextTick()
  expect(await press('{ArrowDown}')).toBe('last')
})

it('goes on from a chosen page that is folded away, and shows where that is', async () => {
  const chosen = ref('users')
  const option = (name: string) => <ModuleListOption modelValue={name} display={name} />
  const options = () => [
    option('first'),
    <ModuleListSection display="People" collapsed>
      {{ default: () => [option('users'), option('groups')] }}
    </ModuleListSection>,
    option('last'),
  ]
  const host = mount(() => (
    <ModuleList
      {...{ tabindex: 0 }}
      modelValue={chosen.value}
      onSelected={(value: string) => {
        chosen.value = value
      }}
    >
      {{ default: options }}
    </ModuleList>
  ))
  const heading = () => getComputedStyle(host.querySelector('.module-item-content')!)
  // Kept as a string while 'users' is chosen inside the folded section, to compare with the
  // heading once the choice has left it.
  const marked = heading().backgroundColor
  host.querySelector<HTMLElement>('.v-module-list')!.focus()
  await userEvent.keyboard('{ArrowDown}')
  // 'groups' is passed over, being folded away together with 'users'; on the way back both are,
  // which leads to 'first'.
  expect(chosen.value).toBe('last')
  expect(heading().backgroundColor).not.toBe(marked)
  await userEvent.keyboard('{ArrowUp}')
  expect(chosen.value).toBe('first')
})

// With nothing chosen each option has tabindex -1, so Tab can't get in by way of an option.
it('is entered by Tab before any page is chosen', async () => {
  const select = vi.fn()
  const options = () => ['a', 'b'].map(name => <ModuleListOption modelValue={name} />)
  mount(() => <ModuleList onSelected={select}>{{ default: options }}</ModuleList>)
  await userEvent.keyboard('{Tab}{ArrowDown}')
  expect(select).toHaveBeenCalledWith('a', undefined)
})

it('keeps the page that was chosen last when the owner answers late for an earlier one', async () => {
  const answers = new Map<string, (answer: boolean) => void>()
  const beforeSelect = (value: string) => new Promise(resolve => answers.set(value, resolve))
  const select = vi.fn()
  const options = () =>
    ['a', 'b'].map(name => <ModuleListOption modelValue={name} display={name} />)
  const host = mount(() => (
    <ModuleList beforeSelect={beforeSelect} onSelected={select}>
      {{ default: options }}
    </ModuleList>
  ))
  for (const row of host.querySelectorAll<HTMLElement>('.module-item-option')) row.click()
  // Each option first awaits its own `beforeSelect`, so the list is asked some time after the
  // clicks.
  await expect.poll(() => answers.size).toBe(2)
  answers.get('b')!(true)
  // A timeout runs after the pending promise callbacks, so the answer for 'b' is fully handled
  // before the one for 'a' arrives.
  await new Promise(resolve => setTimeout(resolve))
  answers.get('a')!(true)
  await new Promise(resolve => setTimeout(resolve))
  expect(select.mock.calls.map(([value]) => value)).toEqual(['b'])
})
