/*
 * Runs the PDF component in a real browser and checks what a user would meet: places and sizes of
 * pages, pixels of canvases, the scroll position, the selected text. Most tests make a small file,
 * with annotations written straight into its objects where needed, open it, and wait until the
 * queue has drawn, since drawing goes on after opening. Expected numbers mostly come from a view
 * of 1000 by 800 px and pages of 612 by 792 units with gaps of 20 px. The viewer is shared and
 * cleared only at the end, so a test that changes the viewport, the selection or a prototype puts
 * it back itself.
 */
import { degrees, PDFName, PDFString } from '@cantoo/pdf-lib'
import { afterAll, afterEach, describe, expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { watch } from 'vue'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { makePdf, type TestPage } from '../testing/make-pdf.ts'
import { appears, find, findAll, openPdf, showPdf, stateIs, viewer } from '../testing/open-pdf.ts'
import { BlankPdfPage } from './blank-pdf-page.ts'
import { PageCanvases } from './page-canvases.ts'

/**
 * Every entry is the same object, so the pages are all alike. The parameter hides the browser's
 * `page` from the import.
 */
const pagesOf = (count: number, page: TestPage = {}) => Array.from({ length: count }, () => page)
const scroller = () => find('.el.scrollable')
const canvases = () => findAll<HTMLCanvasElement>('canvas')
/**
 * The text layer comes after the picture, once scrolling rests, so waiting for it means waiting
 * for a finished page. A canvas alone doesn't tell that.
 */
const drawn = '.orli-om-pdf-page-text-layer'

// Some tests set another `devicePixelRatio` or `screen`. Left in place, they would change the
// canvas sizes that later tests expect.
afterEach(() => vi.unstubAllGlobals())
afterAll(() => viewer.clear())

describe('the column of pages', () => {
  it('fits to the widest page, also when that one comes late', async () => {
    const pages = [{}, { size: [1224, 792] as const }, { size: [300, 300] as const }]
    const content = await openPdf(await makePdf({ pages }))
    // 95 % of the view's 1000 px for 1224 units
    expect(content.getZoomRatio()).toBeCloseTo(950 / 1224)
    // At 950 / 1224, about 0.776, the default 612 units become 475 px, 1224 become 950, and 300
    // become 232.8, which `offsetWidth` rounds to 233.
    expect(findAll('.orli-om-pdf-page').map(({ offsetWidth }) => offsetWidth)).toEqual([
      475, 950, 233,
    ])
    const { left, width } = find('.orli-om-pdf-page:nth-child(3)').getBoundingClientRect()
    // The narrow page has to be centred in the 1000 px. A precision of -1 lets the value differ by
    // less than 5 px.
    expect(left + width / 2).toBeCloseTo(500, -1)
  })

  it('keeps the zoom that the user chose when a wider page comes', async () => {
    const content = await openPdf(await makePdf({ pages: [{}] }))
    content.zoomTo(1)
    // Blank pages are handed in directly, so a wider page can arrive at a chosen moment without a
    // file that has one.
    content.processPage(new BlankPdfPage({ width: 1224, height: 792 }), 1)
    expect(content.getZoomRatio()).toBe(1)
    // Fitting again gives up the user's zoom, so the next wide page may change it: 950 / 2000 is
    // 0.475.
    content.zoomFit()
    content.processPage(new BlankPdfPage({ width: 2000, height: 792 }), 2)
    expect(content.getZoomRatio()).toBeCloseTo(950 / 2000)
  })

  it('counts a page as shown until its lower edge has passed the middle of the view', async () => {
    const content = await openPdf(await makePdf({ pages: pagesOf(3) }))
    content.zoomTo(1)
    const middle = useViewStore().fitCenter.y
    // At zoom 1 the first page ends at 792. This scroll position puts the middle of the view at
    // 791, still on that page; one pixel more puts it at 792, which counts for the second.
    content.getScrollable().scrollTo(0, 792 - middle - 1)
    expect(content.getShowingPage()).toBe(1)
    content.getScrollable().scrollTo(0, 792 - middle)
    expect(content.getShowingPage()).toBe(2)
  })

  it('begins with the same line after the phone is turned', async () => {
    const content = await openPdf(await makePdf({ pages: pagesOf(6) }))
    const fourth = find('.orli-om-pdf-page:nth-child(4)')
    // The index counts from 0, so 3 is the fourth page, the one found by `nth-child(4)`.
    content.scrollToPageWithOffset(3, 200)
    await page.viewport(500, 1000)
    // The new fit is 95 % of 500 px. Measuring earlier would still find the old layout.
    await vi.waitFor(() => expect(fourth.offsetWidth).toBe(475))
    const { top, height } = fourth.getBoundingClientRect()
    // 200 of the page's 792 units are above the view.
    expect(-top / height).toBeCloseTo(200 / 792, 1)
    // The hook after each test takes back stubbed globals only, so the viewport is set back here.
    await page.viewport(1000, 800)
  })

  it('shows a document without any page as a success', async () => {
    const content = await openPdf(await makePdf({ pages: [{}] }))
    content.cleanup()
    // `initData` asks for the download info at once, so even a document without pages must offer
    // it.
    const doc = { numPages: 0, getDownloadInfo: async () => ({ length: 0 }) }
    content.initData({ doc: doc as never, copyable: true })
    // `ready` gives false as long as there is no render promise, so the rendering has to be
    // started before asking.
    await content.renderPages()
    expect(await content.ready()).toBe(true)
  })

  it('keeps the place of a page that cannot be loaded, and fails when none can', async () => {
    const content = await openPdf(await makePdf({ pages: pagesOf(3) }))
    // Taken out first, because `initData` puts another instance in place of this one. The real
    // document goes on serving the pages that aren't broken.
    const { doc } = content.pdfInstance!
    // Page numbers count from 1 here, as in `getPage`. The calls go through functions so that the
    // real document stays their `this`.
    const withoutPages = (...broken: number[]) =>
      ({
        numPages: 3,
        getDownloadInfo: () => doc.getDownloadInfo(),
        getPage: (number: number) =>
          broken.includes(number) ? Promise.reject(new Error('broken')) : doc.getPage(number),
      }) as typeof doc
    const show = (document: typeof doc) => {
      content.cleanup()
      content.initData({ doc: document, copyable: true })
      return content.renderPages()
    }
    await show(withoutPages(1))
    expect(findAll('.orli-om-pdf-page').map(page => page.className)).toEqual([
      'orli-om-pdf-page blank-page',
      'orli-om-pdf-page',
      'orli-om-pdf-page',
    ])
    // The page that failed takes the height of an ordinary one, so those after it lie where they
    // would have been.
    expect(find('.blank-page').offsetHeight).toBe(792)
    await expect(show(withoutPages(1, 2, 3))).rejects.toThrow('None of the pages')
  })
})

describe('drawing', () => {
  it('keeps the sign of loading until a page shows', async () => {
    const store = useViewStore()
    const canvasCounts: number[] = []
    // Set up before opening, to see each change. An entry is added when neither sign is left, so
    // `[1]` says two things: a canvas was there at that moment, and the signs didn't come back and
    // go a second time.
    const stop = watch(
      () => store.loading || store.isBlank,
      isShown => isShown || canvasCounts.push(canvases().length),
    )
    await openPdf(await makePdf({ pages: [{}] }))
    await vi.waitFor(() => expect(canvasCounts).toEqual([1]))
    stop()
  })

  it.each([
    ['as fine as the screen', 612, 1],
    ['in hundredths where its canvas would get too large', 14_400, 0.2],
    ['at all, even if it is as large as a town', 10_000_000, 2 ** 11.5 / 10_000_000],
  ])('draws a page %s', (_how, side, scale) => {
    // The limit shows as a side of 2 ** 11.5, about 2896 px, which makes a square of 2 ** 23
    // pixels. 612 stays below it and keeps 1. For 14,400 the ratio is 0.2011, cut to 0.2. For ten
    // million units hundredths would give 0, so there the exact ratio is expected.
    const page = new BlankPdfPage({ width: side, height: side })
    page.updateLocation(1)
    expect(page.getRenderScale()).toBeCloseTo(scale, 12)
  })

  it('draws what is in view as fine as the screen where the whole page would be too large', async () => {
    vi.stubGlobal('devicePixelRatio', 3)
    vi.stubGlobal('screen', { width: 400, height: 600 })
    const file = await makePdf({
      pages: [{}],
      // From 300 to 310 units from the left, and 400 to 410 from the top
      change: ([page]) => page!.drawRectangle({ x: 300, y: 382, width: 10, height: 10 }),
    })
    const content = await openPdf(file)
    // In full, the page would now need 3 * 2 * 612 by 3 * 2 * 792 pixels, that is 3672 by 4752.
    content.zoomTo(2)
    content.getScrollable().scrollTo(100, 500)
    const part = await vi.waitFor(() => {
      // The first canvas is the whole page, drawn coarser; the second is the part in view, which
      // lies over it.
      expect(canvases()).toHaveLength(2)
      return canvases()[1]!
    })
    expect(canvases()[0]!.width).toBeLessThan(3 * 2 * 612)
    // Three canvas pixels for each CSS pixel, in both directions, so the part is exactly as fine
    // as the stubbed screen.
    expect([3 * part.offsetWidth, 3 * part.offsetHeight]).toEqual([part.width, part.height])
    const colorAt = (x: number, y: number) => {
      // From page units to CSS pixels by the zoom of 2, then from the part's own corner, then to
      // canvas pixels by 3. For x = 300.5 that is 3 * (601 - offsetLeft).
      const [left, top] = [3 * (2 * x - part.offsetLeft), 3 * (2 * y - part.offsetTop)]
      return part.getContext('2d')!.getImageData(left, top, 1, 1).data[0]
    }
    // Two points just inside opposite corners of the black square, and one a unit outside it on
    // white paper. A shifted or wrongly scaled part would miss at least one of them.
    expect([colorAt(300.5, 400.5), colorAt(309, 409), colorAt(299, 399)]).toEqual([0, 0, 255])

    // It keeps its place until the next one has been drawn.
    const { width } = part.getBoundingClientRect()
    content.zoomTo(2.5)
    // Read right after the zoom, before anything new can be drawn: from 2 to 2.5 the old part is
    // stretched by 1.25.
    expect(part.getBoundingClientRect().width).toBeCloseTo(1.25 * width)
    await vi.waitFor(() => expect(canvases().at(-1)).not.toBe(part))

    const left = canvases().at(-1)!.offsetLeft
    content.getScrollable().scrollBy(100, null)
    // The part belongs to the view and not to the page, so after scrolling by 100 px a new one
    // lies 100 px further along.
    await vi.waitFor(() => expect(canvases().at(-1)!.offsetLeft).toBe(left + 100))
    // Now the whole page needs just 918 by 1188 pixels, so its own canvas is fine enough and the
    // part has to go.
    content.zoomTo(0.5)
    await vi.waitFor(() => expect(canvases()).toHaveLength(1))
  })

  it('holds no memory once the file is closed, not even for what was being drawn', async () => {
    // The spy sits on the prototype because the component keeps its `PageCanvases` private and
    // makes a new one at each cleanup. The real method still runs.
    const create = vi.spyOn(PageCanvases.prototype, 'create')
    const content = await openPdf(await makePdf({ pages: [{}] }))
    await appears('canvas')
    content.zoomTo(2)
    // Not awaited, so that the viewer is cleared in the middle of this drawing.
    void content.getPages()[0]!.render()
    viewer.clear()
    const made = create.mock.results.map(({ value }) => value as HTMLCanvasElement)
    create.mockRestore()
    // 2 * 612: the interrupted drawing already had its canvas, so the check below covers that one
    // too.
    expect(made.at(-1)!.width).toBe(1224)
    // A canvas of width 0 holds no pixels. The interrupted drawing may give its canvas back a
    // little later, hence the wait.
    await vi.waitFor(() => expect(made.filter(({ width }) => width > 0)).toEqual([]))
  })

  it('goes on with the next page when the browser has no memory for one', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { getContext } = HTMLCanvasElement.prototype
    let first: HTMLCanvasElement | undefined
    // A plain function, since `this` has to be the canvas. The first canvas with a class name gets
    // null each time it asks, as when memory has run out; the others reach the real method, which
    // was kept aside before the spy replaced it.
    vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(function (
      this: HTMLCanvasElement,
      ...settings: unknown[]
    ) {
      if (this.className) first ??= this
      return this === first ? null : Reflect.apply(getContext, this, settings)
    } as typeof getContext)
    await openPdf(await makePdf({ pages: pagesOf(2) }))
    await appears('.orli-om-pdf-page:last-child canvas')
    expect(first!.isConnected).toBe(false)
    // The hook after each test doesn't undo spies, and a `getContext` that fails would spoil the
    // tests that follow.
    vi.restoreAllMocks()
  })

  it('draws pages as fine as the screen, the new picture beneath the old one', async () => {
    vi.stubGlobal('devicePixelRatio', 2)
    const content = await openPdf(await makePdf({ pages: [{ lines: ['One'] }] }))
    content.zoomTo(1)
    // A single canvas means that the old picture is gone. Text and links are waited for as well,
    // so that no step of this drawing is left when the zoom changes.
    const isDrawn = (width: number, height: number) =>
      vi.waitFor(() => {
        expect(canvases()).toHaveLength(1)
        expect(canvases()[0]).toMatchObject({ width, height })
        expect(find(drawn)?.hidden).toBe(false)
        expect(find('.orli-om-pdf-page-annotation-layer')).not.toBeNull()
      })
    // The 612 by 792 units times the pixel ratio of 2; at zoom 1.5 further down they are
    // multiplied by 3.
    await isDrawn(1224, 1584)

    const [old] = canvases()
    // Both canvases are there only for a short time, so an observer, set up before the zoom,
    // catches the new one as it is added. Among siblings the later one is painted on top: if the
    // old canvas follows the new one, it still covers it.
    const lyingOnNew = new Promise(resolve => {
      const observer = new MutationObserver(changes => {
        const added = changes.find(({ addedNodes: [node] }) => node instanceof HTMLCanvasElement)
        if (added) resolve(added.nextSibling)
      })
      observer.observe(old!.parentElement!, { childList: true })
    })
    content.zoomTo(1.5)
    expect(await lyingOnNew).toBe(old)
    await isDrawn(1836, 2376)
  })

  it('lets go of canvases far from the view, and draws them again on return', async () => {
    const content = await openPdf(
      await makePdf({ pages: pagesOf(60, { size: [400, 300], lines: ['x'] }) }),
    )
    // A page now takes 300 / 2 px and the gap of 20, so one begins every 170 px and about five fit
    // the view.
    content.zoomTo(0.5)
    for (let top = 0; top < 60 * 170; top += 1000) {
      scroller().scrollTop = top
      // The first page that begins at or below the upper edge of the view: at 1000, `ceil(5.88)`
      // is 6, so the seventh, which begins at 1020. The minimum keeps the number within the 60
      // pages.
      await appears(
        `.orli-om-pdf-page:nth-child(${Math.min(60, 1 + Math.ceil(top / 170))}) ${drawn}`,
      )
      expect(canvases().length).toBeLessThanOrEqual(25)
    }
    expect(find(`.orli-om-pdf-page:first-child canvas`)).toBeNull()
    scroller().scrollTop = 0
    await appears(`.orli-om-pdf-page:first-child ${drawn}`)
  })

  it('draws what comes into view while somebody scrolls slowly, and its text at rest', async () => {
    const content = await openPdf(await makePdf({ pages: pagesOf(12, { lines: ['x'] }) }))
    content.zoomTo(1)
    const fifth = '.orli-om-pdf-page:nth-child(5)'
    // Steps of 20 px with 20 ms between them never let the scrolling rest. The loop ends when the
    // fifth page has its canvas, or at the latest where that page begins, after four pages of 792
    // + 20 px.
    while (!find(`${fifth} canvas`) && scroller().scrollTop < 4 * 812) {
      scroller().scrollTop += 20
      await new Promise(resolve => setTimeout(resolve, 20))
    }
    expect(find(`${fifth} canvas`)).not.toBeNull()
    // Checked without waiting after the last step, while the scrolling doesn't yet count as at
    // rest.
    expect(find(`${fifth} ${drawn}`)).toBeNull()
    scroller().scrollTop = 4 * 812
    await appears(`${fifth} ${drawn}`)
    // Far from the view the text is gone again.
    expect(find(`.orli-om-pdf-page:first-child ${drawn}`)).toBeNull()
  })

  it('draws what comes into view when the window grows', async () => {
    await page.viewport(1000, 400)
    const content = await openPdf(await makePdf({ pages: pagesOf(12) }))
    content.zoomTo(0.3)
    // At 0.3 a page begins about every 258 px. The fourth, at about 773, lies below the view of
    // 400 but near enough to be drawn ahead. The seventh, at about 1546, comes into view only with
    // the height of 1600.
    await appears('.orli-om-pdf-page:nth-child(4) canvas')
    await page.viewport(1000, 1600)
    await appears('.orli-om-pdf-page:nth-child(7) canvas')
    await page.viewport(1000, 800)
  })

  it('lays selectable text over the drawn one, on turned pages too', async () => {
    await openPdf(await makePdf({ pages: [{ lines: ['Turned'], rotation: 90 }] }))
    const text = await appears(`${drawn} span`)
    expect(text.textContent).toBe('Turned')
    const page = find('.orli-om-pdf-page').getBoundingClientRect()
    const { left, top, width, height } = text.getBoundingClientRect()
    // After a quarter turn the sheet's width of 612 units is the height on the screen.
    const scale = page.height / 612
    // 72 units from the left become 72 from the top, and 84 from the top 84 from the right.
    expect(top - page.top).toBeCloseTo(72 * scale, -1)
    expect(page.right - left - width).toBeCloseTo(72 * scale, -1)
    // The word runs downwards, so its box is tall and narrow. Text laid without the turn would be
    // wider than high.
    expect(height).toBeGreaterThan(2 * width)
  })
})

it('marks everything from a click to one with Shift, also beside the text', async () => {
  await openPdf(await makePdf({ pages: [{ lines: ['One', 'Two', 'Three', 'Four'] }] }))
  await appears(`${drawn} .endOfContent`)
  const texts = findAll(`${drawn} span[role=presentation]`)
  // Presses Shift and the mouse on the layer itself, level with the middle of a line but outside
  // its words, and gives the marked words. Splitting at white space makes line breaks in the
  // selection irrelevant.
  const clickBeside = (line: number, side: 'left' | 'right') => {
    const { top, height, [side]: edge } = texts[line]!.getBoundingClientRect()
    const clientX = edge + (side === 'left' ? -20 : 200)
    const place = { clientX, clientY: top + height / 2, shiftKey: true, bubbles: true }
    find(drawn).dispatchEvent(new MouseEvent('mousedown', place))
    return document.getSelection()!.toString().split(/\s+/).filter(Boolean)
  }
  // The selection starts behind the "T" of "Two" and keeps that anchor through all three clicks.
  // Downwards it therefore begins with "wo"; upwards it ends with "T". A click left of a line
  // stops before its words, one to the right takes them in.
  document.getSelection()!.collapse(texts[1]!.firstChild, 1)
  expect(clickBeside(3, 'right')).toEqual(['wo', 'Three', 'Four'])
  expect(clickBeside(3, 'left')).toEqual(['wo', 'Three'])
  expect(clickBeside(0, 'left')).toEqual(['One', 'T'])
  document.getSelection()!.removeAllRanges()
})

describe('a mouse that is pressed beside the text', () => {
  // Every event, even a release, says that the main button is down. So a move after `mouseup` has
  // no effect only if the release itself ended the drag.
  const send = (type: string, clientX: number, clientY: number) =>
    find(drawn).dispatchEvent(new MouseEvent(type, { clientX, clientY, buttons: 1, bubbles: true }))
  const open = async (pages: TestPage[]) => {
    const content = await openPdf(await makePdf({ pages }))
    await appears(`${drawn} .endOfContent`)
    const texts = findAll(`${drawn} span[role=presentation]`)
    const sendBeside = (type: string, line: number, side: 'left' | 'right') => {
      const { top, height, [side]: edge } = texts[line]!.getBoundingClientRect()
      send(type, edge + (side === 'left' ? -5 : 200), top + height / 2)
    }
    return { content, sendBeside }
  }
  const marked = () => document.getSelection()!.toString().split(/\s+/).filter(Boolean)
  // One test ends with the button still held. Without this release its drag would go on into the
  // next test.
  afterEach(() => {
    send('mouseup', 0, 0)
    document.getSelection()!.removeAllRanges()
  })

  it('marks whole lines, downwards and upwards, until it is released', async () => {
    const { sendBeside } = await open([{ lines: ['One', 'Two', 'Three', 'Four'] }])
    sendBeside('mousedown', 1, 'left')
    sendBeside('mousemove', 2, 'right')
    expect(marked()).toEqual(['Two', 'Three'])
    sendBeside('mouseup', 2, 'right')
    // Pressed behind "Four" and moved up to the front of "Three": the start is now the lower end,
    // and both lines are still marked whole.
    sendBeside('mousedown', 3, 'right')
    sendBeside('mousemove', 2, 'left')
    expect(marked()).toEqual(['Three', 'Four'])
    sendBeside('mouseup', 2, 'left')
    sendBeside('mousemove', 0, 'left')
    expect(marked()).toEqual(['Three', 'Four'])
  })

  it('scrolls while it is held below the view, and marks up to where it comes back', async () => {
    const { content, sendBeside } = await open([{ lines: ['One'] }, { lines: ['Two'] }])
    sendBeside('mousedown', 0, 'left')
    // A single move to 50 px below the window. The scrolling has to go on without further events
    // while the mouse stays there.
    send('mousemove', 500, innerHeight + 50)
    await expect.poll(() => content.getScrollable().scrollTop).toBeGreaterThan(1000)
    const markedUpTo = (y: number) => {
      send('mousemove', 500, y)
      return marked()
    }
    // Each try sends another move, back inside the view, because the text of the second page may
    // not have been laid yet.
    await expect.poll(() => markedUpTo(400)).toEqual(['One', 'Two'])
  })
})

describe('links inside the document', () => {
  // Clicks a link on the first page that leads to the third, and gives the scroll position
  // reached. The fourth page leaves room below: without it the column would end before the third
  // page could be scrolled far enough.
  const linkTo = async (kind: string, place: readonly (number | null)[], cutBelow = 0) => {
    const file = await makePdf({
      pages: [{ size: [612, 1000] }, {}, {}, {}],
      change([first, , third], { context }) {
        // Cuts a strip off the lower edge of the sheet. The upper edge stays at 792, so a place
        // has the same distance from the top with and without the cut.
        third!.setCropBox(0, cutBelow, 612, 792 - cutBelow)
        // The page, the kind, then its numbers: the order in which the link service adapter reads
        // them, so the first number has index 2.
        const destination = [third!.ref, PDFName.of(kind), ...place]
        const link = {
          Type: 'Annot',
          Subtype: 'Link',
          Rect: [0, 900, 612, 1000],
          Dest: destination,
        }
        first!.node.set(PDFName.of('Annots'), context.obj([link]))
      },
    })
    const content = await openPdf(file)
    content.zoomTo(1)
    const link = await appears('.linkAnnotation a')
    link.click()
    await vi.waitFor(() => expect(scroller().scrollTop).toBeGreaterThan(0))
    return scroller().scrollTop
  }

  it.each([
    ['a place, counted from the lower edge', 'XYZ', [null, 700, null], 0, 1000 + 792 + 40 + 92],
    [
      'one on a page that shows less than its sheet',
      'XYZ',
      [null, 700, null],
      50,
      1000 + 792 + 40 + 92,
    ],
    [
      'the top of the page when the place is left open',
      'XYZ',
      [null, null, null],
      0,
      1000 + 792 + 40,
    ],
    ['a height that is to be shown as wide as the view', 'FitH', [700], 0, 1000 + 792 + 40 + 92],
    ['the upper edge of a part', 'FitR', [100, 300, 200, 700], 0, 1000 + 792 + 40 + 92],
  ])('lead to %s', async (_place, kind, place, cutBelow, scrollTop) => {
    // Above the third page lie 1000 + 792 px and two gaps of 20. PDF counts heights from below, so
    // 700 is 792 - 700 = 92 px from the top, 1924 in all. An open place adds nothing and gives
    // 1832. For `FitR` the top is the last of the four numbers.
    expect(await linkTo(kind, place, cutBelow)).toBe(scrollTop)
  })

  it('open other sites in a window of their own, also on words, and run no script', async () => {
    const file = await makePdf({
      pages: [{ size: [612, 200], lines: ['Some words'] }],
      change([page], { context }) {
        // The script takes the lower half of the page, the web address the upper half, where the
        // words are.
        const links = ['javascript:alert(1)', 'https://example.com/'].map((address, index) => ({
          Type: 'Annot',
          Subtype: 'Link',
          Rect: [0, 100 * index, 612, 100 * index + 100],
          A: { S: 'URI', URI: PDFString.of(address) },
        }))
        page!.node.set(PDFName.of('Annots'), context.obj(links))
      },
    })
    await openPdf(file)
    await appears('.linkAnnotation a')
    const links = findAll<HTMLAnchorElement>('.orli-om-pdf-page a')
    expect(links.map(({ href, target }) => [href, target])).toEqual([
      ['https://example.com/', '_blank'],
    ])
    const { left, top, height } = findAll('.textLayer span').at(-1)!.getBoundingClientRect()
    // The point lies on the words, yet the link is the topmost element there, so a click on the
    // text opens it.
    expect(document.elementFromPoint(left + 9, top + height / 2)).toBe(links[0])
  })

  it('are no more than the browser can lay out at once', async () => {
    const file = await makePdf({
      pages: [{}],
      change([page], { context }) {
        const link = {
          Type: 'Annot',
          Subtype: 'Link',
          Rect: [0, 0, 9, 9],
          A: { S: 'URI', URI: PDFString.of('https://example.com/') },
        }
        page!.node.set(PDFName.of('Annots'), context.obj(Array(4100).fill(link)))
      },
    })
    await openPdf(file)
    await appears('.linkAnnotation a')
    // 100 links more than the limit are in the file, so the count shows where the limit lies.
    expect(findAll('.linkAnnotation a')).toHaveLength(4000)
  })
})

it.each([0, 90])('shows marked words once, with what is said about them (%i°)', async angle => {
  const file = await makePdf({
    pages: [{ lines: ['Some marked words'] }],
    change([page], { context }) {
      const marker = {
        Type: 'Annot',
        Subtype: 'Highlight',
        Rect: [70, 700, 300, 724],
        QuadPoints: [70, 724, 300, 724, 70, 700, 300, 700],
        Contents: PDFString.of('Why?'),
      }
      page!.setRotation(degrees(angle))
      page!.node.set(PDFName.of('Annots'), context.obj([marker]))
    },
  })
  await openPdf(file)
  const words = await appears('.highlightAnnotation mark')
  expect(words.textContent).toBe('Some marked words')
  // The mark carries the words in the document but takes up no room, so they aren't seen a second
  // time over the drawn ones.
  expect([words.offsetWidth, words.offsetHeight]).toEqual([0, 0])

  // They can still be selected, and a click shows what is said about them.
  const text = find('.textLayer span')
  const { left, top, width, height } = text.getBoundingClientRect()
  const place = { clientX: left + width / 2, clientY: top + height / 2 }
  expect(document.elementFromPoint(place.clientX, place.clientY)).toBe(text)
  // The event goes to the text, not to the highlight, so the note has to be found by the place of
  // the click.
  text.dispatchEvent(new MouseEvent('click', { ...place, bubbles: true }))
  expect(find('.popup').textContent).toBe('Why?')
})

it('ends a damaged file in the fallback panel', async () => {
  showPdf(new File(['no PDF at all'], 'damaged.pdf'))
  await stateIs(ItemState.FAIL)
  await appears('.om-fallback-panel')
})

it('ends an open file there, too, when the rest of it can not be had', async () => {
  await openPdf(await makePdf({ pages: [{}] }))
  // What the loading does when a part is refused.
  viewer.getActiveItem()!.destroy()
  await stateIs(ItemState.FAIL)
})
