/*
 * Checks that reading groups stops with an error once the values they name, counted for each group
 * anew, exceed the reading budget.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { makeElement } from '../../xml/make-element.ts'
import { readPivotCache } from './pivot-cache.ts'
import { readFieldGroups } from './pivot-groups.ts'

it('stops at more groups than a real file has, where all name the same values', () => {
  const values = Array.from({ length: 100 }, (_, v) => makeElement('s:n', { v }))
  // The empty group on the column matters: a chain ends before a field without one, and the groups
  // would then count nothing.
  const column = [makeElement('s:sharedItems', {}, values), makeElement('s:fieldGroup')]
  const groups = Array.from({ length: 100 }, () =>
    makeElement('s:cacheField', {}, [makeElement('s:fieldGroup', { base: 0 })]),
  )
  const fields = [makeElement('s:cacheField', {}, column), ...groups]
  const root = makeElement('s:pivotCacheDefinition', {}, [makeElement('s:cacheFields', {}, fields)])
  // Shared items are read only for placed fields, so `f0` has to be among them.
  const cache = readPivotCache('cache', root, new Set(['f0']), () => undefined)
  // Each group adds 100 values times a chain of 2, so all 100 would come to 20,000, twice the
  // limit.
  const budget = new ReadingBudget(undefined, { unpacked: 0, text: 0, elements: 10_000 })
  expect(() => readFieldGroups(fields, cache, budget)).toThrow('too many elements')
})
