/*
 * Drives a mounted search field in the browser with real keys and clicks, then checks its text,
 * focus, markup and what its callbacks got. `beforeEach` gives each test a field with two
 * categories. A test about an owner that holds or fills the query mounts a second field and finds
 * it by its placeholder, as two search boxes are then on the page.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { nextFrames } from '#common/testing/next-frames.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { Block } from './blocks.ts'
import type { ParseResult } from './query-processor.ts'
import { SemanticSearch } from './semantic-search.tsx'

const word = (title: string, more: object = {}) => ({ title, value: title, ...more })

const searched = vi.fn<(result: ParseResult) => void>()
const failed = vi.fn()
const area = () => page.getByRole('searchbox')
const option = (name: string) => page.getByRole('option', { name })
/**
 * Chosen words are followed by a no-break space, which an exact comparison would tell from a typed
 * one.
 */
const text = () => area().element().textContent?.replaceAll('\u00A0', ' ')

beforeEach(() => {
  // The mocks are shared, and tests read `calls[0]`, which must not come from an earlier test.
  vi.clearAllMocks()
  mount(() => (
    <SemanticSearch
      categories={[word('status'), word('name')]}
      fetchOperators={() => [word('=')]}
      fetchValueTypes={({ relativeCategory }) =>
        relativeCategory.text === 'status' ? [word('open'), word('closed')] : 'string'
      }
      groupingInfo={{}}
      onSearch={searched}
      onError={failed}
    />
  ))
})

it('completes a query that was left short, and hands it out as a tree', async () => {
  await userEvent.click(area())
  // Enter picks a row while suggestions are open, so Escape closes them first.
  await userEvent.keyboard('status open{Escape}{Enter}')
  await vi.waitUntil(() => searched.mock.calls.length > 0)
  expect(text()).toBe('status = open ')
  const result = searched.mock.calls[0]![0] as { block: Block; left: { block: Block } }
  // In postfix the query is `status open =`, so the operator becomes the root and the category its
  // left side.
  expect([result.block.text, result.left.block.text]).toEqual(['=', 'status'])
})

it('writes a whole clause by what it offers, by key and by mouse', async () => {
  await userEvent.click(area())
  await userEvent.keyboard('st{Enter}')
  expect(text()).toBe('status ')
  await userEvent.click(option('='))
  await userEvent.click(option('closed'))
  await vi.waitUntil(() => text() === 'status = closed ')
  expect(area().element()).toHaveFocus()
  await userEvent.keyboard('{Control>}z{/Control}')
  // How far one undo goes back depends on when the 30 ms recording last ran, so only the missing
  // value is checked.
  expect(text()).not.toContain('closed')
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}')
  expect(text()).toBe('status = closed ')
})

it('undoes and redoes, with the caret where it was', async () => {
  // Longer than the 30 ms that `SearchContent` waits before recording; otherwise both letters
  // could become one step.
  const pause = () => new Promise(resolve => setTimeout(resolve, 50))
  await userEvent.click(area())
  await userEvent.keyboard('x')
  await pause()
  await userEvent.keyboard('y')
  await pause()
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(text()).toBe('x')
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}')
  // Typed without a click, so it lands behind `xy` only if redo has put the caret back there.
  await userEvent.keyboard('z')
  expect(text()).toBe('xyz')
  await pause()
  await userEvent.keyboard('{Control>}zzz{/Control}')
  expect(text()).toBe('')
})

it('keeps a suggestion that was chosen after undoing when the person redoes', async () => {
  await userEvent.click(area())
  // One letter: of two, a slow machine makes two changes.
  await userEvent.keyboard('n{Control>}z{/Control}')
  await userEvent.click(option('status'))
  await vi.waitUntil(() => text() === 'status ')
  // Redo first records `status ` as a new step; otherwise the undone `n` would replace it.
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}')
  expect(text()).toBe('status ')
})

it('takes pasted markup as text, and leaves a word alone that is being composed', async () => {
  await userEvent.click(area())
  const data = new DataTransfer()
  data.setData('text/html', '<b>na</b>')
  data.setData('text/plain', 'na')
  const element = area().element()
  element.dispatchEvent(new ClipboardEvent('paste', { clipboardData: data, cancelable: true }))
  expect(element.innerHTML).not.toContain('<b>')
  element.dispatchEvent(new CompositionEvent('compositionstart'))
  await userEvent.keyboard('me')
  // The letters are in the area, but it isn't read back into blocks before the composition ends.
  expect(element.querySelector('.v-search-block-category')).toBeNull()
  element.dispatchEvent(new CompositionEvent('compositionend'))
  expect(element.querySelector('.v-search-block-category')?.textContent).toBe('name')
})

it('says that a query makes no sense, until the next edit', async () => {
  await userEvent.click(area())
  await userEvent.keyboard('status = {Escape}{Enter}')
  // Each edit reports false, so only the last call tells the verdict on `status = `, whose
  // operator lacks a right side.
  await vi.waitUntil(() => failed.mock.lastCall?.[0] === true)
  expect(searched.mock.calls[0]![0]).toBe(false)
  await userEvent.click(area())
  await userEvent.keyboard('open')
  expect(document.querySelector('.v-search.has-error')).toBeNull()
})

it('shows the query that its owner holds, and lets it be typed on', async () => {
  const query = ref<readonly Block[]>([new Block('fo')])
  mount(() => (
    <SemanticSearch
      placeholder="Held"
      modelValue={query.value}
      fetchOperators={() => []}
      fetchValueTypes={() => []}
      groupingInfo={{}}
      onValue={(_, blocks) => {
        // Hands back the field's own blocks. Taken for new ones, they would be redrawn without
        // restoring the caret, and `ot` would go astray.
        query.value = blocks
      }}
    />
  ))
  const held = page.getByRole('searchbox', { name: 'Held' })
  await userEvent.click(held)
  await userEvent.keyboard('{End}ot')
  expect(held.element().textContent).toBe('foot')
})

it('offers nothing while its owner fills it', async () => {
  const query = ref('sta')
  const search = { fetchOperators: () => [], fetchValueTypes: () => [], groupingInfo: {} }
  const categories = [word('status')]
  mount(() => (
    <SemanticSearch placeholder="Filled" {...{ categories, ...search }} text={query.value} />
  ))
  const filled = page.getByRole('searchbox', { name: 'Filled' })
  await expect.element(filled).toHaveTextContent('sta')
  query.value = 'st'
  // Anchored, because a plain `st` would already match the old `sta`.
  await expect.element(filled).toHaveTextContent(/^st$/)
  // Gives a list time to appear, so that its absence means something.
  await nextFrames(2)
  expect(option('status').query()).toBeNull()
})

it('takes its list along when the Tab key leaves it', async () => {
  mount(() => <button type="button">after</button>)
  await userEvent.click(area())
  await expect.element(option('status')).toBeVisible()
  await userEvent.keyboard('{Tab}')
  await expect.element(option('status')).not.toBeInTheDocument()
})

it('takes back the first suggestion that was chosen by mouse', async () => {
  await userEvent.click(area())
  await userEvent.click(option('status'))
  await vi.waitUntil(() => text() === 'status ')
  // Nothing was typed, so no recording was due; undo itself has to record the suggestion before it
  // can step back.
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(text()).toBe('')
})
