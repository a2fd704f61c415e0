/*
 * Checks that `loadAhead` prepares an item class only below its size limit.
 */
import { expect, it, vi } from 'vitest'
import { MarkdownItem } from '#om/markdown/markdown-item.ts'
import { loadAhead } from './type-modules.ts'

it('gets ready only for files that will have a preview', async () => {
  const prepare = vi.spyOn(MarkdownItem, 'prepare').mockImplementation(() => {})
  // A size equal to the limit is already too large.
  await loadAhead('large.md', MarkdownItem.previewableSize)
  expect(prepare).not.toHaveBeenCalled()
  await loadAhead('NOTES.MD', 1)
  expect(prepare).toHaveBeenCalledExactlyOnceWith('md')
})
