/*
 * Puts a recorder in place of the click of links, so each test reads from the link what the
 * browser would have been asked to do, without a download or a navigation.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { saveFile } from './save-file.ts'

const clicked: HTMLAnchorElement[] = []
vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
  this: HTMLAnchorElement,
) {
  clicked.push(this)
})
// Emptied in place, because the mock goes on pushing to this same array.
afterEach(() => clicked.splice(0))

it('saves a Blob under the given name', async () => {
  expect(saveFile(new Blob(['hello']), 'a.txt')).toBe(true)
  expect(clicked[0]!.download).toBe('a.txt')
  expect(await (await fetch(clicked[0]!.href)).text()).toBe('hello')
})

it("keeps the page when another site's file opens instead of being saved", () => {
  saveFile('https://other.example/a.txt', 'a.txt')
  saveFile('/a.txt', 'a.txt')
  expect(clicked.map(link => link.target)).toEqual(['_blank', ''])
})

it('refuses an address that would run script', () => {
  expect(saveFile('javascript:alert(1)', 'a.txt')).toBe(false)
  expect(clicked).toEqual([])
})
