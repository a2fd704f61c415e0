import { beforeEach, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick } from 'vue'
import { optionsOf, rows, showSelect } from '../testing/show-select.tsx'
import { MultipleSelect } from './multiple-select.tsx'
import { SuperboxSelect } from './superbox-select.ts'

const cities = optionsOf('Athens', 'Berlin', 'Cairo')
const all = ['athens', 'berlin', 'cairo']

const show = (props: Record<string, unknown> = {}, value: unknown = all) =>
  showSelect(MultipleSelect, { options: cities, ...props }, value)

const press = (keys: string) => userEvent.keyboard(keys)
const labels = (selector = '') =>
  [...document.querySelectorAll(`.v-multiselect-item-wrapper${selector}`)].map(
    label => label.textContent,
  )
const highlighted = () => labels('.selected')

beforeEach(() => vi.spyOn(console, 'log').mockImplementation(() => {}))

it('highlights labels by key behind the text, and removes what is highlighted', async () => {
  const { field, value } = show()
  field().focus()
  await press('{Backspace}')
  expect([highlighted(), value.value]).toEqual([['Cairo'], all])
  await press('{Backspace}')
  expect([highlighted(), value.value]).toEqual([['Berlin'], ['athens', 'berlin']])
  await press('{Shift>}{ArrowLeft}{/Shift}')
  expect(highlighted()).toEqual(['Athens', 'Berlin'])
  await press('{ArrowRight}')
  expect([highlighted(), document.activeElement]).toEqual([[], field()])
  await press('{ArrowLeft}{Shift>}{ArrowLeft}{/Shift}{Delete}')
  expect([labels(), value.value]).toEqual([[], []])
})

it('goes on before the labels that it has removed', async () => {
  const options = [...cities, ...optionsOf('Dublin')]
  const { field, value } = show({ options }, [...all, 'dublin'])
  field().focus()
  await press('{ArrowLeft}{ArrowLeft}{Shift>}{ArrowLeft}{/Shift}{Delete}')
  expect([highlighted(), value.value]).toEqual([['Athens'], ['athens', 'dublin']])
})

it('follows the direction of reading', async () => {
  document.documentElement.dir = 'rtl'
  const { field } = show()
  field().focus()
  await press('{ArrowRight}{ArrowRight}')
  document.documentElement.removeAttribute('dir')
  expect(highlighted()).toEqual(['Berlin'])
})

it('never removes a disabled label', async () => {
  const options = [...cities.slice(0, 2), { label: 'Cairo', value: 'cairo', disabled: true }]
  const { field, value } = show({ options })
  field().focus()
  await press('{Backspace}')
  expect(highlighted()).toEqual(['Berlin'])
  await press('{ArrowRight}')
  await userEvent.click(page.getByRole('button', { name: 'common:clean' }))
  expect(value.value).toEqual(['cairo'])
})

it('chooses and gives up options in the list, which stays open and keeps the focus', async () => {
  const { field, value } = show({}, ['berlin'])
  await userEvent.click(field())
  await userEvent.click(page.getByRole('option', { name: 'Cairo' }))
  await userEvent.click(page.getByRole('option', { name: 'Berlin' }))
  await press('{ArrowUp}{Enter}')
  expect([value.value, rows()]).toEqual([
    ['cairo', 'athens'],
    ['Athens', 'Berlin', 'Cairo'],
  ])
})

it('leaves out what is chosen where the list hides it', async () => {
  const { field } = show({ hideSelected: true }, ['berlin'])
  await userEvent.click(field())
  expect(rows()).toEqual(['Athens', 'Cairo'])
  await press('{Enter}')
  await vi.waitFor(() => expect(rows()).toEqual(['Cairo']))
})

it('makes labels of words that are typed or pasted, and options of texts that name one', async () => {
  const validate = (text: string) => text !== 'two'
  const { field, value } = show({ autoAddLabel: { validate } }, [])
  await userEvent.fill(field(), 'one  two')
  expect([labels(), field().value]).toEqual([['one'], 'two'])
  await press(' ')
  expect(labels('.v-multiselect-item-invalid')).toEqual(['two'])
  await press('Berlin {Escape}')
  expect(value.value).toContainEqual(expect.objectContaining({ type: 'normal', label: 'Berlin' }))
  await press('Berlin{Escape}{Enter}')
  expect([(value.value as unknown[]).at(-1), labels().length]).toEqual(['berlin', 4])
})

it.each([
  ['another option', 'Berlin', ['berlin', 1], ['Berlin']],
  ['a text that names none', 'Rome', [0, 1], ['Zero']],
  ['no text', '', [1], []],
])('edits a label in its place: %s', async (_, text, result, highlightedNow) => {
  const options = [{ label: 'Zero', value: 0 }, { label: 'One', value: 1 }, ...cities]
  const { host, field, value } = show({ options, editLabel: true }, [0, 1])
  field().focus()
  await press('{ArrowLeft}{ArrowLeft}{Enter}')
  await vi.waitFor(() => expect(field().value).toBe('Zero'))
  await userEvent.fill(field(), text)
  await press('{Escape}{Enter}')
  await nextTick()
  expect([value.value, highlighted()]).toEqual([result, highlightedNow])
  expect(host.contains(document.activeElement)).toBe(true)
})

it('keeps found options as they are, and does not offer them again', async () => {
  const search = async () => cities
  const { field, value } = show({ search, options: [] }, [])
  await userEvent.type(field(), 'a')
  await vi.waitFor(() => expect(rows()).toHaveLength(3))
  await userEvent.click(page.getByRole('option', { name: 'Berlin' }))
  expect(value.value).toEqual([{ type: 'search', label: 'Berlin', value: 'berlin' }])
  await userEvent.type(field(), 'a')
  await vi.waitFor(() => expect(rows()).toEqual(['Athens', 'Cairo']))
  await userEvent.click(page.getByRole('button', { name: /Berlin/ }))
  expect([value.value, rows()]).toEqual([[], ['Athens', 'Berlin', 'Cairo']])
})

it('shows a value whose option is gone, and lets people remove it', async () => {
  const { field, value, options } = show({ options: null }, ['gone', 'berlin'])
  expect(labels()).toEqual(['', ''])
  options.value = cities
  await nextTick()
  expect(labels()).toEqual(['gone', 'Berlin'])
  field().focus()
  await press('{Backspace}{Backspace}{Backspace}')
  expect(value.value).toEqual([])
})

it('shows its choice as one text, worked by the same keys', async () => {
  const { host, value } = show({ displayMode: 'text', displayTextFormat: { delimiter: ' + ' } })
  const text = host.querySelector<HTMLElement>('[role=combobox]')!
  expect(text.textContent).toBe('Athens + Berlin + Cairo')
  text.focus()
  await press('{ArrowDown}')
  await vi.waitFor(() => expect(rows()).toHaveLength(3))
  await press('{ArrowDown}{Enter}')
  expect(value.value).toEqual(['athens', 'cairo'])
})

it('is a box of typed labels without a list', async () => {
  const { field } = showSelect(SuperboxSelect, {}, [])
  await userEvent.type(field(), 'one two')
  await press('{Tab}')
  expect([labels(), rows()]).toEqual([['one', 'two'], []])
})
