/*
 * Runs the whole demo in a browser, with its real markup and styles, and uses it as a person
 * would: by keyboard, by a button and by a sheet's tab.
 */
import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import html from './index.html?raw'
import './demo.css'
// Loaded ahead of the test, which has its time for the page alone
import '../../index.ts'

it('opens, and takes edits, undo and other sheets', async () => {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  // This has to come before the import, because demo.ts looks for its elements while it loads.
  document.body.replaceChildren(...body.children)
  await import('./demo.ts')
  const bar = document.querySelector('#formula-bar')!
  const grid = page.elementLocator(document.querySelector('#grid')!)
  const cell = (name: string) => grid.getByRole('textbox', { name, exact: true })
  expect(bar.textContent).toBe('Fruit')
  await expect.element(cell('A1 Fruit')).toHaveFocus()
  // Enter moves on to A3, so ArrowUp goes back to A2, whose new text the bar should then show.
  await userEvent.keyboard('{ArrowDown}Quinces{Enter}{ArrowUp}')
  await expect.poll(() => bar.textContent).toBe('Quinces')
  await userEvent.click(page.getByRole('button', { name: 'Undo' }))
  await expect.poll(() => bar.textContent).toBe('Pears')
  await expect.element(cell('A2 Pears')).toHaveFocus()
  await userEvent.click(page.getByText('Sales', { exact: true }))
  await expect.poll(() => bar.textContent).toBe('Orchard')
})
