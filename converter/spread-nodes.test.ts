/*
 * Checks that Thai letters are spread together with the signs above them.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from './document-json.ts'
import { spreadNodes } from './spread-nodes.ts'

it('leaves signs above a letter where they are, without a room of their own', () => {
  const spread = (text: string) => {
    const nodes: NodeJson[] = [{ type: 'text', text }]
    spreadNodes(nodes, 100)
    return nodes
  }
  const [first, last] = spread('ที่นี้')
  expect([first?.text, last?.text]).toEqual(['ที่', 'นี้'])
  // Two bare letters get the same room, so equal marks show that signs add no gaps.
  expect(first).toEqual({ ...spread('กก')[0], text: 'ที่' })
})
