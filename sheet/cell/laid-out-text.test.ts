/*
 * Lays out a text for two workbooks, lets go of one, and forces garbage collection to see whose
 * owner survives.
 */
import { expect, it, vi } from 'vitest'
import { askDevTools } from '#common/testing/dev-tools.ts'
import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import type { CellFont } from '#office/text/cells/cell-fonts.ts'
import { layoutOwnText, type TextOwner } from './laid-out-text.ts'

const scripts: NeededScripts = { rules: undefined }
const font: CellFont = { clone: () => font, assign: () => {} }

it('keeps the texts that a workbook shows, and none of one that is gone', async () => {
  const layOut = (workbook: { readonly scripts: NeededScripts }) => {
    const owner: TextOwner = { laidOut: undefined }
    const block = layoutOwnText(workbook, owner, 'text', { font }, 'ltr')
    expect(layoutOwnText(workbook, owner, 'text', { font }, 'ltr')).toBe(block)
    // A weak reference, so that the test itself doesn't keep the owner alive.
    return new WeakRef(owner)
  }
  const workbook = { scripts }
  const [kept, gone] = [layOut(workbook), layOut({ scripts })]
  await vi.waitFor(async () => {
    await askDevTools('HeapProfiler.collectGarbage')
    expect(gone.deref()).toBeUndefined()
  })
  expect(kept.deref()).toBeDefined()
  // Using `workbook` down here also keeps it reachable during the collection. Nothing was added to
  // it.
  expect(workbook).toEqual({ scripts })
})
