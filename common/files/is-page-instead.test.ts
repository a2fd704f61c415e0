/*
 * Puts a text, a declared type and a file ending together for each case, and compares what
 * `isPageInstead` makes of the blob with the last column.
 */
import { expect, it } from 'vitest'
import { isPageInstead } from './is-page-instead.ts'

const login = '<!DOCTYPE html><html><form><input type="password"></form></html>'
/**
 * `xls` is an ending of older files, so without a password field this page passes for the workbook
 * itself.
 */
const table = '<html><table><tr><td>1</td></tr></table></html>'

// The unclosed tags take 490,006 bytes, so all of them lie within the 500,000 that are searched.
it.each([
  ['a login page', login, 'md', 'text/html; charset=utf-8', true],
  ['a login page', login, 'xls', 'text/html', true],
  ['a page that says nothing', '<html><script src="a"></script></html>', 'xlsx', 'text/html', true],
  ['a workbook that is a page', table, 'xls', 'text/html', false],
  ['a page of unclosed tags', `<html>${'<input '.repeat(70_000)}`, 'xls', 'text/html', false],
  ['a text about pages', '`<html>`', 'md', 'text/html', false],
  ['a page from a file', table, 'md', '', false],
])('knows what a server sends instead of a file: %s', async (_, text, named, type, isPage) => {
  expect(await isPageInstead(new Blob([text], { type }), named)).toBe(isPage)
})
