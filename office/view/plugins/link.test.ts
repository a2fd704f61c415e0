/*
 * Checks what link values become on their way from the mark in the document to the address that is
 * shown, opened or copied. A helper draws one paragraph with a single link and hands back the
 * plugin and the anchor; some tests inspect or click that anchor, others give the plugin values of
 * their own. Where a link would leave the page, a recorder replaces the click, so nothing
 * navigates.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { linePlugins, linesDocument, text } from '#office/layout/lines/testing/line-view.ts'
import { openView } from '../testing/test-view.ts'
import type { LinkPluginOptions } from './link.ts'
import { openLinkByAnchor } from './link-anchor.ts'

function drawLink(href: string, options: LinkPluginOptions = {}) {
  const doc = linesDocument([{ type: 'paragraph', content: [text('go', { _: 'link', href })] }])
  const view = openView({ doc, plugins: linePlugins, pluginConfigs: { link: options } })
  view.flush()
  return { plugin: view.getPlugin('link')!, anchor: view.content.querySelector('a')! }
}

// The base loses its closing slash and a path gains an opening one if it has none, so `a/b` and
// `/a` both join with a single slash. The script starts with neither link prefix, hence type 0.
it.each([
  ['example.com', 'http://example.com', 0],
  ['#part', '#part', 1],
  ['#dlink=a/b', 'https://drive.test/x/a/b', 2],
  ['#dlink=/a', 'https://drive.test/x/a', 2],
  ['java\tscript:alert(1)', '', 0],
])('resolves %s to "%s"', (value, href, type) => {
  const { plugin } = drawLink('#', { baseDriveUrl: () => 'https://drive.test/x/' })
  expect(plugin.parseLinkValue(value)).toMatchObject({ href, type })
})

it('opens links beside the page, and those into the document on it', () => {
  const { anchor } = drawLink('example.com')
  // The property gives the resolved address, hence a closing slash that the attribute doesn't
  // have.
  expect([anchor.href, anchor.target, anchor.rel]).toEqual([
    'http://example.com/',
    '_blank',
    'noreferrer noopener',
  ])
  expect(drawLink('#part').anchor.hasAttribute('target')).toBe(false)
  expect(drawLink('javascript:alert(1)').anchor.hasAttribute('href')).toBe(false)
})

it('lets a linked picture be tapped, which else lets the pointer through', () => {
  const { anchor } = drawLink('example.com')
  // This value is inherited, so without a style of its own the child would compute to `none`.
  anchor.parentElement!.style.pointerEvents = 'none'
  expect(getComputedStyle(anchor.firstElementChild!).pointerEvents).toBe('auto')
})

it('goes to a heading of the document when its link is clicked, unless somebody else has', () => {
  const { anchor, plugin } = drawLink('#part')
  const [around, heading] = [document.createElement('p'), document.createElement('p')]
  // Gets the same id as the heading but stands earlier and outside the content, so a search of the
  // whole page would find it first.
  document.body.prepend(around)
  // As headers and floating drawings are shown
  const copy = anchor.cloneNode(true) as HTMLAnchorElement
  // Cloning leaves listeners behind, so the copy works only because clicks are handled on the
  // content.
  plugin.pm.content.append(heading, copy)
  onTestFinished(() => around.remove())
  const shown = [around, heading].map(element => {
    element.id = 'part'
    return vi.spyOn(element, 'scrollIntoView')
  })
  anchor.click()
  copy.click()
  expect(shown.map(({ mock }) => mock.calls.length)).toEqual([0, 2])

  // Runs before the click bubbles up to the content, whose handler leaves prevented events alone,
  // so the count stays at 2.
  anchor.addEventListener('click', event => event.preventDefault(), { capture: true })
  anchor.click()
  expect(shown[1]).toHaveBeenCalledTimes(2)
})

it('says that a link into the document was followed, though its place is gone', () => {
  const { plugin } = drawLink('#')
  expect(plugin.openLink('#gone')).toBe(true)
})

it("opens files of the drive on the page's own site when no other is named", () => {
  const opened = watchOpenedLinks()
  const { plugin } = drawLink('#')
  expect(['#dlink=a/b', 'java\tscript:alert(1)'].map(value => plugin.openLink(value))).toEqual([
    true,
    false,
  ])
  expect(opened).toEqual(['/a/b'])
})

it('opens no script, whoever asks', () => {
  const opened = watchOpenedLinks()
  // Browsers drop the leading space and the line break and ignore case in the scheme, so the
  // second address is a script, too.
  const addresses = ['javascript:alert(1)', ' Java\nScript:alert(1)', 'mailto:a@b.c', '/a/b']
  expect(addresses.map(openLinkByAnchor)).toEqual([false, false, true, true])
  expect(opened).toEqual(['mailto:a@b.c', '/a/b'])
})

it('copies links into the document with the address of its page', () => {
  const { plugin } = drawLink('#part', { sourceOfficeUrl: 'https://docs.test/7/' })
  expect(plugin.getLink('#part')).toBe('https://docs.test/7#heading_id=part')
  expect(plugin.getLink('')).toBe('')
})

function watchOpenedLinks(): (string | null)[] {
  const opened: (string | null)[] = []
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    // One anchor is reused for all addresses, so its `href` has to be read at the moment of the
    // click.
    opened.push(this.getAttribute('href'))
  })
  onTestFinished(() => click.mockRestore())
  return opened
}
