/*
 * Checks which numbers ToolList gives out when nearly all are taken.
 */
import { expect, it } from 'vitest'
import { ToolList } from './tool-list.ts'
import { noPen, solidBrush } from './tools.ts'

it('gives a tool the first free number, at once among however many others', () => {
  const tools = new ToolList()
  for (let number = 0; number <= 0xffff; number++) tools.add(noPen)
  const brush = solidBrush('#ff0000')
  for (let round = 0; round < 100_000; round++) {
    tools.delete(0xfff0)
    tools.delete(7)
    // The lowest free number goes first: this takes 7, and the brush 0xfff0.
    tools.add(noPen)
    tools.add(brush)
  }
  // All blocks are full, so this adds nothing.
  tools.add(brush)
  expect([7, 0xfff0, 0x10000].map(number => tools.find(number))).toEqual([noPen, brush, undefined])
})
