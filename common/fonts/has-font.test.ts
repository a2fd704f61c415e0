import { expect, it, vi } from 'vitest'
import { measuringContext } from '../measuring-context.ts'
import { hasFont } from './has-font.ts'

it('knows missing fonts where the browser rounds the widths of letters for some lists of fonts only', () => {
  const context = measuringContext()!
  const measure = context.measureText.bind(context)
  const roundLetters = (text: string) =>
    [...text].reduce((width, letter) => width + Math.round(measure(letter).width), 0)
  const measuring = vi.spyOn(context, 'measureText').mockImplementation(text => {
    const measured = measure(text)
    return context.font.includes(',') ? { ...measured, width: roundLetters(text) } : measured
  })
  expect(['Nowhere', 'Arial', 'Times New Roman'].map(hasFont)).toEqual([false, true, true])
  measuring.mockRestore()
})
