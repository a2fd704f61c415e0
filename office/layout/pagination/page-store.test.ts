/*
 * Checks how drawings cut a page of 1000 px into free bands: each case gives its blockers to a
 * store of its own, has the bands worked out and compares those of page 3.
 */
import { expect, it } from 'vitest'
import { PageStore } from './page-store.ts'

it.each([
  [
    'one in the middle',
    [[200, 350]],
    [
      [0, 200],
      [350, 1000],
    ],
    350,
  ],
  [
    'one at the top, above which nothing fits',
    [[0, 100]],
    [
      [0, 0],
      [100, 1000],
    ],
    100,
  ],
  [
    'two that overlap',
    [
      [250, 400],
      [100, 300],
    ],
    [
      [0, 100],
      [400, 1000],
    ],
    400,
  ],
  [
    'one that covers another',
    [
      [100, 500],
      [200, 300],
    ],
    [
      [0, 100],
      [500, 1000],
    ],
    500,
  ],
  ['one over the page end', [[900, 1200]], [[0, 900]], 1200],
])('finds the free bands around blockers: %s', (_case, blockers, subpages, blocker_bottom) => {
  const store = new PageStore(() => 1000)
  const rect = { left: 0, top: 0, right: 0, bottom: 0 }
  for (const [inner_top, inner_bottom] of blockers) {
    store.addBlocker({
      id: '',
      rect,
      page_index: 3,
      inner_top: inner_top!,
      inner_bottom: inner_bottom!,
    })
  }
  // Until this call page 3 is a single band from 0 to 1000, which `addBlocker` made for it.
  store.update()
  expect(store.getPage(3)).toMatchObject({ subpages, blocker_bottom })
})
