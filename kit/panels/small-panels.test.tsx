/*
 * Tries out four small panels in a real browser: a menu, an expandable row, a board that can be
 * resized and a segmented progress bar. Each test mounts its own panel and uses it by key, pointer
 * or layout. Results that come only after a render or a measurement are polled for.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#kit/core/testing/mount.ts'
import { EditMenu } from './edit-menu/edit-menu.tsx'
import { ExpandableItem } from './expandable-item/expandable-item.tsx'
import { InfoBoard } from './info-board/info-board.tsx'
import { ProgressBar } from './progress-bar/progress-bar.tsx'

it('leads from an action to those below it, by key alone', async () => {
  const pressed = vi.fn()
  const subItems = [{ display: 'As a link', value: 'link' }]
  const items = [{ display: 'Share', value: 'share', subItems }]
  mount(() => <EditMenu items={items} onClickItem={pressed} />)
  page.getByRole('button', { name: 'Share' }).element().focus()
  await userEvent.keyboard('{Enter}')
  // The second Enter goes to whatever has the focus, so the sub-item must have it first.
  await expect.element(page.getByRole('button', { name: 'As a link' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  // Each press reports just the item itself, and opening the sub-items counts as a press of their
  // parent.
  expect(pressed.mock.calls).toEqual([[items[0]], [subItems[0]]])
})

it('opens a row by its button, but not while it is disabled', async () => {
  const slots = { detail: () => <input aria-label="Details" /> }
  mount(() => [
    <ExpandableItem title="Backup" expanded={false}>
      {slots}
    </ExpandableItem>,
    <ExpandableItem title="Off" disabled>
      {slots}
    </ExpandableItem>,
  ])
  await expect.element(page.getByLabelText('Details')).not.toBeInTheDocument()
  page.getByRole('button', { name: 'Backup' }).element().focus()
  await userEvent.keyboard('{Enter}')
  // The space in the text matters: typed in the content, it has to reach the input and not work
  // the row.
  await userEvent.type(page.getByLabelText('Details'), 'a b')
  await expect.element(page.getByLabelText('Details')).toHaveValue('a b')
  // Without `force` the click would wait for the button to become enabled. The one input left
  // afterwards is that of the open row.
  await userEvent.click(page.getByRole('button', { name: 'Off' }), { force: true })
  expect(page.getByLabelText('Details').elements()).toHaveLength(1)
})

// The board starts at 100 px, and dragging up makes it higher: 50 px up gives 150. Going 500 px up
// stops at `maxHeight`, and 500 px down stops at 42.
it.each([
  { by: -50, height: 150 },
  { by: -500, height: 300 },
  { by: 500, height: 42 },
])('makes a board $height px high when its edge is dragged by $by', async ({ by, height }) => {
  const host = mount(() => <InfoBoard defaultExpand height="100" maxHeight={300} />)
  const bar = host.querySelector('.info-board-indicator')!
  const press = (type: string, clientY: number) =>
    bar.dispatchEvent(new MouseEvent(type, { clientY, bubbles: true, cancelable: true }))
  press('mousedown', 600)
  press('mousemove', 600 + by)
  press('mouseup', 600 + by)
  const board = host.querySelector<HTMLElement>('.board-content > div')!
  await expect.poll(() => board.offsetHeight).toBe(height)
  expect(document.querySelector('.info-board-dragging-indicator')).toBeNull()
})

// In 400 px, 0.01 percent is 0.04 px wide, while the others get 160 and 120. The ids are all empty
// and the colours equal, so only the place can tell the segments apart.
it('leaves out a segment too narrow to see, and no other of its colour', async () => {
  const segments = [0.01, 40, 30].map(value => ({ id: '', value, color: 'red' }))
  const host = mount(() => <ProgressBar style="width: 400px" percent={segments} />)
  const widths = () =>
    [...host.querySelectorAll<HTMLElement>('.segment-inner')].map(({ style }) => style.width)
  await expect.poll(widths).toEqual(['40%', '30%'])
})
