/*
 * Times partial walks after one changed paragraph in a small and a large document, and a forced
 * full walk beside parsing the JSON of the same content.
 */
import { bench, describe } from 'vitest'
import { largeDocument } from '../testing/large-document.ts'
import { testDocument } from '../testing/test-schema.ts'
import { StateUpdater } from './state-updater.ts'

const small = testDocument(...largeDocument(10).content!)
const large = testDocument(...largeDocument(2500).content!)

function changeOneParagraph(root: typeof small): void {
  StateUpdater.markIndexArr(root, [5, 10])
  root.updateState({ partialUpdate: true })
}

// The cost follows the change: 250 times the document must not mean 250 times the work.
describe('the walk after one change', () => {
  bench('in 800 nodes', () => changeOneParagraph(small))
  bench('in 200,000 nodes', () => changeOneParagraph(large))
})

describe('the walk over 200,000 new nodes', () => {
  const text = JSON.stringify(largeDocument(2500))
  bench('parsing their JSON', () => {
    JSON.parse(text)
  })
  bench('updating all', () => {
    // The round before left the ranks at none; `force` makes the root due again, so that the
    // update functions have work in this one.
    large.updateState({ force: true })
  })
})
