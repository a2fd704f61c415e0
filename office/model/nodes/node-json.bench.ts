import { bench, describe } from 'vitest'
import { largeDocument } from '../testing/large-document.ts'
import { testSchema } from '../testing/test-schema.ts'

const json = largeDocument(2500)
const text = JSON.stringify(json)

// Reading the text itself is the measure: building nodes should take no more than a few times as long.
describe('a document of 200,000 nodes', () => {
  bench('parsed as JSON', () => {
    JSON.parse(text)
  })
  bench('made into nodes', () => {
    testSchema.nodeFromJSON(json)
  })
})
