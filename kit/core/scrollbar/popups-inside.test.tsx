/*
 * Opens a button's dropdown menu inside a scrolling area and compares their places on the screen.
 * The area is fixed at the window's corner, so its own edges are known in window coordinates. One
 * group of cases checks that the menu is whole and clear of its button, the last test that it
 * follows the button when the area scrolls.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { AlignManagerPlugin } from '../align/align-manager.ts'
import { Button } from '../button/button.tsx'
import { Menu } from '../menu/menu.tsx'
import { MenuItem } from '../menu/menu-item.tsx'
import { PopupManagerPlugin } from '../popup/popup-manager.ts'
import { mount } from '../testing/mount.ts'
import { Scrollbar } from './scrollbar.tsx'

const names = ['Open', 'Copy', 'Move', 'Share']

/** Opens the menu of a button in a scrolling area, which is fixed at the top of the window. */
async function openMenu(areaHeight: number, above: number, below: number) {
  const menu = () => (
    <Menu>{{ default: () => names.map(title => <MenuItem key={title} title={title} />) }}</Menu>
  )
  const content = () => [
    <div style={{ height: `${above}px` }} />,
    <Button type="dropdown">{{ default: () => 'Actions', dropdown: menu }}</Button>,
    <div style={{ height: `${below}px` }} />,
  ]
  const host = mount(
    () => (
      <div style={{ position: 'fixed', inset: '0 auto auto 0', height: `${areaHeight}px` }}>
        <Scrollbar>{{ default: content }}</Scrollbar>
      </div>
    ),
    app => app.use(AlignManagerPlugin).use(PopupManagerPlugin),
  )
  const button = page.getByRole('combobox')
  await userEvent.click(button)
  // Focus on the first entry tells that the menu is open; only then is there something to measure.
  await vi.waitUntil(() => document.activeElement?.textContent === 'Open')
  const placeOf = (element: Element) => element.getBoundingClientRect()
  return {
    view: host.querySelector('.v-scrollbar-view')!,
    // Searched in the whole document, as the menu isn't drawn inside the area. Both places are
    // functions, so that each call measures anew.
    menu: () => placeOf(document.querySelector('.v-menu')!),
    button: () => placeOf(button.element()),
  }
}

// In the second case the button begins at 350 of 400 px, which leaves less than 50 px below it for
// a menu of at least 128 px. In the third the whole area is lower than the menu.
it.each([
  { name: 'of little content', areaHeight: 400, above: 0, below: 0 },
  { name: 'low in the view of much', areaHeight: 400, above: 350, below: 2000 },
  { name: 'of two lines', areaHeight: 60, above: 0, below: 30 },
])('shows the whole menu of a button in an area $name', async ({ areaHeight, above, below }) => {
  const opened = await openMenu(areaHeight, above, below)
  const [menu, button] = [opened.menu(), opened.button()]
  // Four entries of 30 px, or of 40 for fingers, and the edges
  expect(menu.height).toBeGreaterThanOrEqual(128)
  expect(menu.top).toBeGreaterThanOrEqual(0)
  // The menu may pass the lower edge of the area, but then by no more than hanging right below its
  // button takes, with a pixel for rounding.
  expect(menu.bottom).toBeLessThanOrEqual(Math.max(areaHeight, button.bottom + menu.height + 1))
  expect(menu.bottom <= button.top || menu.top >= button.bottom).toBe(true)
})

it('keeps a menu at its button that is drawn outside the area and scrolls inside it', async () => {
  const opened = await openMenu(200, 100, 300)
  const gap = () => Math.round(opened.menu().top - opened.button().bottom)
  const before = gap()
  // The button starts 100 px down in a view of 200 px, so after 60 px it is still in sight, at 40
  // px.
  opened.view.scrollTop = 60
  await vi.waitFor(() => expect([opened.view.scrollTop, gap()]).toEqual([60, before]))
})
