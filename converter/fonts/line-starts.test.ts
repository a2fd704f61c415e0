/*
 * Checks at which offsets lines of 400 px begin once extra space follows each letter.
 */
import { expect, it } from 'vitest'
import type { MarkJson, NodeJson } from '../document-json.ts'
import { lineStarts } from './line-starts.ts'

it('breaks a text sooner whose letters stand apart', () => {
  const startsWith = (spacing: number) => {
    const marks: MarkJson[] = [{ _: 'letter_spacing', value: spacing }]
    const content: NodeJson[] = [{ type: 'text', text: 'one two three four', marks }]
    // The first line isn't listed, so 15 letters, each in its own line, give 14 starts.
    return lineStarts(content, 400, { family: 'Arial', size: 12 }).map(({ offset }) => offset)
  }
  // Each line has a letter at least.
  expect(startsWith(1e9)).toHaveLength(14)
  // 30 pt are 40 px.
  expect([startsWith(0), startsWith(30)]).toEqual([[], [8, 14]])
})
