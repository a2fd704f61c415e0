import { expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { click, settle, showTable } from '../testing/show-table.tsx'
import { rowsInWindow } from './group-window.ts'
import { SlideUpDown } from './slide-up-down.tsx'

const rows = () =>
  [
    ['a1', 'a'],
    ['b1', 'b'],
    ['a2', 'a'],
    ['a3', 'a'],
    ['b2', 'b'],
  ].map(([name, kind], id) => ({ id, name, kind, on: id === 0 }))

const grouped = (groupInfo = {}) => ({
  columns: [{ field: 'name' }, { field: 'on', action: 'enable' }],
  currentData: rows(),
  groupTable: true,
  groupInfo: { category: 'kind', ...groupInfo },
})

it.each([
  ['two open ones', [5, 3], { start: 0, end: 6 }, ['0-5', '0-1']],
  ['a folded one between', [5, 0, 3], { start: 4, end: 8 }, ['4-5', '0-0', '0-2']],
  ['far below', [100, 100], { start: 150, end: 170 }, ['0-0', '49-70']],
] as const)('lays a window over categories: %s', (_, counts, window, drawn) => {
  expect(rowsInWindow(counts, window).map(({ start, end }) => `${start}-${end}`)).toEqual(drawn)
})

it('has a box that stands for its category, from its last full state on', async () => {
  const { table, host } = await showTable(grouped({ action: 'enable', actionField: 'on' }))
  const box = host.querySelector('.v-table-group-node-group-title .v-checkbox-wrapper')!
  const state = () => [box.className.match(/\b(checked|indeterminate)\b/)?.[0], ...onRows()]
  const onRows = () => table.rowList.map(row => (row as { on: boolean }).on)
  expect(state()).toEqual(['indeterminate', true, false, false, false, false])
  click(box)
  await settle()
  expect(state()).toEqual(['checked', true, false, true, true, false])
  click(box)
  await settle()
  expect(state()).toEqual([undefined, false, false, false, false, false])
})

it('moves by key from category to category, and up into the header', async () => {
  const { table, host } = await showTable(grouped())
  host.querySelector<HTMLElement>('th')!.focus()
  const focused = () => document.activeElement?.textContent
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}')
  expect([focused(), [...table.selectIndexes]]).toEqual(['b1', ['b:0']])
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  expect(focused()).toBe('b2')
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  expect(focused()).toBe('a3')
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowUp}')
  expect([document.activeElement?.tagName, table.selectIndexes.size]).toEqual(['TH', 0])
})

it('extends a range over categories, and folds one away with its rows', async () => {
  const { table, host, cells } = await showTable({ ...grouped(), selectionMode: 'file-list' })
  const rowOf = (name: string) =>
    [...host.querySelectorAll('tbody tr')].find(row => row.textContent === name)!
  click(rowOf('a2'))
  click(rowOf('b1'), { shiftKey: true })
  expect([...table.selectIndexes]).toEqual(['a:1', 'a:2', 'b:0'])
  click(host.querySelector('.v-table-group-node-group-title')!)
  await vi.waitFor(() => expect(cells()).toEqual(['b1', 'b2']))
})

it('ends its slide though the box is hidden meanwhile', async () => {
  const expand = ref(false)
  const hidden = ref(false)
  const events: string[] = []
  mount(() => (
    <div style={{ display: hidden.value ? 'none' : 'block' }}>
      <SlideUpDown
        expand={expand.value}
        duration={60}
        onExpand={() => events.push('expand')}
        onCollapse={() => events.push('collapse')}
      >
        {{ default: () => <p>Text</p> }}
      </SlideUpDown>
    </div>
  ))
  expand.value = true
  await nextTick()
  await nextTick()
  hidden.value = true
  await vi.waitFor(() => expect(events).toEqual(['expand']))
  expand.value = false
  await vi.waitFor(() => expect(events).toEqual(['expand', 'collapse']))
})
