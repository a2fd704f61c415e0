/*
 * Checks how PaintedPages shares out budgets: blocks on one page draw on the same one, and the
 * page after a break starts with a fresh one.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import { readPageSetup } from './page-setup.ts'
import { PaintedPages } from './painted-pages.ts'

it('counts what a paragraph has on its last page for those below it', () => {
  const pages = new PaintedPages(readPageSetup(undefined, false))
  const fillsHalf = () => pages.budget.layOut('texts', 600)
  const blocks: NodeJson[] = [{ type: 'paragraph' }, { type: 'page_break' }, { type: 'paragraph' }]
  pages.follow([], engineLook)
  expect([fillsHalf(), fillsHalf()]).toEqual([true, false])
  pages.breakPage()
  expect([fillsHalf(), fillsHalf()]).toEqual([true, false])
  // `breakPage` has ended that page already, so the break at index 1 must not end it again:
  // measuring goes on at index 2, and what was laid out since the break still counts.
  pages.follow(blocks, engineLook)
  expect([fillsHalf(), fillsHalf()]).toEqual([true, false])
  pages.follow(blocks, engineLook)
  expect(fillsHalf()).toBe(false)
})
