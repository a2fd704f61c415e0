import { describe, expect, it } from 'vitest'
import { sanitizeMarkdown } from './sanitize.ts'

function sanitized(html: string): string {
  const box = document.createElement('div')
  box.append(sanitizeMarkdown(html))
  return box.innerHTML
}

describe("a file's own markup", () => {
  it.each([
    ['script', 'a<script>alert(1)</script>', 'a'],
    ['handlers', '<img src="a.png" onerror="alert(1)">', '<img src="a.png">'],
    ['script links', '<a href="javascript:alert(1)">x</a>', '<a>x</a>'],
    ['style sheets', '<b>x</b><style>.fbar { display: none }</style>', '<b>x</b>'],
    ['forms', '<form action="//x.y"><b>x</b></form>', '<b>x</b>'],
  ])('loses its %s', (_what, html, safe) => {
    expect(sanitized(html)).toBe(safe)
  })

  it('opens its links in a window of their own', () => {
    expect(sanitized('<a href="http://x.y">x</a>')).toBe(
      '<a href="http://x.y" target="_blank" rel="noreferrer noopener">x</a>',
    )
  })

  it('is set from the right in Arabic and Hebrew, unless it says otherwise', () => {
    expect(sanitized('<ul><li><p>שלום</p></li></ul><p dir="ltr">x</p>')).toBe(
      '<ul dir="auto"><li><p>שלום</p></li></ul><p dir="ltr">x</p>',
    )
  })

  it("can't name an element like a global of the page", () => {
    expect(sanitized('<b id="OM">x</b>')).toBe('<b id="user-content-OM">x</b>')
  })
})
