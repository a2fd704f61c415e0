/*
 * Checks icon addresses: the built-in pictures, the host's function that goes before them, and the
 * `srcset` made from two sizes.
 */
import { afterEach, expect, it } from 'vitest'
import { useConfigStore } from '../stores/config.ts'
import { fileTypeIconSrcset, fileTypeIconUrl } from './file-type-icon.ts'
import { extensionCategory } from './file-types.ts'

// The config store outlives a case, so a host function left in it would answer in the next one.
afterEach(() => {
  useConfigStore().getFileTypeIconUrl = null
})

it('has a picture for every kind of file in each of its sizes', () => {
  const extensions = [...extensionCategory.keys(), 'unheard-of']
  for (const size of [24, 48, 128, 256]) {
    // Extensions without an address are what remains, so a failure names them.
    expect(extensions.filter(extension => !fileTypeIconUrl(extension, size))).toEqual([])
  }
})

it("takes the host's icon, an empty one too, and its own where the host has none", () => {
  const ownIcon = fileTypeIconUrl('pdf', 24)
  const icons = new Map([
    ['docx', '/word.png'],
    ['exe', ''],
  ])
  useConfigStore().init({
    rootEl: document.body,
    // The map gives undefined for pdf, which leads to the built-in icon. The empty text for exe is
    // an answer and stays.
    getFileTypeIconUrl: extension => icons.get(extension),
  })
  expect(['docx', 'exe', 'pdf'].map(extension => fileTypeIconUrl(extension, 24))).toEqual([
    '/word.png',
    '',
    ownIcon,
  ])
})

it('offers the icon of double size to screens of 1.5 times the density', () => {
  useConfigStore().init({
    rootEl: document.body,
    getFileTypeIconUrl: (extension, size, options) =>
      `/${extension} ${size}${options.isPreviewFailed ? '-failed' : ''}.png`,
  })
  // The blank in the host's address is encoded, and the second entry asks for 24 * 2 = 48.
  expect(fileTypeIconSrcset('pdf', 24)).toBe('/pdf%2024.png, /pdf%2048.png 1.5x')
  expect(fileTypeIconSrcset('pdf', 128, { isPreviewFailed: true })).toBe(
    '/pdf%20128-failed.png, /pdf%20256-failed.png 1.5x',
  )
})
