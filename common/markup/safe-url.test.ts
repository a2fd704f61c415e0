import { expect, it } from 'vitest'
import { isSafeContentUrl, isSafeDownloadUrl, isSafeLink } from '#common/markup/safe-url.ts'

it.each([
  // address, may be linked, shown in a window, saved
  ['https://a.example/x', true, true, true],
  ['notes/a b.md#top', true, true, true],
  ['//a.example/x', true, true, true],
  ['', true, true, true],
  ['mailto:a@b.example', true, false, false],
  ['tel:+49123', true, false, false],
  ['blob:https://a.example/1', false, true, true],
  ['data:text/html,x', false, false, true],
  ['javascript:alert(1)', false, false, false],
  [' \u0001JaVa\nScript:alert(1)', false, false, false],
  ['file:///etc/passwd', false, false, false],
  ['https://[', false, false, false],
])('%j: link %s, window %s, file %s', (url, link, content, download) => {
  expect([isSafeLink(url), isSafeContentUrl(url), isSafeDownloadUrl(url)]).toEqual([
    link,
    content,
    download,
  ])
})
