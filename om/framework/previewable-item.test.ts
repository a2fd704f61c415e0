/*
 * Checks the failure reason that a small test type gives for a name and a size, by its own limits
 * and by the host's. The tests share one config store, which is initialised again after each.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { PreviewableItem } from './previewable-item.ts'

class SmallDocument extends PreviewableItem {
  static override readonly type = 'docx'
  static override readonly previewableExtensions = ['docx', 'rtf']
  static override readonly previewableSize = 1000
}

const reasonOf = (name: string, size: number) =>
  new SmallDocument({ id: 1, name, size, requestUrl: '/a' }).getFailureReason()

describe('whether a file can be previewed', () => {
  const config = useConfigStore()
  const rootEl = document.createElement('div')
  afterEach(() => config.init({ rootEl }))

  // The limit itself is too large, as 1000 < 1000 fails. The ending is checked first, so `a.odt`
  // never gets to its size.
  it.each([
    ['a.docx', 999, null],
    ['A.DOCX', 999, null],
    ['a.docx', 1000, 'largeFile'],
    ['a.odt', 1000, 'typeNotSupport'],
  ])('%s of %i bytes: %s', (name, size, reason) => {
    expect(reasonOf(name, size)).toBe(reason)
  })

  it("follows the host's settings before those of the type", () => {
    config.init({ rootEl, types: { docx: { previewableExtensions: ['odt'], previewableSize: 5 } } })
    expect(reasonOf('a.odt', 4)).toBe(null)
    expect(reasonOf('a.odt', 5)).toBe('largeFile')
    // The host's list replaces that of the type, it doesn't extend it.
    expect(reasonOf('a.docx', 4)).toBe('typeNotSupport')
  })
})
