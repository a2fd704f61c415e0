/*
 * Hands the viewer places in page units, then checks the marks by their boxes on the screen and by
 * the scroll position; null in place of the list takes the marks away. The last test makes a mark
 * directly, without a document.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { find, findAll, openPdf, viewer } from '../testing/open-pdf.ts'
import { createHighlightMark } from './highlight-mark.ts'

afterAll(() => viewer.clear())

it("marks the host's places, and scrolls to the first of them", async () => {
  const content = await openPdf(await makePdf({ pages: [{}, {}, {}] }))
  content.zoomTo(1.5)
  const place = { x0: 10, y0: 20, x1: 110, y1: 40 }
  viewer.updateHighlights([
    { ...place, page_number: 2 },
    { ...place, page_number: 1, type: 'image' },
    { ...place, page_number: '3' },
  ])
  const marks = () => findAll('.orli-om-pdf-page-highlight')
  await vi.waitFor(() => expect(marks()).toHaveLength(2))

  // In the order of the document: the mark on page 1 comes first, though its place was given
  // second.
  const [media, plain] = marks()
  expect(media!.classList).toContain('media-highlight')
  expect(plain!.classList).toContain('highlight')
  const page = find('.orli-om-pdf-page:nth-child(2)').getBoundingClientRect()
  const { left, top, width, height } = plain!.getBoundingClientRect()
  // Page units times the zoom: 10 * 1.5 = 15 and (110 - 10) * 1.5 = 150.
  expect({ left: left - page.left, top: top - page.top, width, height }).toEqual({
    left: 15,
    top: 30,
    width: 150,
    height: 30,
  })
  // First means first in the host's list, here on page 2. The last 30 is the mark's top within its
  // page.
  expect(find('.el.scrollable').scrollTop).toBe(792 * 1.5 + 20 + 30)

  viewer.updateHighlights(null)
  await vi.waitFor(() => expect(marks()).toHaveLength(0))
})

it('marks a place for which the host gives no class', () => {
  useConfigStore().highlight = { media: { class: '' } }
  const mark = createHighlightMark({ page_number: 1, x0: 1, y0: 2, x1: 3, y1: 5, type: 'image' })
  expect([...mark.classList]).toEqual(['orli-om-pdf-page-highlight'])
})
