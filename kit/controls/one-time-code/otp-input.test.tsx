/*
 * Mounts OtpInput in a real browser and drives it by keys, paste events and one scripted input
 * event. A ref plays the parent: it takes the emitted code and hands it back as the model value.
 * The cases compare that code with the finishes reported, the cells and the focus.
 */
import { expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { OtpInput } from './otp-input.tsx'

function showCode(start = '') {
  const code = ref(start)
  const finished: string[] = []
  // Closes the loop of a v-model: the ref changes at once, and the next render lays the cells out
  // anew from the joined code.
  const onUpdate = { 'onUpdate:modelValue': (next: string) => Object.assign(code, { value: next }) }
  const onFinish = (next: string) => finished.push(next)
  const host = mount(() => <OtpInput {...onUpdate} onFinish={onFinish} modelValue={code.value} />)
  const cells = [...host.querySelectorAll('input')]
  const whenFocused = (index: number) =>
    vi.waitFor(() => expect(cells.indexOf(document.activeElement as never)).toBe(index))
  return { code, finished, cells, whenFocused }
}

function paste(cell: HTMLElement, text: string) {
  // A scripted paste event inserts no text by itself, so whatever changes comes from the
  // component's own handler.
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  cell.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
}

it('goes from cell to cell, takes only digits, and says when the code is whole', async () => {
  const { code, finished, cells, whenFocused } = showCode()
  cells[4]!.focus()
  await userEvent.keyboard('1')
  await whenFocused(1)
  await userEvent.keyboard('x')
  // The "1" went to the empty cell 0, not to 4, so "2" lands in cell 1. After "6" cell 6 is asked
  // for and clamped to 5.
  for (const [index, digit] of [...'23456'].entries()) {
    await userEvent.keyboard(digit)
    await whenFocused(Math.min(index + 2, 5))
  }
  expect([code.value, finished]).toEqual(['123456', ['123456']])
})

it('spreads a pasted code from the cell on', async () => {
  const { code, cells, whenFocused } = showCode('123')
  paste(cells[3]!, 'no')
  paste(cells[3]!, '45')
  await whenFocused(5)
  expect(code.value).toBe('12345')
  // From cell 4 on there are two places: 7 replaces the 5, 8 fills the last cell and 9 is dropped.
  paste(cells[4]!, '789')
  expect(code.value).toBe('123478')
})

it('leaves no gap before a pasted code', async () => {
  const { code, cells, whenFocused } = showCode()
  paste(cells[3]!, '1234')
  await whenFocused(4)
  expect(code.value).toBe('1234')
})

it.each(['123 456', '123-456', '123456\n'])('takes %j as people copy it', text => {
  const { code, cells } = showCode()
  paste(cells[0]!, text)
  expect(code.value).toBe('123456')
})

it('loses no digit of somebody who types faster than frames come', async () => {
  const { code, cells } = showCode()
  cells[0]!.focus()
  await userEvent.keyboard('987654')
  expect(code.value).toBe('987654')
})

it('closes the gap of a digit that is taken out', async () => {
  const { code, cells, whenFocused } = showCode('123456')
  cells[2]!.focus()
  await userEvent.keyboard('{Delete}')
  expect(code.value).toBe('12456')
  // Focus stayed on cell 2, which holds the 4 by now. Backspace takes that out and steps back to
  // cell 1.
  await userEvent.keyboard('{Backspace}')
  await whenFocused(1)
  expect(cells.map(cell => cell.value).join('|')).toBe('1|2|5|6||')
})

it('keeps the digit over which a letter is typed', async () => {
  const { code, cells } = showCode('12')
  cells[0]!.focus()
  await userEvent.keyboard('x')
  expect([code.value, cells[0]!.value]).toEqual(['12', '1'])
})

it('takes the code that a phone fills in for what has been typed of it', async () => {
  const { code, finished, cells } = showCode('12')
  // A script may exceed `maxlength`. Six digits fill the whole length, so they are written from
  // cell 0; from cell 2 on they would give "121234".
  cells[2]!.value = '123456'
  cells[2]!.dispatchEvent(new InputEvent('input', { bubbles: true }))
  await vi.waitFor(() => expect(finished).toEqual(['123456']))
  expect([code.value, cells.map(cell => cell.value).join('')]).toEqual(['123456', '123456'])
})
