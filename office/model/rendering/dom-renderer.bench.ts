import { bench, describe } from 'vitest'
import { largeDocument } from '../testing/large-document.ts'
import { testDocument } from '../testing/test-schema.ts'

const doc = testDocument(...largeDocument(250).content!)
const drawn = doc.render({ target: 'viewer' })

// Copying the finished elements is the measure: it is the least that making them can take.
describe('20,000 nodes', () => {
  bench('copying their elements', () => {
    drawn.cloneNode(true)
  })
  bench('drawing them', () => {
    doc.render({ target: 'viewer' })
  })
})
