/*
 * Tests the picker in a real browser, with real keys and clicks, and the colour conversions as
 * plain functions.
 */
import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { ColorPicker } from './color-picker.tsx'
import { type ColorOption, toHex, toHsv, toRgb } from './color-values.ts'

/**
 * Plays the owner: each update is written to the ref and passed back as `modelValue`, without
 * which the picker would stay empty.
 */
function showPicker(props: object) {
  const color = ref('')
  const onUpdate = {
    'onUpdate:modelValue': (next: string) => Object.assign(color, { value: next }),
  }
  mount(() => <ColorPicker {...props} {...onUpdate} modelValue={color.value} />)
  return color
}

const lists = { commonOptions: ['red', 'blue'], options: ['#FFFFFF', '#000000'] }

it('is used by key alone: opens, moves by one and by rows, keeps to the ends, closes', async () => {
  const color = showPicker(lists)
  page.getByRole('combobox').element().focus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('menu').first()).toHaveFocus()
  const seen: string[] = []
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowDown', 'ArrowRight', 'ArrowUp']) {
    await userEvent.keyboard(`{${key}}`)
    seen.push(color.value)
  }
  // Four colours are fewer than a row step covers, so down from blue stops at the last and up from
  // there at the first, red.
  expect(seen).toEqual(['red', 'blue', '#000000', '#000000', 'red'])
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('menu').first()).not.toBeInTheDocument()
  await expect.element(page.getByRole('combobox')).toHaveFocus()
})

it('leaves out custom colours that are there already, unless they differ in opacity', async () => {
  // The opaque red repeats a common colour and goes; the half-transparent red and the green
  // remain, hence 2.
  const customOptions: (string | ColorOption)[] = ['red', { color: 'red', alpha: 0.5 }, 'green']
  showPicker({ ...lists, customOptions, filterSameColor: true })
  await userEvent.click(page.getByRole('combobox'))
  expect(document.querySelectorAll('.custom-color-wrapper .color-item')).toHaveLength(2)
})

it.each(['#123456', '#FEDCBA', '#00FF80', '#7F7F7F', '#010203', '#FFFFFF'])(
  'takes %s apart and puts it together again',
  hex => {
    // "#00FF80" becomes 0, 255 and 128. The greys among the samples have no range between
    // channels, so their hue is set to 0 without a division.
    const [r = 0, g = 0, b = 0] = hex.match(/\w\w/g)!.map(pair => Number.parseInt(pair, 16))
    expect(toHex(toRgb(toHsv({ r, g, b })))).toBe(hex)
  },
)
