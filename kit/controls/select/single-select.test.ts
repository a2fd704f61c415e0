/*
 * Drives a mounted SingleSelect with keys and clicks, then checks its field, its list and what its
 * owner receives. With `show`, the owner stores each emitted value and passes it back, so a choice
 * runs the full circle from key to event to `modelValue` to the text in the field. Rows are looked
 * up in the whole document, the field only in its host. Rendering and searches finish after the
 * key that caused them, so checks that depend on them wait with `vi.waitFor` or `nextTick`.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { h, nextTick } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import type { OptionEntry } from './select-option.ts'
import { SingleSelect } from './single-select.tsx'
import { optionsOf, rows, showSelect } from './testing/show-select.tsx'

/**
 * Two labels begin with "Ber", so that text matches rows of the list but is not the whole text of
 * an option, which `findOptions` asks for.
 */
const cities = optionsOf('Berlin', 'Bern', 'Rome')
const oslo = { label: 'Oslo', value: 'oslo', disabled: true }

/**
 * `props` is spread last, so a test can put its own `options` in place of the cities.
 */
const show = (props: Record<string, unknown>, value?: unknown) =>
  showSelect(SingleSelect, { options: cities, ...props }, value)

const activeRow = () => document.querySelector('.activated')?.textContent
const press = (keys: string) => userEvent.keyboard(keys)

it('opens at the choice with the first arrow, moves with the second, and chooses with Enter', async () => {
  const { field, value } = show({ editable: true }, 'bern')
  field().focus()
  await press('{ArrowDown}')
  await vi.waitFor(() => expect(activeRow()).toBe('Bern'))
  expect(rows()).toEqual(['Berlin', 'Bern', 'Rome'])
  expect(document.getElementById(field().getAttribute('aria-activedescendant')!)).not.toBeNull()
  // The list opened at Bern, so this arrow moves on to Rome, and Enter emits "rome" and closes the
  // list.
  await press('{ArrowDown}{Enter}')
  expect([value.value, field().value]).toEqual(['rome', 'Rome'])
  expect(rows()).toEqual([])
})

it('lets no key out of the field but an Escape that finds the list closed', async () => {
  const outside = vi.fn()
  const { field } = show({})
  // Hears only the keydowns that bubble up to the document, that is, those the select didn't stop.
  document.addEventListener('keydown', outside)
  field().focus()
  await press('{ArrowDown}a{Escape}')
  expect([outside.mock.calls.length, rows()]).toEqual([0, []])
  await press('{Escape}')
  // Removed before the last check, so that a failure there leaves no listener behind for the tests
  // that follow.
  document.removeEventListener('keydown', outside)
  expect(outside).toHaveBeenCalledOnce()
})

it('shows what matches, and only the headers and lines that still belong to something', async () => {
  const options = {
    Germany: { options: [{ label: 'Berlin', value: 1 }, '-', { label: 'Munich', value: 2 }] },
    Italy: { options: [{ label: 'Rome', value: 3 }] },
  }
  const { field } = show({ options, editable: true })
  await userEvent.fill(field(), 'ber')
  // `rows` finds options only. Headers and separators show up by reading the children of the
  // listbox itself.
  const list = () => [...document.querySelectorAll('[role=listbox] > *')]
  await vi.waitFor(() => expect(list().map(row => row.textContent)).toEqual(['Germany', 'Berlin']))
})

it('limits the list to its share of the height', async () => {
  const { field } = show({ maxHeight: '200' })
  await userEvent.click(field())
  const list = page.getByRole('listbox')
  await expect.element(list).toHaveStyle({ maxHeight: '184px' })
})

// Each case starts at "bern" and gives the props, the text typed, the values emitted and the text
// shown at the end. "Ber" names no option: without `forceSelection` the blur emits undefined and
// the text stays, while with it `handleForceSelection` puts "Bern" back and nothing is emitted.
// With `search`, `commitText` first makes an option of the text, so "Oslo" becomes its own value.
it.each([
  ['an unknown text stays, without a value', {}, 'Ber', [undefined], 'Ber'],
  ['the text of an option chooses it', {}, 'Rome', ['rome'], 'Rome'],
  ['the last choice comes back where one is needed', { forceSelection: true }, 'Ber', [], 'Bern'],
  [
    'a disabled option stays out of reach',
    { options: [...cities, oslo] },
    'Oslo',
    [undefined],
    'Oslo',
  ],
  ['no text clears', { forceSelection: true, clearable: true }, '', [undefined], ''],
  ['a search takes the text itself', { search: () => cities }, 'Oslo', ['Oslo'], 'Oslo'],
] as const)('when the focus leaves, %s', async (_, props, text, emitted, shown) => {
  const select = show({ editable: true, ...props }, 'bern')
  await nextTick()
  await userEvent.fill(select.field(), text)
  // Escape closes the list first, so that Tab just moves the focus and `onBlur` decides what
  // becomes of the text.
  await press('{Escape}{Tab}')
  expect([select.emitted, select.field().value]).toEqual([emitted, shown])
})

// Without an option for "bern" the field is empty, but nobody typed that: `typedText` is undefined
// and differs from `display`, so `onBlur` must not commit. Otherwise passing through would wipe
// the owner's value.
it.each([
  ['whose option is still to come', { editable: true }],
  ['that no search has found yet', { search: () => [] }],
])('keeps a value %s when the focus only passes through', async (_, props) => {
  const { field, emitted } = show({ options: [], ...props }, 'bern')
  field().focus()
  await press('{Tab}')
  expect(emitted).toEqual([])
})

it('lets Tab out of a list without a match', async () => {
  const { field } = show({ editable: true })
  await userEvent.fill(field(), 'xyz')
  // Proves that the list is open and has no match at the moment Tab is pressed.
  await expect.element(page.getByText('search:no_search_result')).toBeVisible()
  await press('{Tab}')
  expect(document.activeElement).not.toBe(field())
})

it('keeps what a search has found, though the next one does not find it again', async () => {
  const search = vi.fn(async (text: string) => (text === 'r' ? cities : []))
  const { field, emitted } = show({ search, options: [] })
  await userEvent.type(field(), 'r')
  await userEvent.click(page.getByRole('option', { name: 'Rome' }))
  // Choosing Rome changes `display`, whose watcher searches again, this time for "Rome" and with
  // an empty result. Tab must come after that search, or the test would not cover a choice that is
  // no longer offered.
  await vi.waitFor(() => expect(search).toHaveBeenCalledWith('Rome'))
  await press('{Tab}')
  expect([emitted, field().value]).toEqual([['rome'], 'Rome'])
})

it('shows a choice no longer than it is the value', async () => {
  const { field, value } = show({}, 'bern')
  await vi.waitFor(() => expect(field().value).toBe('Bern'))
  // The owner drops the value by itself. "Bern" was not typed, so the `modelValue` watcher empties
  // the field.
  value.value = undefined
  await vi.waitFor(() => expect(field().value).toBe(''))
})

it('brings back a choice whose option came after the value', async () => {
  const { field, options } = show({ options: [], editable: true, forceSelection: true }, 'bern')
  // The `selectedText` watcher now finds Bern and remembers it as the last choice.
  // `forceSelection` needs that to replace the "x" when the focus leaves.
  options.value = cities
  await nextTick()
  await userEvent.fill(field(), 'x')
  await press('{Escape}{Tab}')
  expect(field().value).toBe('Bern')
})

it('tells an option from the header of its group, though both have one value', async () => {
  const members = [
    { label: 'Berlin', value: 'berlin' },
    { label: 'All of Germany', value: 'de' },
  ]
  // The group's key and one of its members are both "de". The field and the active row must both
  // go to the member.
  const { field } = show({ options: { de: { options: members } } }, 'de')
  await nextTick()
  expect(field().value).toBe('All of Germany')
  await userEvent.click(field())
  await vi.waitFor(() => expect(activeRow()).toBe('All of Germany'))
})

it('names the active row to a screen reader, also when typing puts another in its place', async () => {
  const { field } = show({ editable: true })
  const named = () => document.getElementById(field().getAttribute('aria-activedescendant') ?? '')
  await userEvent.type(field(), 'b')
  await vi.waitFor(() => expect(named()?.textContent).toBe('Berlin'))
  // Rome moves into the first place, where Berlin stood. The position of the active row can stay
  // the same, yet the field must name the new element.
  await userEvent.fill(field(), 'rom')
  await vi.waitFor(() => expect(named()?.textContent).toBe('Rome'))
})

it('has no keys while it is disabled, whatever its field is', async () => {
  const { host } = show({ displayMode: 'text', disabled: true, clearable: true }, 'bern')
  // `force` skips the wait for an enabled element, which would not end here.
  await userEvent.click(host.querySelector('[role=combobox]')!, { force: true })
  await press('{Backspace}{ArrowDown}')
  expect([host.textContent, rows()]).toEqual(['Bern', []])
})

it('leaves a menu of its owner open while it is pressed', async () => {
  const onClick = vi.fn()
  const menu = () => h('button', { onClick }, 'Mine')
  const slots = { 'advanced-menu': menu }
  // `showSelect` passes props but no slots, so this wrapper adds the menu. It ignores the props it
  // is given and therefore names the options itself.
  const select = () =>
    h(SingleSelect, { options: cities, advanced: { type: 'menu', icon: 'right' } }, slots)
  const { host } = showSelect(select, {})
  await userEvent.click(host.querySelector('.suffix-wrapper [role=button]')!)
  await userEvent.click(page.getByRole('button', { name: 'Mine' }))
  expect(onClick).toHaveBeenCalledOnce()
})

it('gives an empty state back as null, and shows options that come after the value', async () => {
  // The `modelValue` watcher runs at creation, so "none" is answered with null before anyone
  // touches the field.
  const { field, value, options } = show({ options: [], nullValue: ['none'] }, 'none')
  await nextTick()
  expect([value.value, field().value]).toEqual([null, ''])
  value.value = 'rome'
  await nextTick()
  expect(field().value).toBe('')
  options.value = cities
  await nextTick()
  expect(field().value).toBe('Rome')
})

it('shows what is found for the newest text, whatever becomes of the searches before', async () => {
  // Holds the resolver of each search by its text, so that the test can answer them in an order of
  // its own.
  const answers = new Map<string, (found: OptionEntry[]) => void>()
  const search = (text: string) =>
    new Promise<OptionEntry[]>(resolve => void answers.set(text, resolve))
  const { field } = show({ search })
  for (const text of ['a', 'ab', 'abc']) {
    await userEvent.type(field(), text.slice(-1))
    // Waiting for each search to start keeps the three texts from being merged into one search.
    await vi.waitFor(() => expect(answers.has(text)).toBe(true))
  }
  answers.get('abc')!(optionsOf('newest'))
  await vi.waitFor(() => expect(rows()).toEqual(['newest']))
  answers.get('ab')!(optionsOf('older'))
  // Gives the late answer time to do damage. `vi.waitFor` would be no help, as the rows are
  // already right and it would pass at once.
  await nextTick()
  await nextTick()
  expect(rows()).toEqual(['newest'])
})

it('searches one text after the other, also after a search has failed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const search = vi.fn(async (text: string) => {
    if (text === 'x') throw new Error('no network')
    return [{ label: `${text} found`, value: text }]
  })
  const { field } = show({ search })
  await userEvent.type(field(), 'x')
  await vi.waitFor(() => expect(search).toHaveBeenCalledTimes(1))
  // On a busy machine, real keys may come so slowly that each is searched for.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  for (const text of ['xy', 'xyz']) {
    field().value = text
    field().dispatchEvent(new InputEvent('input', { bubbles: true }))
    // Lets the `display` watcher see the text before the clock moves.
    await nextTick()
    // "xy" gets 200 ms and is not searched for. "xyz" gets 200 and then 100 more, and is: the
    // pause before a search lies above 200 ms and within 300.
    vi.advanceTimersByTime(200)
  }
  vi.advanceTimersByTime(100)
  vi.useRealTimers()
  await vi.waitFor(() => expect(rows()).toEqual(['xyz found']))
  expect(search.mock.calls).toEqual([['x'], ['xyz']])
})

it('chooses by a click, keeps the focus in the field, and passes over what is disabled', async () => {
  const { field, emitted } = show({ options: [...cities, oslo] })
  await userEvent.click(field())
  await userEvent.click(page.getByRole('option', { name: 'Oslo' }), { force: true })
  // `select` returns at a disabled option before it emits or changes the text.
  expect(emitted).toEqual([])
  await userEvent.click(page.getByRole('option', { name: 'Bern' }))
  expect([emitted, document.activeElement]).toEqual([['bern'], field()])
})

it('shows the choice as markup that can do no harm', () => {
  const options = [{ label: '<b>Rome</b><img src="data:," onerror="alert(1)">', value: 1 }]
  const { host } = show({ options, displayMode: 'html' }, 1)
  // The `b` element shows that the label is rendered as markup, while the `onerror` attribute must
  // not reach the page.
  expect(host.querySelector('[role=combobox] b')!.textContent).toBe('Rome')
  expect(host.querySelector('[onerror]')).toBeNull()
})

it.each([
  ['the new one', '{ArrowDown}{ArrowDown}{Enter}'],
  ['to go without', '{Delete}'],
])('shows the old choice again when its owner refuses %s', async (_, keys) => {
  const props = { options: cities, modelValue: 'bern', clearable: true }
  // Mounted without `showSelect`, whose owner accepts every value. This one has no handler, so
  // `modelValue` stays "bern".
  const host = mount(() => h(SingleSelect, props))
  const field = host.querySelector('input')!
  field.focus()
  await press(keys)
  // Enter shows "Rome" for a moment. As `modelValue` doesn't change, no watcher corrects that, and
  // `takeBackRefusedText` restores "Bern" a tick later.
  await vi.waitFor(() => expect([rows(), field.value]).toEqual([[], 'Bern']))
})
