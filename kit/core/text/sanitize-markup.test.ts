/*
 * Runs `sanitizeMarkup` on small samples and compares the whole result: harmless markup survives
 * unchanged, single attributes go alone, and forbidden elements leave at most their text.
 */
import { expect, it } from 'vitest'
import { sanitizeMarkup } from './sanitize-markup.ts'

it.each([
  [
    '<b>Berlin</b> &amp; <i style="color: red">Bern</i>',
    '<b>Berlin</b> &amp; <i style="color: red">Bern</i>',
  ],
  ['<img src="x" onerror="alert(1)">', '<img src="x">'],
  ['<a href="javascript:alert(1)">go</a>', '<a>go</a>'],
  ['<style>* { display: none }</style><form><input>Name</form>', 'Name'],
])('makes %s safe', (markup, safe) => {
  expect(sanitizeMarkup(markup)).toBe(safe)
})
