import { bench, describe } from 'vitest'
import { largeDocument } from '../testing/large-document.ts'
import { testDocument } from '../testing/test-schema.ts'

const large = testDocument(...largeDocument(2500).content!)
const size = large.getContentSize()
const places = Array.from({ length: 1000 }, (_, i) => Math.floor((i * size) / 1000))
const numbers = Float64Array.from({ length: 100_000 }, (_, i) => (i * 7919) % 100_003)

// Sorting is the measure. A position is found by halving, so resolving a thousand of them anywhere
// in 200,000 nodes should take a small part of the time; going through the nodes would take many
// times it.
describe('in a document of 200,000 nodes', () => {
  bench('sorting 100,000 numbers', () => {
    numbers.slice().sort()
  })
  bench('resolving 1,000 positions', () => {
    for (const pos of places) large.resolveNoCache(pos)
  })
})
