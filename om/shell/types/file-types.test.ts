/*
 * Checks the way from a file name through its extension to an icon and an item type, and the guard
 * against listing an extension twice.
 */
import { expect, it } from 'vitest'
import {
  extensionOfName,
  iconCategoryOfExtension,
  indexExtensions,
  itemTypeOfExtension,
} from './file-types.ts'
import { ItemType } from './item-type.ts'

// Icon and type can part: md borrows the txt icon but has its own type, while exe has an icon and
// no type. Of "archive.tar.gz" only "gz" counts.
it.each([
  ['Photo.JPG', 'image', ItemType.IMG],
  ['notes.md', 'txt', ItemType.MARKDOWN],
  ['setup.exe', 'exe', ItemType.UNSUPPORT],
  ['REPORT.DOCX', 'doc', ItemType.DOCX],
  ['archive.tar.gz', 'zip', ItemType.ARCHIVE],
  ['movie.dat', 'video', ItemType.VIDEO],
  ['a.bkpi', 'code', ItemType.TEXT],
  ['book.epub', 'xxx', ItemType.UNSUPPORT],
  ['a.constructor', 'xxx', ItemType.UNSUPPORT],
  ['report.pdf ', 'pdf', ItemType.PDF],
  ['README', 'xxx', ItemType.UNSUPPORT],
])('%s has the icon %s and the type %s', (name, icon, type) => {
  const extension = extensionOfName(name)
  expect([iconCategoryOfExtension(extension), itemTypeOfExtension(extension)]).toEqual([icon, type])
})

it('refuses an extension in two categories', () => {
  // md is indexed under txt first, so the message names txt before markdown.
  expect(() => indexExtensions({ txt: 'txt md', markdown: 'markdown md' })).toThrow(
    'File extension .md matches both txt and markdown icon.',
  )
})
