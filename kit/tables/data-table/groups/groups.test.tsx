/*
 * Tests grouped tables, tree rows and the sliding box in a real browser, since many of them depend
 * on layout, focus or transitions. Most mount a table from the `grouped` settings, act on it by
 * click or key, wait with `settle` and then compare the DOM with the table's own state. The
 * arithmetic of the scroll window is tested without a table, and the sliding box is mounted alone
 * with refs that play its owner.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, markRaw, nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { click, settle, showTable } from '../testing/show-table.tsx'
import { drawnRowsIn } from './drawn-rows.ts'
import { SlideUpDown } from './slide-up-down.tsx'
import { TreeRow } from './tree-row.tsx'

/**
 * The kinds are mixed on purpose: grouped, the rows show as a1, a2, a3, b1, b2, which differs from
 * their order in the data. Only a1 is on, so category "a" starts as "some" and "b" as off. Each
 * call builds new objects, because tests write to `on`.
 */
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

// A category begins after the rows before it plus one place for each title between. With 5 and 3
// rows the second begins at 6, so a window ending at 6 takes one row of it. With 100 and 100 it
// begins at 101, and the window from 150 to 170 covers its rows 49 up to, but without, 70.
it.each([
  ['two open ones', [5, 3], { start: 0, end: 6 }, ['0-5', '0-1']],
  ['a folded one between', [5, 0, 3], { start: 4, end: 8 }, ['4-5', '0-0', '0-2']],
  ['far below', [100, 100], { start: 150, end: 170 }, ['0-0', '49-70']],
] as const)('lays a window over categories: %s', (_, counts, window, drawn) => {
  expect(drawnRowsIn(counts, window).map(({ start, end }) => `${start}-${end}`)).toEqual(drawn)
})

it('draws the rows in view of long categories, wherever the view is', async () => {
  // Three categories of 334, 333 and 333 rows, so the scroll positions below reach far beyond what
  // is drawn at first.
  const currentData = Array.from({ length: 1000 }, (_, id) => ({
    id,
    name: `row ${id}`,
    kind: id % 3,
  }))
  const { host, table } = await showTable({ ...grouped(), currentData, virtualScroll: true })
  const view = table.scrollbar()!.getScrollEl()!
  for (const top of [0, 5000, 9600, 9900, 29_000]) {
    view.scrollTop = top
    await settle()
    await settle()
    const area = view.getBoundingClientRect()
    // Titles count as well as rows, because either may lie at an edge of the view.
    const shown = [...host.querySelectorAll('tbody tr, .v-table-group-node-group-title')]
      .map(element => element.getBoundingClientRect())
      .filter(({ bottom, top: rowTop }) => bottom > area.top && rowTop < area.bottom)
    // The first visible element must reach the top edge and the last one the bottom edge;
    // otherwise the user would see a blank strip there.
    expect(shown[0]!.top).toBeLessThanOrEqual(area.top)
    expect(shown.at(-1)!.bottom).toBeGreaterThanOrEqual(area.bottom)
    expect(shown.length).toBeGreaterThanOrEqual(10)
    // Shows that the view is filled by a moving window and not by drawing all 1000 rows.
    expect(host.querySelectorAll('tbody tr').length).toBeLessThan(40)
  }
})

it('has a box that stands for its category, from its last full state on', async () => {
  const { table, host } = await showTable(grouped({ action: 'enable', actionField: 'on' }))
  const box = host.querySelector('.v-table-group-node-group-title .v-checkbox-wrapper')!
  // The first entry is the state of the category's box, undefined when it is off; the others are
  // the `on` members in the order of the data. Category "a" has the rows at 0, 2 and 3, so those
  // at 1 and 4 must stay false throughout.
  const state = () => [box.className.match(/\b(checked|indeterminate)\b/)?.[0], ...onRows()]
  const onRows = () => table.rowList.map(row => (row as { on: boolean }).on)
  expect(state()).toEqual(['indeterminate', true, false, false, false, false])
  click(box)
  await settle()
  expect(state()).toEqual(['checked', true, false, true, true, false])
  click(box)
  await settle()
  expect(state()).toEqual([undefined, false, false, false, false, false])
  // This is the box of row a1 itself: a change in a single row has to find its way back to the box
  // of the category.
  click(host.querySelector('td .v-checkbox-wrapper')!)
  await settle()
  expect(state()).toEqual(['indeterminate', true, false, false, false, false])
})

it('stays where it is when its box is used, until the table is sorted anew or has other rows', async () => {
  const { props, host } = await showTable({
    ...grouped({ action: 'enable', actionField: 'on' }),
    columns: [{ field: 'name' }, { field: 'on', action: 'enable', sort: 'ASC' }],
  })
  const titles = () => [...host.querySelectorAll('.v-table-group-node-group-title')]
  const shown = () => titles().map(title => title.textContent?.trim())
  // Ascending by rank: "b" is off and has 0, "a" is partly on and has 1.
  expect(shown()).toEqual(['b', 'a'])
  // Turns "b" on, which would give it rank 2 and move it below "a" if ranks were taken anew at
  // each click.
  click(titles()[0]!.querySelector('.v-checkbox-wrapper')!)
  await settle()
  expect(shown()).toEqual(['b', 'a'])
  // The new direction makes the ranks be noted again: "b" now has 2 and "a" 1, so descending order
  // leaves "b" first. With the old ranks "a" would come first.
  props.columns = [{ field: 'name' }, { field: 'on', action: 'enable', sort: 'DESC' }]
  await settle()
  expect(shown()).toEqual(['b', 'a'])
  // New rows bring new categories and new ranks: "a" is fully on with 2, "b" is off with 0.
  props.currentData = rows().map(row => ({ ...row, on: row.kind === 'a' }))
  await settle()
  expect(shown()).toEqual(['a', 'b'])
})

it('has a box that selects its rows where it names no column, beside one without a field', async () => {
  const { table, host } = await showTable({
    ...grouped({ action: 'enable' }),
    columns: [{ title: 'Buttons' }, { field: 'name' }],
    selectionMode: 'checkbox',
  })
  click(host.querySelector('.v-table-group-node-group-title .v-checkbox-wrapper')!)
  await settle()
  // The three rows of "a". The column without a field must not be taken for the action column just
  // because `actionField` is undefined as well.
  expect(table.selectIndexes.size).toBe(3)
})

it('marks the rows of a category that its box selects', async () => {
  const { table, host } = await showTable({
    ...grouped({ action: 'enable', actionField: 'on' }),
    columns: [{ field: 'name' }],
    selectionMode: 'checkbox',
  })
  click(host.querySelector('.v-table-group-node-group-title .v-checkbox-wrapper')!)
  await settle()
  // No column has the field "on", so the box works on the selection column. As that column's field
  // is another one, the member `on` of the rows is written in addition to the selection.
  expect([...table.selectIndexes]).toEqual(['a:0', 'a:1', 'a:2'])
  expect(table.rowList.map(row => Reflect.get(row, 'on'))).toEqual([true, false, true, true, false])
})

it('moves by key from category to category, and up into the header', async () => {
  const { table, host } = await showTable(grouped())
  host.querySelector<HTMLElement>('th')!.focus()
  const focused = () => document.activeElement?.textContent
  // Four steps from the header pass a1, a2 and a3 and land on b1; the title between the categories
  // takes no step.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}')
  expect([focused(), [...table.selectIndexes]]).toEqual(['b1', ['b:0']])
  // Only b2 is left below b1, so the second key press has nowhere to go and the focus stays.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  expect(focused()).toBe('b2')
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  expect(focused()).toBe('a3')
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowUp}')
  // Back in the header no row is selected any more.
  expect([document.activeElement?.tagName, table.selectIndexes.size]).toEqual(['TH', 0])
  // Moves into the rows and then focuses the header directly. The next step down has to start at
  // the first row again, not at the one last active.
  host.querySelector<HTMLElement>('td')!.focus()
  await userEvent.keyboard('{ArrowDown}')
  host.querySelector<HTMLElement>('th')!.focus()
  await userEvent.keyboard('{ArrowDown}')
  expect(focused()).toBe('a1')
})

it('selects by key the rows that have no category', async () => {
  const currentData = rows().map(row => ({ ...row, kind: undefined }))
  const { table, host } = await showTable({ ...grouped(), currentData })
  host.querySelector<HTMLElement>('th')!.focus()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  // Rows without a kind form one category, and the second of them has place 1.
  expect([...table.selectIndexes]).toEqual([':1'])
})

it('moves by key past a folded category, whose rows nobody sees', async () => {
  const { table, host } = await showTable(grouped())
  click(host.querySelector('.v-table-group-node-group-title')!)
  await settle()
  host.querySelector<HTMLElement>('th')!.focus()
  // One step leads from the header straight to b1, as the three rows of "a" are folded away, and
  // one step up leads back.
  await userEvent.keyboard('{ArrowDown}')
  expect([document.activeElement?.textContent, [...table.selectIndexes]]).toEqual(['b1', ['b:0']])
  await userEvent.keyboard('{ArrowUp}')
  expect(document.activeElement?.tagName).toBe('TH')
})

it('extends a range over categories, and folds one away with its rows', async () => {
  const { table, host, cells } = await showTable({ ...grouped(), selectionMode: 'file-list' })
  const rowOf = (name: string) =>
    [...host.querySelectorAll('tbody tr')].find(row => row.textContent === name)!
  click(rowOf('a2'))
  click(rowOf('b1'), { shiftKey: true })
  // The range follows the order on screen: from a2 over a3 to b1. In the data b1 stands before a2,
  // and a3 would be left out.
  expect([...table.selectIndexes]).toEqual(['a:1', 'a:2', 'b:0'])
  click(host.querySelector('.v-table-group-node-group-title')!)
  // Waits, because the rows of a folded category stay in the DOM until their slide has ended.
  await vi.waitFor(() => expect(cells()).toEqual(['b1', 'b2']))
})

it('shows the rows below a row of a tree when it is unfolded', async () => {
  const node = { name: 'root', children: [{ name: 'child', leaf: true }] }
  const columns = [{ field: 'name', fn: ({ name }: { name?: unknown }) => <b>{name}</b> }]
  const host = mount(() => <TreeRow {...{ node, columns }} index={0} level={0} />)
  // The arrow has no text of its own. Its name comes from the cell it points to, here an element
  // drawn by the column's `fn`.
  await expect.element(page.getByRole('button', { name: 'root' })).toBeVisible()
  const child = () => host.querySelector('.tree-child')!.parentElement!
  await nextTick()
  // The child row is already rendered while closed, in a box without height, so both rows count.
  expect([host.querySelectorAll('tr').length, child().offsetHeight]).toEqual([2, 0])
  click(host.querySelector('.cell-expandable')!)
  await vi.waitFor(() => expect(child().offsetHeight).toBeGreaterThan(20))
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
  // The first tick starts the slide and the second lets it set the transition. Hiding the box
  // before that would test another path.
  expand.value = true
  await nextTick()
  await nextTick()
  hidden.value = true
  await vi.waitFor(() => expect(events).toEqual(['expand']))
  // A hidden box has a scroll height of 0, so this slide leads from 0px to 0px and settles without
  // any transition.
  expand.value = false
  await vi.waitFor(() => expect(events).toEqual(['expand', 'collapse']))
})

it('settles when it is opened and shut at once by an owner that takes its answers', async () => {
  const expand = ref(false)
  let changes = 0
  const update = {
    'onUpdate:expand': (isOpen: boolean) => {
      // The limit ends the exchange if box and owner should keep correcting each other; the count
      // below then fails instead of the test hanging.
      changes += 1
      if (changes < 50) expand.value = isOpen
    },
  }
  const settled = vi.fn()
  mount(() => (
    <SlideUpDown expand={expand.value} duration={60} {...update} onExpand={settled}>
      {{ default: () => <p>Text</p> }}
    </SlideUpDown>
  ))
  expand.value = true
  await nextTick()
  // Comes while the box is still opening, so the box answers once with true and goes on to open.
  expand.value = false
  await vi.waitFor(() => expect(settled).toHaveBeenCalled())
  expect([expand.value, changes]).toEqual([true, 1])
})

it('says where a cell stands in its category', async () => {
  const rows = ['a1', 'b1', 'b2'].map(name => ({ name, kind: name.charAt(0) }))
  const { host, emitted } = await showTable(
    {
      columns: [{ field: 'name' }],
      currentData: rows,
      groupTable: true,
      groupInfo: { category: 'kind' },
    },
    { heard: ['cell-click'] },
  )
  click([...host.querySelectorAll('tbody td')].at(-1)!)
  // b2 is the third row of the table but the second of its category, hence 1 and not 2.
  expect(emitted[0]?.[3]).toBe(1)
})

it('gives the category to rows that an app draws itself', async () => {
  // Declares the category under both spellings, as an app's row component may use either one.
  const Row = defineComponent({
    props: { item: Object, index: Number, category: Object, categroy: Object },
    render() {
      return <tr>{[this.category?.key, this.categroy?.key, this.item?.name].join(' ')}</tr>
    },
  })
  // `markRaw` keeps Vue from turning the component definition into a reactive object on its way
  // through the props.
  const { host } = await showTable({ ...grouped(), defaultBodyRow: markRaw(Row) })
  const texts = [...host.querySelectorAll('tbody tr')].map(row => row.textContent)
  expect(texts).toEqual(['a a a1', 'a a a2', 'a a a3', 'b b b1', 'b b b2'])
})
