import { expect, it } from 'vitest'
import { readsRightToLeft, type TextDirection } from '#common/text/characters/text-direction.ts'
import type { MarkJson } from '#office/model/marks/mark-json.ts'
import { InlineDomIterator } from './inline-dom-iterator.ts'
import { InlineItemManager } from './inline-item-manager.ts'
import { raiseFontSize, searchMinimumFontSize } from './minimum-font-size.ts'
import { fillTab } from './tab-leader.ts'
import { linesSchema } from './testing/line-view.ts'
import { TextAligner } from './text-aligner.ts'

it('measures text by those of its marks that change its size', () => {
  const manager = new InlineItemManager(linesSchema, {
    createRawInlineItem: () => ({ type: 'text', text: 'a' }),
  })
  const styleOf = (...marks: MarkJson[]) =>
    manager.createInlineDrawingStyle(linesSchema.marksFromJSON(marks))
  const size = { _: 'font_size', value: 20 }
  const color = { _: 'color', value: '#ff0000' }
  expect(styleOf(size, { _: 'strong' }, color)).toEqual({ fontSize: '20pt', fontWeight: 'bold' })
  const fontFamily = expect.stringMatching(/^"Georgia"(,serif)?$/)
  expect(styleOf(size, { _: 'font_family', value: 'Georgia' }, { _: 'superscript' })).toEqual({
    fontSize: '16pt',
    fontFamily,
    verticalAlign: 'super',
    verticalAlignReferenceStyle: { fontSize: '20pt', fontFamily },
    additionalLineStyles: { fontSize: '20pt' },
  })
})

it.each([
  [6, 9],
  [10, 10],
  ['12pt', 16],
])('raises a font size of %s to the smallest that is drawn', (fontSize, px) => {
  expect(raiseFontSize({ fontSize }, 9)).toEqual({ fontSize: px })
  expect(raiseFontSize({ fontSize }, null)).toEqual({ fontSize })
})

it.each([
  [1, null],
  [9, 9],
  [15, 15],
  [40, 26],
])('finds out that nothing is drawn below %d px', (smallest, found) => {
  expect(searchMinimumFontSize(px => px >= smallest)).toBe(found)
})

it('fills a tab with leaders that end at the text behind it', () => {
  const widthOf = (text: string) => (text === ' ' ? 4 : 3)
  const fill = (width: number, leader?: string, direction: TextDirection = 'ltr') =>
    fillTab(width, leader, direction, widthOf)
  expect(fill(40, '.')).toEqual({ text: ` ${'.'.repeat(13)}`, over: 3 })
  expect(fill(40, '.', 'rtl')).toEqual({ text: `${'.'.repeat(13)} `, over: 1 })
  expect(fill(10, '_')).toEqual({ text: '____', over: 2 })
  expect(fill(10)).toEqual({ text: '   ', over: 2 })
  expect(fill(0, '.').text).toBe('')
})

it('aligns what fits, and starts with what does not', () => {
  const ranges = (['left', 'right', 'center', 'justify'] as const).map(align => {
    const aligner = new TextAligner(align)
    return [100, 350].map(width => aligner.computeAlignedContentRange(width, 300))
  })
  const tooWide = [0, 350]
  expect(ranges).toEqual([
    [[0, 100], tooWide],
    [[200, 300], tooWide],
    [[100, 200], tooWide],
    [[0, 100], tooWide],
  ])
})

it('begins at the right where the text reads so, which a mark says at the left edge', () => {
  expect(new TextAligner('justify').computeAlignedContentRange(100, 300, 'rtl')).toEqual([200, 300])
  const read = readsRightToLeft
  expect([read('שלום', 'left'), read('\u200fa', 'left'), read('שלום', 'right')]).toEqual([
    false,
    true,
    true,
  ])
})

it('walks the elements that have data, both ways', () => {
  const container = document.createElement('p')
  container.innerHTML = '<i></i><b>1</b><i></i><b>2</b><i></i>'
  const read = (element: Element) => element.textContent || undefined
  const iterator = new InlineDomIterator(container, read)
  expect(iterator.getValue()?.data).toBe('1')
  expect([iterator.peekNext()?.data, iterator.next()?.data, iterator.prev()?.data]).toEqual([
    '2',
    '2',
    '1',
  ])
  expect(iterator.prev()).toBeUndefined()
  expect(iterator.peekNext()).toBeUndefined()
  expect(new InlineDomIterator(container, read, { reversed: true }).getValue()?.data).toBe('2')
  expect(new InlineDomIterator(container, () => null).getValue()).toBeUndefined()
})
