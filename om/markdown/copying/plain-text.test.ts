/*
 * Compares the text written for pieces of markup with the expected copy: line breaks, kept spaces,
 * cells, `alt` texts and hidden parts.
 */
import { expect, it } from 'vitest'
import { runToEnd } from '#common/waiting/run-in-slices.ts'
import { writePlainText } from './plain-text.ts'

it.each([
  ['<h1>Title</h1>\n<p>One\n <b>line</b></p>\n<p>more</p>', 'Title\nOne line\n\nmore'],
  ['<p>a<br>b&nbsp;&nbsp;c</p><ul>\n<li>x<ul>\n<li>y</li>\n</ul></li>\n</ul>', 'a\nb  c\n\nx\ny'],
  ['<pre><code>if (a)\n  b\n</code></pre><p>c</p>', 'if (a)\n  b\nc'],
  [
    '<table>\n<tr>\n<td>a</td>\n<td></td>\n<td>b</td>\n</tr>\n<tr><td>c</td></tr></table>',
    'a\t\tb\nc',
  ],
  ['<p><img alt="A cat"> sleeps</p>', 'A cat sleeps'],
  ['<details><summary>More</summary><p>closed</p></details><p hidden>a</p><b>b</b>', 'More\nb'],
])('reads %j as browsers copy it', (markup, text) => {
  // The box is never attached to the document: the writer goes by names, attributes and inline
  // styles.
  const box = document.createElement('div')
  box.innerHTML = markup
  expect(runToEnd(writePlainText([box]))).toBe(text)
})
