/*
 * Checks that a split by one wide rule keeps a long list of areas in a single part.
 */
import { expect, it } from 'vitest'
import { StoppingRules } from './stopping-rules.ts'

it('cuts a rule for very many single cells by one for whole columns', () => {
  // The last row is 399,998, so every cell lies inside the stop and no outside part remains.
  const cells = Array.from({ length: 200_000 }, (_, row) => ({
    ...{ top: 2 * row, bottom: 2 * row },
    ...{ left: 0, right: 0 },
  }))
  const stop = { areas: [{ top: 0, left: 0, bottom: 1_048_575, right: 5 }] }
  const rules = new StoppingRules()
  rules.add(stop)
  const [part, ...others] = rules.split(cells, () => true)
  expect(part?.stops).toEqual([stop])
  expect(part?.areas).toHaveLength(cells.length)
  expect(others).toEqual([])
})
