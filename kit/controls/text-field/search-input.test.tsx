/*
 * Tries out in a real browser how the search box opens and closes its advanced panel, and which
 * events its icons send. Each test mounts its own box through `showSearch`, whose listeners write
 * into `told`, so that a test can compare both the kind and the order of the events.
 */
import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#kit/core/testing/mount.ts'
import { SearchInput } from './search-input.tsx'

function showSearch(props: object) {
  const told: string[] = []
  const listeners = {
    onClickIcon: () => told.push('icon'),
    onClickAdvancedIcon: () => told.push('advanced'),
  }
  const panel = { 'advanced-panel': () => <button type="button">Finer settings</button> }
  const host = mount(() => (
    <SearchInput {...props} {...listeners} modelValue="text">
      {panel}
    </SearchInput>
  ))
  // In the order of the document: the left icon is first, and one at the right end comes after it.
  return { told, icons: host.querySelectorAll('.search-filter > .v-icon') }
}

/**
 * A locator searches the page anew at each use, so it can be made before anything is mounted and
 * also finds a panel drawn outside the host.
 */
const panel = page.getByText('Finer settings')

it('opens its panel by the icon and closes it by a click into the text', async () => {
  const { told, icons } = showSearch({ advanced: true })
  await userEvent.click(icons[0]!)
  await expect.element(panel).toBeVisible()
  await userEvent.click(panel)
  await expect.element(panel).toBeVisible()
  await userEvent.click(page.getByRole('textbox'))
  await expect.element(panel).not.toBeInTheDocument()
  // The icon that opens the panel sends only its own event, not `click-icon` as well.
  expect(told).toEqual(['advanced'])
})

it('has the keys again when Escape closes the panel', async () => {
  const { icons } = showSearch({ advanced: true })
  await userEvent.click(icons[0]!)
  // Takes the focus away from the text first; otherwise finding it there at the end would prove
  // little.
  await userEvent.click(panel)
  await userEvent.keyboard('{Escape}')
  await expect.element(panel).not.toBeInTheDocument()
  await expect.element(page.getByRole('textbox')).toHaveFocus()
})

it('has the icon of the panel at the end if its owner wants', async () => {
  const { told, icons } = showSearch({ advanced: { icon: 'right' }, disabled: true })
  await userEvent.click(icons[0]!)
  await userEvent.click(icons[1]!)
  await expect.element(panel).not.toBeInTheDocument()
  expect(told).toEqual(['icon', 'advanced'])
})
