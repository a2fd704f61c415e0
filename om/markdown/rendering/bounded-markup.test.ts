/*
 * Checks that ordinary markup stays the same, that excessive attributes and unclosed formatting
 * are cut down, and that the renderer gets through endlessly nested sources.
 */
import { expect, it } from 'vitest'
import { boundMarkup } from './bounded-markup.ts'
import { renderMarkdownWithOffsets } from './render-with-offsets.ts'

/** Elements that a browser makes of it. */
const elementCount = (markup: string) =>
  new DOMParser().parseFromString(markup, 'text/html').body.querySelectorAll('*').length

it('leaves ordinary markup as it is, also with tags that nobody closed', () => {
  // Only the `<i>` counts as unclosed formatting here, far below the bound of ten.
  const markup =
    '<p align=center>a <b>b <br> <i>c</b></i><p>d <img src=a><ul><li>e<li>f</ul></font>'
  expect(boundMarkup(markup)).toBe(markup)
})

it('leaves out what a tag has to say where that is endless', () => {
  const attributes = Array.from({ length: 1000 }, (_, at) => ` a${at}=b`).join('')
  // The first tag loses even its `align`, as it is over the bound of 100. That has the whole
  // markup rewritten, so the second paragraph gets its end tag.
  expect(boundMarkup(`<p align=left${attributes}>a</p><p align=right>b`)).toBe(
    '<p>a</p><p align=right>b</p>',
  )
})

it.each([
  ['left open', (at: number) => `<b a${at}>`],
  ['ended only in the comments', (at: number) => `<font a${at}><!--</font>-->`],
  ['ended out of turn', (at: number) => `<b a${at}><i a${at}></b>`],
])('ends formatting where its element ends: %s', (_, tag) => {
  // The attributes differ because browsers reopen at most three identical formatting elements.
  const tags = Array.from({ length: 80 }, (_, at) => tag(at)).join('')
  const markup = `<div>${tags}</div>${'<p>a</p>'.repeat(80)}`
  // Unbounded, 80 open elements return in each of 80 paragraphs: 6400.
  expect(elementCount(markup)).toBeGreaterThan(5000)
  expect(elementCount(boundMarkup(markup))).toBeLessThan(400)
})

it.each([
  ['quotes within each other', '>'.repeat(30_000)],
  ['lists within each other', '* '.repeat(30_000)],
  ['quotes and lists in turn', '> - '.repeat(10_000)],
  ['emphasis within emphasis', '*a _b '.repeat(20_000)],
  ['brackets', '['.repeat(20_000)],
  ['spaces before a bar', `a\n${' '.repeat(400_000)}|`],
])('reads endless %s', (_, source) => {
  const { html } = renderMarkdownWithOffsets(`${source}a\n\nb`)
  // The last paragraph stands outside the nesting, so it must still come out as its own.
  expect(html).toMatch(/<p [^>]*>b<\/p>\s*$/)
})
