/*
 * Times the steps from a stored deck to a usable one: parsing the JSON, building the nodes, and
 * working out state for everything or with the slides deferred. The deck is made once, outside the
 * timings.
 */
import { bench, describe } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import { holder, presentationOf, shapeBox } from '../testing/presentation-of.ts'

/**
 * Levels 0 to 3, three times over.
 */
const levels = Array.from({ length: 12 }, (_, i) => ({ listId: 'a', listLevel: i % 4 }))
const text = { listMap: { a: {} } }
const place = { left: 10, top: 10, width: 90, height: 40 }
const objects: readonly NodeJson[] = [
  holder('slide', 'title'),
  holder('slide', 'body', { text, paragraphs: levels }),
  ...Array.from({ length: 20 }, (_, i) =>
    shapeBox({ ...place, left: i * 40 }, { shape_type: 'rect_round' }),
  ),
]
const slides = Array.from({ length: 100 }, () => ({ objects }))
const json = presentationOf(
  {
    master: { objects: [holder('master', 'title'), holder('master', 'body')] },
    layout: { objects: [holder('layout', 'title'), holder('layout', 'body')] },
  },
  ...slides,
).toJSON()
const stored = JSON.stringify(json)

describe('a deck of 100 slides with 2,000 shapes', () => {
  bench('parsed as JSON', () => {
    JSON.parse(stored)
  })
  bench('to its nodes', () => {
    presentationSchema.nodeFromJSON(json)
  })
  // Builds new nodes in each run because state stays on them, and a second update would find
  // little left to do. The time therefore includes that of building the nodes.
  bench('to its complete state', () => {
    ;(presentationSchema.nodeFromJSON(json) as RootNode).updateState()
  })
  // What has to be there before the first slide is drawn.
  bench('to the state of its masters', () => {
    const root = presentationSchema.nodeFromJSON(json) as RootNode
    root.updateState({ defer: ['SlideContainer'] })
  })
})
