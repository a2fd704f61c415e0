/*
 * Walks once through the form in a real browser: it sends it empty, fills it in and resets it. The
 * number of `.has-error` elements inside the host shows how far validation has come.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { App } from 'vue'
import { createGallery } from './gallery.tsx'
import { FullFormSection } from './sections/full-form.tsx'

let gallery: App
let host: HTMLElement

beforeEach(async () => {
  gallery = await createGallery(FullFormSection)
  host = document.body.appendChild(document.createElement('div'))
  gallery.mount(host)
})
afterEach(() => {
  // Unmounted first, while Vue's elements are still in place; then whatever is left in the body is
  // removed, so the next test starts empty.
  gallery.unmount()
  document.body.replaceChildren()
})

it('says what each control lacks, takes what is given and starts again', async () => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const errors = () => [...host.querySelectorAll('.has-error')].length

  await userEvent.click(button('Send'))
  await expect.element(page.getByText('Something is missing.')).toBeVisible()
  expect(errors()).toBe(7)

  await userEvent.fill(page.getByRole('textbox', { name: 'Full name' }), 'Ada')
  await userEvent.click(page.getByRole('combobox', { name: 'Country' }))
  await userEvent.click(page.getByRole('option', { name: 'Denmark' }))
  await userEvent.click(page.getByText('Phone'))
  await userEvent.click(page.getByText('I agree'))
  await userEvent.click(page.getByRole('switch'))
  const fileField = host.querySelector('input[type=file]')!
  await userEvent.upload(fileField, new File(['x'], 'ada.png'))
  const code = host.querySelector('.otp-input-item')!
  await userEvent.click(code)
  await userEvent.keyboard('123456')
  // Polled, since validation follows a change with a delay. Two errors remain after these entries,
  // so the count isn't expected to reach zero.
  await vi.waitUntil(() => errors() === 2)

  await userEvent.click(button('Start again'))
  // Longer than a change waits for its validation
  await new Promise(resolve => setTimeout(resolve, 350))
  expect(errors()).toBe(0)
  const inputs = [...host.querySelectorAll('input')]
  const isChoice = ({ type }: HTMLInputElement) => type === 'radio' || type === 'checkbox'
  // In document order: the first choice is set again, and the other two are off.
  expect(inputs.filter(isChoice).map(({ checked }) => checked)).toEqual([true, false, false])
  const texts = inputs.filter(input => !isChoice(input)).map(({ value }) => value)
  // Emptied fields are dropped, the file field among them; one field starts with '1'.
  expect(texts.filter(Boolean)).toEqual(['1'])
})
