import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { App } from 'vue'
import { createGallery } from './gallery.tsx'

let gallery: App

beforeEach(async () => {
  gallery = await createGallery()
  gallery.mount(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  gallery.unmount()
  document.body.replaceChildren()
})

it('says what each control lacks, takes what is given and starts again', async () => {
  const form = page.getByRole('region', { name: 'One form' })
  const button = (name: string) => form.getByRole('button', { name, exact: true })
  const errors = () => [...form.element().querySelectorAll('.has-error')].length

  await userEvent.click(button('Send'))
  await expect.element(form.getByText('Something is missing.')).toBeVisible()
  expect(errors()).toBe(7)

  await userEvent.fill(form.getByRole('textbox', { name: 'Full name' }), 'Ada')
  await userEvent.click(form.getByRole('combobox', { name: 'Country' }))
  await userEvent.click(page.getByRole('option', { name: 'Denmark' }))
  await userEvent.click(form.getByText('Phone'))
  await userEvent.click(form.getByText('I agree'))
  await userEvent.click(form.getByRole('switch'))
  const fileField = form.element().querySelector('input[type=file]')!
  await userEvent.upload(fileField, new File(['x'], 'ada.png'))
  const code = form.element().querySelector('.otp-input-item')!
  await userEvent.click(code)
  await userEvent.keyboard('123456')
  await vi.waitUntil(() => errors() === 2)

  await userEvent.click(button('Start again'))
  // Longer than a change waits for its validation
  await new Promise(resolve => setTimeout(resolve, 350))
  expect(errors()).toBe(0)
  const inputs = [...form.element().querySelectorAll('input')]
  const isChoice = ({ type }: HTMLInputElement) => type === 'radio' || type === 'checkbox'
  expect(inputs.filter(isChoice).map(({ checked }) => checked)).toEqual([true, false, false])
  const texts = inputs.filter(input => !isChoice(input)).map(({ value }) => value)
  expect(texts.filter(Boolean)).toEqual(['1'])
})
