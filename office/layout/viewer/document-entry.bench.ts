/*
 * Times a long text from its JSON to the first drawn page and to the last. Both measures share one
 * helper, which differs only in what it waits for.
 */
import { bench, describe } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import './document-entry.ts'

const sentence = 'Pages are drawn one after the other, the first as soon as it can be. '
const paragraph = (_: unknown, index: number): NodeJson => ({
  type: 'paragraph',
  content: [{ type: 'text', text: `${index} ${sentence.repeat(8)}` }],
})
/** About 100 pages. */
const doc = documentJson(Array.from({ length: 900 }, paragraph))

async function open(isDone: 'draw' | 'flush'): Promise<void> {
  const view = globalThis.Vellumra.createDocEngine({ doc, place: document.body })
  view.ensureOperation().progressiveFlush = true
  await view.nextTick({ mode: isDone })
  // Clearing up is part of what is measured; without it, each run would leave its pages in the
  // body.
  view.destroy()
  view.wrapper.remove()
}

describe('a document of 100 pages, from its JSON', () => {
  bench('to the first page', () => open('draw'))
  bench('to the last page', () => open('flush'))
})
