/*
 * Mounts lists, paths and toolbars in boxes of a set pixel width and checks what they fold away,
 * in which order, and what comes back. The outcome rests on measured element widths, so these
 * tests need real layout. Folding settles some time after mounting or resizing, which is why most
 * expectations are polled with `vi.waitFor`. The stages of a path's folding are also checked
 * without a DOM, by walking `foldFurther` and `buildRow` directly.
 */
import { describe, expect, it, vi } from 'vitest'
import { nextTick, reactive, ref, shallowRef } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { Breadcrumb } from './breadcrumb.tsx'
import {
  buildRow,
  type DisplayItem,
  foldFurther,
  type RowFold,
  unfolded,
} from './breadcrumb-row.ts'
import { type ListedItem, OverflowList, type OverflowState } from './overflow-list.tsx'
import { OverflowToolbar } from './overflow-toolbar.tsx'

/**
 * Ids equal positions, so an expected list such as 3, 4 names the last two of five items.
 */
const names = (count: number) => Array.from({ length: count }, (_, index) => ({ id: index }))

/** Items of 50 px and a sign of 30 px for those that are hidden, in a row of `width` px */
function showList(props: { items: readonly ListedItem[]; [name: string]: unknown }, start: number) {
  // Both are refs so that a test can resize the box or swap the items after mounting. `items`
  // stands after the spread in the JSX and so overrides the fixed `props.items`.
  const width = ref(start)
  const items = shallowRef(props.items)
  let state: OverflowState = { visibleItems: [], overflowItems: [] }
  const slots = {
    default: ({ item }: { item: ListedItem }) => (
      <b style="display: block; width: 50px">{item.id}</b>
    ),
    'overflow-item': () => <i style="width: 30px">…</i>,
    'overflow-end-anchor': (now: OverflowState) => {
      // The anchor slot is used as a probe: it receives the list's state whenever it is rendered,
      // stores it and draws nothing.
      state = now
    },
  }
  mount(() => (
    <div style={{ width: `${width.value}px` }}>
      <OverflowList {...props} items={items.value}>
        {slots}
      </OverflowList>
    </div>
  ))
  // Polls until exactly these ids are hidden, in this order; without arguments, until none is. The
  // state also starts out empty, so `hidden()` proves something only after an earlier call has
  // seen hidden items.
  const hidden = (...ids: number[]) =>
    vi.waitFor(() => expect(state.overflowItems.map(({ id }) => id)).toEqual(ids))
  return { width, items, hidden }
}

describe('a list that overflows', () => {
  it('counts the sign for hidden items, and shows all again where there is room', async () => {
    // Four items alone would fit into 201 px (200), but with the sign they need 230, so three stay
    // (180). At 100 px only one fits beside the sign (80).
    const { width, items, hidden } = showList({ items: names(5) }, 201)
    await hidden(3, 4)
    width.value = 100
    await hidden(1, 2, 3, 4)
    // All five need 250 px and no sign, so 252 is enough. A sixth makes 300, and then four and the
    // sign (230) are what fits.
    width.value = 252
    await hidden()
    items.value = names(6)
    await hidden(4, 5)
  })

  it('hides from the start, but never the last ones that must stay', async () => {
    // Four items need 200 px; at 190 three and the sign (180) fit, so the first one goes. At 40 px
    // not even one item fits, yet the minimum of two keeps 2 and 3 visible.
    const props = { items: names(4), collapseDirection: 'start', minVisibleItemsNum: 2 }
    const { width, hidden } = showList(props, 190)
    await hidden(0)
    width.value = 40
    await hidden(0, 1)
  })
})

describe('a path', () => {
  const items = ['Home', 'Projects', 'Summer', 'Pictures'].map(display => ({
    id: display,
    display,
  }))

  it('gives up its middle first, from the start on, then the length of its ends', () => {
    const rows: string[] = []
    // Walks through every stage, from the unfolded row on; `foldFurther` ends the loop by giving
    // undefined once nothing is left to fold.
    for (let fold: RowFold | undefined = unfolded; fold; fold = foldFurther(fold, items.length)) {
      // Dividers would only clutter the expected rows. A "~" marks a name that may be cut off.
      const row = buildRow(items, fold, undefined).filter(({ type }) => type !== 'divider')
      const short = (item: DisplayItem) => ('ellipsis' in item && item.ellipsis ? '~' : '')
      rows.push(row.map(item => item.display + short(item)).join(' '))
    }
    expect(rows).toEqual([
      'Home Projects Summer Pictures',
      'Home ... Summer Pictures',
      'Home ... Pictures',
      'Home~ ... Pictures',
      'Home~ ... Pictures~',
    ])
  })

  // The widths are extremes, so the result doesn't hang on the font: at 600 px everything fits, at
  // 20 px nothing does and the row ends at the last stage of folding.
  it.each([
    { width: 600, row: 'Home|Projects|Summer|Pictures', shortened: '' },
    { width: 20, row: 'Home|...|Pictures', shortened: 'Home|Pictures' },
  ])('is "$row" in $width px', async ({ width, row, shortened }) => {
    const host = mount(() => (
      <div style={{ width: `${width}px` }}>
        <Breadcrumb items={items} />
      </div>
    ))
    const texts = (selector: string) =>
      [...host.querySelectorAll(selector)].map(button => button.textContent).join('|')
    // Both texts are compared in one expectation, so polling goes on until they are right at the
    // same moment.
    await vi.waitFor(() =>
      expect([texts('.v-btn'), texts('.v-btn.ellipsis')]).toEqual([row, shortened]),
    )
  })
})

it('keeps the sign of a menu at a name that is cut off', async () => {
  const items = [{ id: 1, display: 'Pictures of the last summer' }]
  const host = mount(() => (
    <div style="width: 90px">
      <Breadcrumb items={items} actionMenuItems />
    </div>
  ))
  // The class appears only once the name has been shortened; edges measured before that would say
  // nothing about a name that is cut off.
  await vi.waitFor(() => expect(host.querySelector('.ellipsis')).not.toBeNull())
  const rightOf = (selector: string) => host.querySelector(selector)!.getBoundingClientRect().right
  expect(rightOf('.action-dropdown')).toBeLessThanOrEqual(rightOf('.v-btn'))
})

it('folds no more of a path than it must', async () => {
  const items = ['Home', 'Projects', 'Summer', 'Pictures'].map(display => ({
    id: display,
    display,
  }))
  const width = ref(600)
  const host = mount(() => (
    <div style={{ width: `${width.value}px` }}>
      <Breadcrumb items={items} />
    </div>
  ))
  const row = () => [...host.querySelectorAll('.v-btn')].map(({ textContent }) => textContent)
  await vi.waitFor(() => expect(row()).toHaveLength(4))
  // The spacer's width at 600 px is taken as the room left over. If it were 200, the rest would
  // need 400 and the box would become 390: 10 px short, which must cost one folder and not two.
  const spare = host.querySelector('.v-breadcrumb-spacer')!.getBoundingClientRect().width
  width.value = 590 - spare
  await vi.waitFor(() => expect(row()).toEqual(['Home', '...', 'Summer', 'Pictures']))
})

it('puts the tools that do not fit into a menu, without a line at its start', async () => {
  const clicked: unknown[] = []
  const items = [
    { id: 'open', title: 'Open' },
    { type: 'divider', id: 'line' },
    { id: 'sort', title: 'Sort', menuItems: [{ id: 'name', title: 'By name' }] },
    { id: 'share', title: 'Share', bind: { onClick: () => clicked.push('own') } },
  ]
  const host = mount(
    () => (
      <div style="width: 140px">
        <OverflowToolbar items={items} onClickItem={item => clicked.push(item.id)} />
      </div>
    ),
    app => {
      app.use(i18nPlugin)
    },
  )
  const buttons = () => [...host.querySelectorAll<HTMLElement>('.v-btn')]
  // "Open" and the button of the menu remain. The line would come first in that menu, where it
  // separates nothing, so it must be left out.
  await vi.waitFor(() => expect(buttons()).toHaveLength(2))
  buttons()[1]!.click()
  await nextTick()
  // Searched for in the whole document, as the menu need not lie inside the toolbar's host.
  await vi.waitFor(() => expect(document.querySelector('.v-menu')).not.toBeNull())
  const entries = [...document.querySelectorAll('.v-menu .title')].map(entry => entry.textContent)
  expect([entries, document.querySelector('.v-menu-item-divider')]).toEqual([
    ['Sort', 'Share'],
    null,
  ])
  // The click is expected to land on "Share", not on "Sort" with its submenu. The item's own
  // `onClick` runs first, then the toolbar's event; both happen during the click, so nothing is
  // awaited.
  document.querySelector<HTMLElement>('.v-menu-item')!.click()
  expect(clicked).toEqual(['own', 'share'])
})

it('opens the menu of the last folder alone, also of a path that changes', async () => {
  const items = (count: number) =>
    ['Home', 'Projects', 'Summer'].slice(0, count).map(display => ({ id: display, display }))
  const path = reactive({ count: 2, actions: [] as { id: string; display: string }[] })
  const host = mount(() => (
    <div style="width: 600px">
      <Breadcrumb items={items(path.count)} actionMenuItems={path.actions} />
    </div>
  ))
  // Clicks the folder of that name and returns how many buttons then show an open menu.
  const press = async (name: string) => {
    const buttons = [...host.querySelectorAll<HTMLElement>('.v-btn')]
    buttons.find(({ textContent }) => textContent === name)!.click()
    await nextTick()
    return document.querySelectorAll('.v-btn-dropdown-shown').length
  }
  // Without actions even the last folder has no menu to open.
  expect(await press('Projects')).toBe(0)
  path.actions = [{ id: 'new', display: 'New folder' }]
  await vi.waitFor(() => expect(host.querySelector('.action')).not.toBeNull())
  expect(await press('Projects')).toBe(1)
  // A third folder makes "Projects" an inner one, so its open menu must vanish and pressing it
  // again must open none.
  path.count = 3
  await vi.waitFor(() => expect(host.querySelectorAll('.v-btn')).toHaveLength(3))
  expect(document.querySelectorAll('.v-btn-dropdown-shown')).toHaveLength(0)
  expect(await press('Projects')).toBe(0)
  expect(await press('Summer')).toBe(1)
})
