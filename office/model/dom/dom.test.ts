/*
 * Runs the DOM helpers on real nodes of a browser page, as layout, style sheets and frames can't
 * be checked without one. Most tests get their nodes from `element`, which attaches parsed markup
 * to the body and has it removed when the test ends, so that no test sees the nodes of another.
 * Where a whole document is to be replaced, an iframe supplies it and the page of the tests stays
 * as it is.
 */
import { describe, expect, it, onTestFinished } from 'vitest'
import { insertForward, prependAllChilds } from './change-tree.ts'
import { openWindow, resetDocument } from './documents.ts'
import { isElementCategory } from './element-categories.ts'
import { cloneWithTag } from './elements.ts'
import { extractCSSFontFaceRulesText } from './font-faces.ts'
import { toggleFullscreen } from './fullscreen.ts'
import { svgNS, xlinkNS } from './node-kinds.ts'
import { waitReadyStateComplete } from './ready-state.ts'
import { applyAllCssStyleRules } from './style-rules.ts'
import { contains, findCorrespondingDescendant, findIndexAlong } from './tree.ts'
import { uniqueDomId } from './unique-id.ts'
import { isDisplayed, isHidden } from './visibility.ts'

/** It is on the page until the test ends. */
function element(markup: string): Element {
  const place = document.createElement('div')
  place.innerHTML = markup
  document.body.append(place)
  // Registers with the test that is running, so `element` can only be called from within one.
  onTestFinished(() => place.remove())
  return place.firstElementChild!
}

describe('the tree', () => {
  it('leads from one place to the same place elsewhere', () => {
    const root = element('<div><i></i><i></i><p>a<b></b></p></div>')
    const other = root.cloneNode(true)
    const text = root.querySelector('p')!.firstChild!
    // The path is read from the node upwards: the text is child 0 of the paragraph, which is child
    // 2 of the root. The way down therefore takes the indexes from the end.
    expect(findIndexAlong(text, root)).toEqual([0, 2])
    expect(findIndexAlong(root, root)).toEqual([])
    expect(findCorrespondingDescendant(root, text, other)).toBe(other.childNodes[2]!.firstChild)
    expect(findCorrespondingDescendant(root, document.body, other)).toBeNull()
  })

  it('takes children over in their order, and touches nothing that is in place', () => {
    const root = element('<div><i></i></div>')
    const from = document.createElement('div')
    from.innerHTML = 'a<b></b>'
    prependAllChilds(root, from)
    expect(root.innerHTML).toBe('a<b></b><i></i>')
    // The callback can stay empty, because `takeRecords` below fetches the changes at once.
    // Inserting a node where it already is would still be recorded as a removal and an addition;
    // the check of the sibling in `insertForward` prevents that.
    const observer = new MutationObserver(() => {})
    observer.observe(root, { childList: true })
    insertForward(root.querySelector('i')!, root.querySelector('b')!)
    expect(observer.takeRecords()).toEqual([])
  })

  it('contains texts, which contain only themselves', () => {
    const root = element('<p>a</p>')
    const text = root.firstChild!
    expect([contains(root, text), contains(text, text), contains(text, root)]).toEqual([
      true,
      true,
      false,
    ])
    expect(contains(document, text)).toBe(true)
  })
})

describe('an element under another tag name', () => {
  it('keeps attributes that cannot be set by name', () => {
    const clone = cloneWithTag(element('<b id="a" x<y="1">t<i></i></b>'), 'strong', true)
    expect(clone.outerHTML).toBe('<strong id="a" x<y="1">t<i></i></strong>')
  })

  it('stays in its namespace', () => {
    const image = document.createElementNS(svgNS, 'image')
    // Set this way the attribute has no namespace, though its name has the prefix. The clone must
    // put it into the XLink namespace, or `getAttributeNS` would not find it.
    image.setAttribute('xlink:href', '#a')
    const clone = cloneWithTag(image, 'use')
    expect([clone.namespaceURI, clone.getAttributeNS(xlinkNS, 'href')]).toEqual([svgNS, '#a'])
  })
})

it('puts the rules of a sheet before the inline style, in their order', () => {
  const root = element('<div><p style="font-size: 2px">a</p></div>')
  // The sheet is never attached to the page, so its rules can reach the paragraph only by being
  // written into the style attribute. Both colours are kept and the later one wins, as in the
  // sheet; the rule for print is left out.
  const sheet = new CSSStyleSheet()
  sheet.replaceSync('p { color: red } @media print { p { top: 0 } } p { color: blue }')
  applyAllCssStyleRules(root, sheet)
  expect(root.firstElementChild!.getAttribute('style')).toBe(
    'color: red; color: blue; font-size: 2px',
  )
})

it('sees what takes part in the layout', () => {
  const shown = element('<p>a<b style="display: none">b</b></p>')
  const hidden = shown.querySelector('b')!
  expect([shown, hidden, hidden.firstChild!].map(isDisplayed)).toEqual([true, false, false])
  expect([isHidden(shown.firstChild!), isHidden(hidden), isHidden(hidden, true)]).toEqual([
    false,
    true,
    true,
  ])
  // A text without a parent has no place in any layout.
  expect(isDisplayed(document.createTextNode('c'))).toBe(false)
})

it('writes a whole page into a frame, its texts escaped', async () => {
  // A frame without an address has an empty document as soon as it is attached, so
  // `contentDocument` is there without waiting. Opening that document for writing keeps the same
  // object, and `page` stays valid after the reset.
  const frame = element('<iframe></iframe>') as HTMLIFrameElement
  const page = frame.contentDocument!
  resetDocument(page, {
    lang: 'e"n',
    headContent: [
      { metas: { 'x-a': '"&' }, styles: ['', 'data:text/css,a&b'] },
      '<title>t</title>',
    ],
    bodyContent: '<p>b</p>',
  })
  // Closing the document doesn't complete it at once while the style sheet of its head is still
  // loading.
  await waitReadyStateComplete(page)
  // "CSS1Compat" shows that the doctype was written, as a page without one is in quirks mode. The
  // quote in the language would have ended the attribute early had it not been escaped.
  expect([page.documentElement.lang, page.title, page.characterSet, page.compatMode]).toEqual([
    'e"n',
    't',
    'UTF-8',
    'CSS1Compat',
  ])
  expect(page.querySelector('meta[http-equiv]')!.getAttribute('content')).toBe('"&')
  // Of the two styles given, the empty one makes no link.
  expect(page.querySelectorAll('link')).toHaveLength(1)
  expect(page.body.innerHTML).toBe('<p>b</p>')
})

it('hands its font faces to a new window with their addresses whole', () => {
  // The style element comes last on the page, so its sheet is the last of `document.styleSheets`
  // below.
  element('<style>@font-face { font-family: "A"; src: url("a.woff2?b&c") }</style>')
  const address = new URL('a.woff2?b&c', document.baseURI).href
  expect(
    extractCSSFontFaceRulesText([document.styleSheets[document.styleSheets.length - 1]!]),
  ).toContain(`url("${address}")`)
  const frame = element('<iframe></iframe>') as HTMLIFrameElement
  // `openWindow` uses just these two members of the window that opens. The frame takes the part of
  // the new window, so no popup is needed.
  const opener = { document, open: () => frame.contentWindow } as unknown as Window
  const opened = openWindow(opener, { inheritFontFaces: true })!
  expect(opened.document.querySelector('style')!.textContent).toContain(address)
})

it('refuses fullscreen for an element outside the page', async () => {
  // The reason is a plain text, so it is compared with `toBe`; `toThrow` is meant for errors.
  await expect(toggleFullscreen(document.createElement('p'))).rejects.toBe(
    'Given element is not attached to a document.',
  )
})

it('knows tags by category in either case, and ids that are free', () => {
  expect([isElementCategory('TD', 'table'), isElementCategory('span', 'block')]).toEqual([
    true,
    false,
  ])
  expect(isElementCategory(document.createElement('td'), 'table')).toBe(true)
  const simple = { isSimpleDOM: true as const, orliIdMap: {} }
  // `expect` receives the map before `uniqueDomId` has run, yet the comparison sees the new id,
  // since it is added to that same object.
  expect(simple.orliIdMap).toEqual({ [uniqueDomId(simple, 'table-id')]: 'table-id' })
  expect(uniqueDomId(document, 'table-id')).toMatch(/^[A-Za-z0-9]{10}$/)
})
