/*
 * Tries parts of the gallery in a real browser, with real keys and pointer moves. Each test mounts
 * the whole gallery or one section through `open`, which keeps the app in `gallery` so that it can
 * be unmounted afterwards. Since focus, popups and scrolling settle later, the tests wait for a
 * state before they go on.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { App, Component } from 'vue'
import { createGallery } from './gallery.tsx'
import { MenusSection } from './sections/menus.tsx'
import { PopupsSection } from './sections/popups.tsx'
import { ScrollingSection } from './sections/scrolling.tsx'

let gallery: App

/** The whole gallery, or a section alone */
async function open(section?: Component) {
  gallery = await createGallery(section)
  gallery.mount(document.body.appendChild(document.createElement('div')))
}
afterEach(() => {
  gallery.unmount()
  document.body.replaceChildren()
})

const text = (content: string) => page.getByText(content, { exact: true })
/**
 * The buttons that open menus and popups have the role combobox, so they are looked up by that and
 * not as buttons.
 */
const button = (name: string) => page.getByRole('combobox', { name }).element() as HTMLElement
const press = (keys: string) => userEvent.keyboard(keys)
/**
 * Keys go to whatever has the focus, so a test must wait for the right element before it presses
 * the next one.
 */
const whenFocused = (content: string) =>
  vi.waitUntil(() => document.activeElement?.textContent === content)

it('opens a menu and its child menu, chooses there and comes back, all by keyboard', async () => {
  await open(MenusSection)
  button('File').focus()
  await press('{ArrowDown}')
  // The text of an item and its shortcut run together in `textContent`.
  await whenFocused('OpenCtrl+O')
  // Two steps down reach the third item, and the right arrow opens its child menu with the focus
  // on 'Document'.
  await press('{ArrowDown}{ArrowDown}{ArrowRight}')
  await whenFocused('Document')
  await press('{ArrowDown}{Enter}')
  await whenFocused('File')
  await expect.element(text('Chosen: Picture')).toBeVisible()
  expect(document.querySelector('.v-menu')).toBeNull()
})

it('shows a tooltip where the pointer rests, and takes it away', async () => {
  await open(PopupsSection)
  await userEvent.hover(text('Below'))
  const tip = text('In the middle, with an arrow')
  await expect.element(tip).toBeVisible()
  // Moving the pointer to another text is what ends the hover.
  await userEvent.hover(text('Tooltips'))
  await expect.element(tip).not.toBeInTheDocument()
})

it('turns a popup to the other side of its button where the container ends', async () => {
  await open(PopupsSection)
  await userEvent.click(text('bottom left'))
  const popup = text('tl->bl')
  await expect.element(popup).toBeVisible()
  const { bottom } = popup.element().getBoundingClientRect()
  // The popup would hang below its button; turned over, its lower edge is no deeper than the
  // button's upper one.
  expect(bottom).toBeLessThanOrEqual(button('bottom left').getBoundingClientRect().top)
})

it('draws the rows in view of a list of a thousand', async () => {
  await open(ScrollingSection)
  const view = text('Row 1').element().closest('.v-scrollbar-view')!
  // The full height, 28 px for each of the thousand rows, must be there first, or the view
  // couldn't scroll to the end.
  await vi.waitUntil(() => view.scrollHeight === 28_000)
  view.scrollTop = 28_000
  await expect.element(text('Row 1000')).toBeVisible()
  // Reaching the last row isn't enough: few rows may be in the DOM at once.
  expect(view.querySelectorAll('.row').length).toBeLessThan(40)
})

it('says what is missing when a required field is left, in the language that is chosen', async () => {
  await open()
  await page.getByLabelText('Language').selectOptions('ger')
  // Waits for the new locale, so that the message is made in German.
  await vi.waitUntil(() => gallery.config.globalProperties.$i18nManager?.locale === 'ger')
  const name = page.getByLabelText('Name', { exact: true })
  await userEvent.click(name)
  // Leaving the empty field starts its validation; the message appears on hovering.
  await press('{Tab}')
  await vi.waitUntil(() => name.element().closest('.has-error'))
  await userEvent.hover(name)
  await expect.element(text('Dieses Feld ist erforderlich.')).toBeVisible()
})

it('has a name for every button', async () => {
  await open()
  // The pattern matches an empty accessible name. Comparing the markup makes a failure show which
  // buttons lack one.
  const nameless = page.getByRole('button', { name: /^$/ }).elements()
  expect(nameless.map(element => element.outerHTML)).toEqual([])
})

it('opens at its top, with a list of its sections', async () => {
  await open()
  const view = document.querySelector('.gallery-scroller > .v-scrollbar-view')!
  // What shows a choice of its own does so within this time.
  await new Promise(resolve => setTimeout(resolve, 500))
  expect(view.scrollTop).toBe(0)
  await userEvent.click(page.getByRole('link', { name: 'Windows' }))
  // Repeated until it holds, as the scrolling may take a while after the click.
  await vi.waitFor(() => expect(view.scrollTop).toBeGreaterThan(1000))
})
