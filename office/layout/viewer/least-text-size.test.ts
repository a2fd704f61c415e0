/*
 * Compares the heights of lines in 20 pt and 5 pt between a paragraph with the usual least text
 * size and one that lowers it to 5.
 */
import { expect, it, onTestFinished } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import './document-entry.ts'

it('has lines as high as their own letters where small ones are the least', async () => {
  const text = (value: number): NodeJson => ({
    type: 'text',
    text: 'text',
    marks: [{ _: 'font_size', value }],
  })
  const content = [text(20), { type: 'hard_break' }, text(5)]
  const paragraph = (attrs: AttrValues): NodeJson => ({ type: 'paragraph', attrs, content })
  const view = globalThis.Vellumra.createDocEngine({
    place: document.body,
    doc: documentJson([paragraph({}), paragraph({ leastTextSize: 5 })]),
  })
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  await view.nextTick()
  const lines = view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-line-content')
  // Both paragraphs have the same two lines, so document order gives large and small of the first,
  // then of the second.
  const [large, usual, largeAgain, small] = [...lines]
    .filter(line => line.textContent === 'text')
    .map(line => line.offsetHeight)
  // The least size must not touch letters that are larger than it.
  expect(largeAgain).toBe(large)
  // Those of 11 pt are as high as the usual size asks for.
  expect(usual! / large!).toBeCloseTo(11 / 20, 1)
  // 5 / 20 is 0.25, and one digit of precision allows a difference of less than 0.05.
  expect(small! / large!).toBeCloseTo(5 / 20, 1)
})
