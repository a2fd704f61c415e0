/*
 * Mounts the pager in a real browser and checks which pages it lists, what it emits and where the
 * focus goes. Most tests use showPager, which plays an owner that holds the page and hands back
 * what the pager emits. Others mount the pager directly, to see what it does when the page is not
 * handed back. The texts for the totals are tested as a plain function, without mounting.
 */
import { expect, it, vi } from 'vitest'
import { page as screen, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { prepareApp } from '../data-table/testing/show-table.tsx'
import { Pagination } from './pagination.tsx'
import { totalText, totalTextFormats } from './total-text.ts'

/** A pager whose owner passes every value back, and what it emitted */
function showPager(props: Record<string, unknown>, first = 1) {
  const page = ref(first)
  const emitted: unknown[] = []
  const listeners = {
    'onUpdate:modelValue': (next: number) => {
      emitted.push(next)
      page.value = next
    },
  }
  const host = mount(
    () => <Pagination {...props} modelValue={page.value} {...listeners} />,
    prepareApp,
  )
  // Read from the class and not from the text, because places without a page are empty. The
  // pattern allows a minus, as such places can have numbers below 0.
  const listed = () =>
    [...host.querySelectorAll('.v-pagination-item')].map(
      item => /item-(-?\d+)/.exec(item.className)?.[1],
    )
  const press = async (name: string) => {
    host.querySelector<HTMLElement>(`.v-pagination-${name}`)!.click()
    // A switch waits for beforeSwitchPage even if there is none, so the result is not there right
    // after the click.
    await vi.waitFor(() => nextTick())
    await nextTick()
  }
  return { host, page, emitted, listed, press }
}

it('lists the pages around the current one, with room for those that do not exist', async () => {
  const { page, listed } = showPager({ total: 95 })
  // 95 items make 10 pages. The list starts two before page 1, and -1 and 0 are just empty places.
  expect(listed()).toEqual(['-1', '0', '1', '2', '3'])
  page.value = 6
  await nextTick()
  expect(listed()).toEqual(['4', '5', '6', '7', '8'])
  // Three pages are fewer than the five places, so none is left empty.
  expect(showPager({ total: 30 }).listed()).toEqual(['1', '2', '3'])
  expect(showPager({ endless: true }, 7).listed()).toEqual(['5', '6', '7', '8', '9'])
})

it('moves by five pages and stops at the ends', async () => {
  const { page, press } = showPager({ total: 100 }, 8)
  await press('next')
  // 8 + 5 = 13 is held to the last page, 10.
  expect(page.value).toBe(10)
  page.value = 3
  await nextTick()
  await press('prev')
  // 3 - 5 = -2 is held to the first page.
  expect(page.value).toBe(1)
})

it('stays where it is when the owner refuses, also later', async () => {
  const { emitted, press } = showPager({ total: 100, beforeSwitchPage: async () => false })
  await press('last')
  // A refused request leaves the current page alone, so its watcher has nothing to report.
  expect(emitted).toEqual([])
})

it('goes back to the first page when its own is gone', async () => {
  const total = ref(95)
  const onPage = vi.fn()
  const listeners = { 'onUpdate:modelValue': onPage }
  // This owner sticks to page 9 whatever is emitted. With 20 items there are 2 pages, and the
  // pager has to report page 1 once.
  mount(() => <Pagination total={total.value} modelValue={9} {...listeners} />, prepareApp)
  total.value = 20
  await nextTick()
  await nextTick()
  expect(onPage.mock.calls).toEqual([[1]])
})

it('goes back to the first page also where no owner holds the page', async () => {
  const total = ref(95)
  // Without a modelValue the pager starts at its default, 1, and keeps the page itself.
  const host = mount(() => <Pagination total={total.value} />, prepareApp)
  host.querySelector<HTMLElement>('.v-pagination-last')!.click()
  const current = () => host.querySelector('.v-pagination-item-active')?.textContent
  await vi.waitFor(() => expect(current()).toBe('10'))
  total.value = 20
  await nextTick()
  expect(current()).toBe('1')
})

it('is one row of buttons for the arrow keys', async () => {
  const { host, page } = showPager({ total: 95 })
  const focused = () => (document.activeElement as HTMLElement).dataset.button
  host.querySelector<HTMLElement>('.v-pagination-item-1')!.focus()
  await userEvent.keyboard('{ArrowLeft}')
  // On page 1 the arrows to the left are disabled and cannot be reached, so the focus stays on the
  // button it had.
  expect(focused()).toBe('1')
  await userEvent.keyboard('{ArrowRight}{Enter}')
  await vi.waitFor(() => expect(page.value).toBe(2))
  // From page 2 the focus passes 3, 4 and the next arrow to the last one in four steps; the fifth
  // must not lead out of the row or round to its start.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}')
  expect(focused()).toBe('last')
})

it('goes on when a key is released that was pressed on the same arrow, and not elsewhere', async () => {
  const { host, page } = showPager({ total: 95, pageShiftUnit: 1 })
  const next = host.querySelector<HTMLElement>('.v-pagination-next')!
  // The first arrow is disabled on page 1, but its tabindex of -1 still lets a script focus it.
  host.querySelector<HTMLElement>('.v-pagination-first')!.focus()
  await userEvent.keyboard('{Enter>}')
  next.focus()
  // The next arrow gets the release without the press before it, which must not count.
  await userEvent.keyboard('{/Enter}')
  await nextTick()
  expect(page.value).toBe(1)
  next.focus()
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(page.value).toBe(2))
})

it.each([
  ['total', { total: 1 }, '1 item'],
  ['range', { start: 0, end: 10 }, '0-10 items'],
  ['filter', { filteredCount: '1' }, '1 item'],
  [
    'select',
    { selectedCount: 3, total: 10 },
    '<span class="selected-item">3</span> / 10 items chosen',
  ],
] as const)('tells the numbers of the mode "%s"', (mode, given, text) => {
  // Numbers that a case does not name are 0, so its text can come only from those it gives.
  const counts = { start: 0, end: 0, total: 0, filteredCount: 0, selectedCount: 0, ...given }
  const words = { item: 'item', items: 'items' }
  expect(totalText(totalTextFormats('chosen')[mode], mode, counts, words)).toBe(text)
})

it('names its buttons for those who hear them', async () => {
  showPager({ total: 95 })
  // Only the button of the current page has "aria-pressed" set to true.
  await expect.element(screen.getByRole('button', { pressed: true })).toHaveTextContent('1')
})
