/*
 * Draws two tables on one slide and records how many rows are visible after each change to the
 * page, to check that only the large one is filled in over several steps.
 */
import { expect, it, vi } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationOf } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

const cell: NodeJson = { type: 'table_cell', content: [{ type: 'paragraph' }] }

/** As a box with so many rows of 50 cells. */
const table = (rows: number): NodeJson => ({
  type: 'table_box',
  attrs: { transform: { left: 0, top: 0, width: 500, height: 100 } },
  content: [
    {
      type: 'table_block',
      content: [
        {
          type: 'table',
          attrs: { colgroup: Array.from({ length: 50 }, () => ({ width: 10 })) },
          content: Array.from({ length: rows }, () => ({
            type: 'table_row',
            content: Array.from({ length: 50 }, () => cell),
          })),
        },
      ],
    },
  ],
})

it('has a table of very many cells come into view row by row, and a usual one at once', async () => {
  const seen = new Set<number>()
  // Each step is seen, also where a busy machine draws several of them in one frame.
  const observer = new MutationObserver(() => {
    const rows = [...document.querySelectorAll('tr')]
    seen.add(rows.filter(row => row.checkVisibility()).length)
  })
  // Both kinds of change matter: tables being added, and rows whose `display` is cleared later.
  observer.observe(document.body, { subtree: true, childList: true, attributeFilter: ['style'] })
  await openSlides({ doc: presentationOf({ slide: { objects: [table(20), table(8)] } }) })
  await vi.waitFor(() => expect([...seen].at(-1)).toBe(28))
  observer.disconnect()
  // At 400 cells a step, the table of 20 rows begins with 8, and that of 8 rows is complete: 16.
  // Then come 8 more, 24, and the last 4, 28. Zero, from changes before a row is visible, is
  // dropped.
  expect([...seen].filter(Boolean)).toEqual([16, 24, 28])
})
