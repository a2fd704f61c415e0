/*
 * Mounts `RichText` in the page and checks the markup it draws, the clicks it reports and the
 * addresses it drops. The first test runs on the default properties, the others allow link
 * attributes as well.
 */
import { describe, expect, it, vi } from 'vitest'
import { mount } from '../testing/mount.ts'
import { RichText } from './rich-text.ts'

const linkAttrs = ['href', 'target']

describe('rich text', () => {
  // By default `i` is no parsed tag, so only its text stays, and `href` is dropped even from a
  // harmless link. Elements left open are closed by the parser.
  it.each([
    ['Hello <b>world</b> and <i>more</i>', 'Hello <b>world</b> and more'],
    ['a &lt;b&gt; <b class="x" onclick="run()">c', 'a &lt;b&gt; <b class="x">c</b>'],
    ['<script>alert(1)</script>', 'alert(1)'],
    ['<p>one<p>two</p></i>', '<p>one</p><p>two</p>'],
    ['<ul><li>1<li>2</ul><br>3', '<ul><li>1</li><li>2</li></ul><br>3'],
    ['<a href="https://a.example/">x</a>', '<a>x</a>'],
    ['', ''],
  ])('shows %o', (text, expected) => {
    const host = mount(() => (
      <div>
        <RichText text={text} />
      </div>
    ))
    expect(host.firstElementChild!.innerHTML.replaceAll(/<!--.*?-->/g, '')).toBe(expected)
  })

  it('reports clicks on links with their id', () => {
    const clickLink = vi.fn((_id, _attributes) => {})
    const clickAround = vi.fn()
    const markup = '<a href="#there" target="_self" link-id="help">x</a><span>y</span>'
    const host = mount(() => (
      <button type="button" onClick={clickAround}>
        <RichText text={markup} allowAttrs={linkAttrs} onClick-link={clickLink} stopPropagation />
      </button>
    ))
    const link = host.querySelector('a')!
    expect(link.outerHTML).toBe('<a href="#there" target="_self">x</a>')
    link.click()
    host.querySelector('span')!.click()
    // `link-id` is read before attributes are filtered, so it is reported but not drawn. A `span`
    // counts as a link too, here without id.
    expect(clickLink.mock.calls).toEqual([
      ['help', { href: '#there', target: '_self' }],
      [undefined, {}],
    ])
    expect(clickAround).not.toHaveBeenCalled()
  })

  // Browsers skip leading spaces and line breaks within a scheme, so the second would still run as
  // script.
  it.each(['javascript:run()', ' java\nscript:run()', 'data:text/html,x'])(
    'keeps no address like %o',
    address => {
      const host = mount(() => (
        <RichText text={`<a href="${address}">x</a>`} allowAttrs={linkAttrs} />
      ))
      expect(host.querySelector('a')!.hasAttribute('href')).toBe(false)
    },
  )
})
