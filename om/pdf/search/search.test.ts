/*
 * Drives the search bar over one PDF of ten pages with three matches. The tests depend on their
 * order: the document is opened once, and the bar, its text and the selected match carry over.
 * Typing selects match 1, the button leads to 2, and Ctrl+G to 3, after which Escape closes the
 * bar.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { nextTick } from 'vue'
import type { OMPdfContent } from '../pages/om-pdf-content.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, find, findAll, openPdf, viewer } from '../testing/open-pdf.ts'
import { usePdfSearchStore } from './search-store.ts'

// "needle" stands once on the first page and twice on the ninth, 10 lines below its top.
const lines = Array.from({ length: 9 }, () => 'hay hay hay')
/**
 * The seven pages without a match make the step from the first match to the second a long scroll.
 */
const pages = [
  { lines: ['a needle here'] },
  ...Array.from({ length: 7 }, () => ({ lines })),
  { lines: [...lines, 'one Needle, two needles'] },
  {},
]

let content: OMPdfContent
/**
 * Queried at each call, as the field comes late and goes away when the bar is closed.
 */
const field = () => find<HTMLInputElement>('[orli-id="search-input"] input')
const count = () => find('.search-count').textContent
const countIs = (text: string) => vi.waitFor(() => expect(count()).toBe(text))
const selected = () => appears('.highlight.selected')
const scroller = () => find('.el.scrollable')
const buttons = () => findAll<HTMLButtonElement>('button.search-button, .search-button button')
const press = (label: string) => userEvent.click(find(`.search-bar [aria-label="${label}"]`))

beforeAll(async () => {
  content = await openPdf(await makePdf({ pages }))
  content.zoomTo(1)
})
afterAll(() => viewer.clear())

describe('the search bar', () => {
  it('opens with the focus in its field and finds what is typed', async () => {
    viewer.getActiveHandler()!.search()
    await appears('.om-search-panel')
    await vi.waitFor(() => expect(document.activeElement).toBe(field()))
    // Both counts are still -1, which the bar shows as an empty text.
    expect(count()).toBe('')
    await userEvent.keyboard('needle')
    // Where typing takes long, its beginning is searched for first, and found as often.
    await vi.waitFor(async () => expect((await selected()).textContent).toBe('needle'))
    await countIs('1 of 3')
  })

  it('searches at once on Enter, and not once more for the keys before', async () => {
    // Within the pause after which the typed text is searched for by itself
    field().value = 'Needle'
    // Both events go out at once, well within the typing pause of 500 ms. The capital N makes this
    // another text than "needle"; the same text would go on to match 2.
    field().dispatchEvent(new InputEvent('input', { bubbles: true }))
    field().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await countIs('1 of 3')
    // 600 ms outlast the pause. A search still waiting would ask for "Needle" a second time and
    // move the count to "2 of 3".
    await new Promise(resolve => setTimeout(resolve, 600))
    expect(count()).toBe('1 of 3')
  })

  it('goes on to the next match, which it scrolls to and marks more strongly', async () => {
    await press('↓')
    await countIs('2 of 3')
    const match = await selected()
    expect(match.textContent).toBe('Needle')
    const line = match.parentElement!
    // The scrolling may still be under way, hence the wait. A precision of -1 accepts a difference
    // of less than 5 pixels.
    await vi.waitFor(() =>
      expect(line.getBoundingClientRect().top).toBeCloseTo(
        scroller().getBoundingClientRect().top,
        -1,
      ),
    )
    // The selected mark reads "Needle", so this one must be a match that isn't selected.
    expect(findAll('.highlight').map(mark => mark.textContent)).toContain('needle')

    // Marks that are drawn anew leave the view where the user has put it.
    scroller().scrollTop -= 100
    const { scrollTop } = scroller()
    const { eventBus } = (await content.getServices())!
    // An index of -1 means all pages. The highlighter redraws and reports the selected match
    // again, but PdfSearch has already moved to it and ignores the report.
    eventBus.dispatch('updatetextlayermatches', { pageIndex: -1 })
    expect(scroller().scrollTop).toBe(scrollTop)
  })

  it.each([
    [0, 3, false],
    [1, 1, false],
    [1, 2, true],
  ])('at match %i of %i can move on: %s', async (current, total, canMove) => {
    const store = usePdfSearchStore()
    // Put back at the end, as the next test goes on from match 2 of 3.
    const before = [store.currentCount, store.totalCount] as const
    store.updateMatchesCount(current, total)
    await nextTick()
    const isEnabled = buttons().map(button => button.getAttribute('aria-disabled') === 'false')
    // The third button closes the bar and stays enabled. At 1 of 1 there is no other match to go
    // to.
    expect(isEnabled).toEqual([canMove, canMove, true])
    store.updateMatchesCount(...before)
  })

  it('passes on the keys for the next match, and keeps all others', async () => {
    await userEvent.click(field())
    await userEvent.keyboard('{Control>}g{/Control}')
    await countIs('3 of 3')
    // The bar stops both keys from reaching the viewer: Escape closes the bar alone, and the
    // viewer stays open.
    await userEvent.keyboard('{ArrowLeft}{Escape}')
    expect(find('.om-search-panel')).toBeNull()
    expect(viewer.isHidden()).toBe(false)
    await vi.waitFor(() => expect(find('.highlight')).toBeNull())
    viewer.getActiveHandler()!.search()
    await appears('.om-search-panel')
    // Closing has reset the counts, so "3 of 3" doesn't come back.
    expect(count()).toBe('')
  })
})
