/*
 * Checks page geometry from paper and margins to the state of nodes, and then how decorators are
 * found and copied. The expected sizes are in px, rounded to two decimals.
 */
import { describe, expect, it } from 'vitest'
import { pageState, paragraphState } from '../node-state.ts'
import { documentOf } from '../testing/document-of.ts'
import { type DecoratorPageType, findPageDecorator } from './page-decorate.ts'
import { PageSetup } from './page-setup.ts'

/**
 * Portrait a4 with margins of 2.54 cm, which is 96 px, on each side.
 */
const normal = PageSetup.getDefaultPageSetup()

describe('the sizes of pages', () => {
  it('are those of the paper, each one record', () => {
    const size = PageSetup.getPageSizeByType('a4', 'landscape')
    expect(size).toEqual({ width: 1122.52, height: 793.7 })
    // `toBe` on purpose: layout compares sizes by identity, so an equal copy wouldn't do.
    expect(PageSetup.getPageSizeByType('a4', 'landscape')).toBe(size)
  })

  // The last two are names that plain objects inherit; a bare lookup would find something that
  // isn't a paper size.
  it.each(['a6', 'constructor', '__proto__'])('are those of a4 for %s', type => {
    expect(PageSetup.getPageSizeByType(type, '')).toEqual({ width: 793.7, height: 1122.52 })
  })

  // Text keeps 96 px, so margins share 793.7 - 96 = 697.7 px of the width. Two of 20 cm get 348.85
  // each. A huge one is first cut to the page's width, then shrunk to 697.7. A label of 60 px has
  // no room to share, which leaves 0.
  it.each([
    ['no margins', { left: 0, right: 0 }, { left: 0, right: 0 }],
    ['margins as wide as the page', { left: 20, right: 20 }, { left: 348.85, right: 348.85 }],
    ['one beyond all bounds', { left: 0, right: 1e308 }, { left: 0, right: 697.7 }],
    ['margins on a small label', { paper: { width: 60, height: 60 } }, { left: 0, right: 0 }],
  ])('leave room for text with %s', (_case, margins, padding) => {
    expect(PageSetup.getPagePadding({ ...normal, ...margins })).toMatchObject(padding)
  })
})

it('brings all that stands on a page up to date when the page changes', () => {
  const root = documentOf({ type: 'paragraph' })
  const area = root.child(3)
  const turned = root.replaceRootAttrs({ page_setup: { ...normal, orientation: 'landscape' } })
  expect(pageState(turned.child(3)).page_size).toEqual({ width: 1122.52, height: 793.7 })
  // The turned page is 1122.52 px wide, less two margins of 96.
  expect(pageState(turned.child(4).child(0)).page_content_size!.width).toBe(930.52)
  expect(paragraphState(turned.child(3).child(0)).text_rect_info!.width).toBe(930.52)
  // The edit area is still the same node: its state was renewed in place.
  expect(turned.child(3)).toBe(area)
})

describe('headers, footers and page numbers', () => {
  const root = documentOf({ type: 'paragraph' })
  const decorate = root.child(4)

  it.each([
    ['footer', 'even', 4],
    ['header', 'cover', 0],
    ['page_num', 'cover', 6],
  ] as const)('are found: the %s of %s pages', (type, page, index) => {
    expect(findPageDecorator(root, type, page).node).toBe(decorate.child(index))
    // Searched from the decorate node, the offset counts within that node.
    expect(findPageDecorator(decorate, type, page).offset).toBe(decorate.offsetAt(index))
  })

  it('are copied with the settings that say where they are shown', () => {
    const attrs = { 'num-first': 5, 'num-pos': 'tl', 'place-show': true }
    const copy = decorate.copyWithAttrs(attrs).render({ target: 'clipboard' }).firstElementChild!
    const read = decorate.type.matchDOMTag!['div[orlidecorate]'] as (dom: Element) => object
    expect(decorate.type.create({ ...read(copy) }).attrs).toMatchObject(attrs)
  })

  it('are looked for in documents alone', () => {
    expect(() => findPageDecorator(root.child(3).child(0), 'header', 'even')).toThrow(
      'Invalid parent node: paragraph',
    )
    // The cast gets a wrong kind of page past the type check, to reach the error at run time.
    expect(() => findPageDecorator(root, 'header', 'odd' as DecoratorPageType)).toThrow(
      'There is no matched node. name: header, type: odd',
    )
  })
})
