/*
 * Runs the Markdown view in a real browser, as most of what is checked is layout, scrolling,
 * selection and copying. One app is mounted for all tests, and they share its stores. `show` hands
 * a text to the handler and waits for the item's success, but the text may still be coming in
 * stages then, so the tests poll for the elements they need. Item and highlights are cleared
 * before each test; the zoom is not, so a test that changes it also resets it.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp, nextTick } from 'vue'
import { fitFont, provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import { nextFrames } from '#common/testing/next-frames.ts'
import { sleep } from '#common/waiting/sleep.ts'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { useHighlightStore } from '#om/shell/stores/highlight.ts'
import { pinia } from '#om/shell/stores/pinia.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
import { useMarkdownStore, useMarkdownZoomStore } from './markdown-store.ts'
import { Item, ItemView, ViewHandler } from './module.ts'
import { plainMarkup } from './rendering/plain-markup.ts'

// The gesture library looks once, when it loads, whether there is a touch screen.
vi.hoisted(() => {
  // Hoisted above the imports: as a plain statement it would run only after the library had
  // loaded.
  window.ontouchstart = null
})

describe('a Markdown file in the viewer', () => {
  const place = document.createElement('div')
  place.style.cssText = 'position: fixed; inset: 0'
  const app = createApp(ItemView).use(pinia)
  const handler = new ViewHandler(new ViewContext(createEventBus()))
  const highlights = useHighlightStore()

  // Success does not mean that the text is complete: a long one goes on growing after this
  // returns.
  const show = async (text: string) => {
    const item = new Item({ id: 1, name: 'a.md', size: text.length, blob: new Blob([text]) })
    handler.activate(item)
    await expect.poll(() => item.getState()).toBe(ItemState.SUCCESS)
  }
  // Returns what the view itself put into the copy event, plain text first, then HTML. Empty
  // strings mean that it put nothing there.
  const copySelected = () => {
    const clipboardData = sendClipboardEvent('copy', place)
    return ['text/plain', 'text/html'].map(type => clipboardData.getData(type))
  }
  const highlighted = () => [...place.querySelectorAll('.orli-om-md-highlight')]

  // The element has to be in the document before its size is read, or the view would be told a
  // width and height of 0.
  beforeAll(() => {
    useConfigStore().init({ rootEl: place, hideHeader: true })
    document.body.append(place)
    app.mount(place)
    useViewStore().updateSize({ width: place.offsetWidth, height: place.offsetHeight })
  })
  beforeEach(() => {
    handler.deactivate()
    highlights.setHighlights(null)
  })
  afterAll(() => {
    app.unmount()
    place.remove()
  })

  // The title is looked for without polling, since it has to be there as soon as the item reports
  // success. Only the emptying may take a while.
  it('is drawn by the time it counts as shown, and gone when it is left', async () => {
    await show('# Title\n\nText')
    // On busy machines, the text comes as it is written first.
    expect(place.textContent).toContain('Title')
    handler.deactivate()
    await expect.poll(() => place.textContent).not.toContain('Title')
  })

  it('shows the numbers of inner lists as they are written', async () => {
    await show('- Days\n  - 3. May\n\n<ol type="a"><li>One</li></ol>')
    await expect.poll(() => place.querySelectorAll('ol')).toHaveLength(2)
    // The computed style shows what wins in the end, the style sheet or the list's own `type`.
    const signs = Array.from(place.querySelectorAll('ol'), ol => getComputedStyle(ol).listStyleType)
    expect(signs).toEqual(['decimal', 'lower-alpha'])
  })

  it('has the same letters after office files that name other fonts', async () => {
    await show('<b>Some words</b>')
    await expect.poll(() => place.querySelector('b')).not.toBe(null)
    const width = () => place.querySelector('b')!.getBoundingClientRect().width
    const usual = width()
    await provideFittedFonts()
    fitFont('Segoe UI')
    // Gives the browser time to lay the words out anew, which would change the width if the fitted
    // font had any effect on them.
    await nextFrames()
    expect(width()).toBe(usual)
  })

  // The number of a list item is a marker outside of its box and cannot be measured by a range.
  // The paragraph holds the same characters, so its width tells how far left of the item the
  // number reaches. That point has to lie within the piece.
  it('has room for a year as the number of a list', async () => {
    await show('1986. Text\n\n<p>1986. </p>')
    await expect.poll(() => place.querySelector('li')).not.toBe(null)
    const [item, piece, number] = ['li', '.orli-om-md-piece', 'p'].map(
      selector => place.querySelector(selector)!,
    )
    const range = document.createRange()
    range.selectNodeContents(number!)
    const left = item!.getBoundingClientRect().left - range.getBoundingClientRect().width
    expect(left).toBeGreaterThan(piece!.getBoundingClientRect().left)
  })

  it('keeps what is read of a long text when the rest of it comes', async () => {
    await show(`${'word '.repeat(100)}\n\n`.repeat(600))
    await expect.poll(() => place.querySelector('p')).not.toBe(null)
    const first = place.querySelector('p')!
    await expect.poll(() => place.querySelectorAll('p').length).toBe(600)
    // Compares the elements themselves, not their texts: a paragraph drawn anew with the same
    // words would fail.
    expect(place.querySelector('p')).toBe(first)
  })

  it.each([
    ['', ''],
    [' in a box of its own', '<div>\n\n'],
  ])(
    'leaves the reader at the same line when the text as written gives way to the rendered one%s',
    async (_, opening) => {
      // The lengths differ from line to line, and the asterisks and hyphens of the written form
      // are gone in the rendered one. The two forms therefore break their lines differently, and
      // keeping the scroll position as a mere number would not keep the line.
      const lines = (_: unknown, index: number) =>
        `Line ${index} ${'of *this* text '.repeat(index % 30)}\n- item`
      const text = opening + Array.from({ length: 400 }, lines).join('\n\n')
      await show(text)
      await expect.poll(() => place.querySelectorAll('p').length).toBe(400)
      const store = useMarkdownStore()
      const rendered = store.html
      // Goes back to the text as written by hand, once the rendered form is kept aside. It has no
      // `<p>`, so the next line knows when the change has been drawn.
      store.html = [plainMarkup(text)]
      await expect.poll(() => place.querySelector('p')).toBe(null)

      const scroller = place.querySelector('.scrollable')!
      const top = () => scroller.getBoundingClientRect().top
      const range = document.createRange()
      const written = [...place.querySelectorAll('.orli-om-md-piece > div > div')].find(part =>
        part.textContent.includes('Line 333 '),
      )!.firstChild as Text
      range.setStart(written, written.data.indexOf('Line 333 '))
      scroller.scrollBy(0, range.getBoundingClientRect().top - top())
      await nextFrames()
      store.html = rendered
      const line = () =>
        [...place.querySelectorAll('p')].find(p => p.textContent.startsWith('Line 333 '))
      await expect.poll(line).toBeDefined()
      await nextFrames()
      expect(Math.abs(line()!.getBoundingClientRect().top - top())).toBeLessThan(30)
    },
  )

  it('grows as a whole, and scrolls its wide tables inside themselves', async () => {
    await show(`|${' wordywordy |'.repeat(40)}\n|${'---|'.repeat(40)}`)
    await expect.poll(() => place.querySelector('table')).not.toBe(null)
    const table = place.querySelector('table')!
    const scroller = place.querySelector('.scrollable')!
    expect(table.scrollWidth).toBeGreaterThan(table.clientWidth)
    // Equal widths mean that nothing sticks out of the scroller: the table overflows only within
    // itself.
    expect(scroller.scrollWidth).toBe(scroller.clientWidth)
    const height = table.getBoundingClientRect().height
    useMarkdownZoomStore().setZoomRatio(2)
    // The height doubles only if letters, spacing and line breaks all grow alike. Cells that
    // wrapped their words anew would end up at another height.
    await expect.poll(() => table.getBoundingClientRect().height).toBeCloseTo(2 * height, 0)
    expect(scroller.scrollWidth).toBe(scroller.clientWidth)
    useMarkdownZoomStore().zoomReset()
  })

  it('is zoomed by two fingers, under which it stays', async () => {
    const paragraph = (_: unknown, index: number) => `Line ${index} ${'of text '.repeat(40)}`
    await show(Array.from({ length: 100 }, paragraph).join('\n\n'))
    await expect.poll(() => place.querySelectorAll('p').length).toBe(100)
    const scroller = place.querySelector('.scrollable')!
    // The place in the list serves as the identifier, so a finger of `touchmove` is the same one
    // as in `touchstart`. Without any places, as for `touchend`, no finger is left on the screen.
    const touch = (type: string, ...places: readonly number[]) => {
      const touches = places.map(
        (clientY, identifier) => new Touch({ identifier, target: scroller, clientX: 99, clientY }),
      )
      const event = { touches, targetTouches: touches, changedTouches: touches, bubbles: true }
      scroller.dispatchEvent(new TouchEvent(type, event))
    }
    const zoom = useMarkdownZoomStore()
    const line = place.querySelectorAll('p')[50]!
    const middle = () => {
      const { top, bottom } = line.getBoundingClientRect()
      return (top + bottom) / 2
    }
    const center = 400
    // The whole gesture is repeated until it takes effect. Each try first resets the zoom, so that
    // ratios don't add up, and scrolls the line's middle to 400, the point between the fingers.
    // These go from 100 px apart to 200 around it.
    await expect
      .poll(async () => {
        zoom.zoomReset()
        scroller.scrollBy(0, middle() - center)
        await nextFrames()
        touch('touchstart', center - 50, center + 50)
        touch('touchmove', center - 100, center + 100)
        touch('touchend')
        return zoom.ratio
      })
      .toBeGreaterThan(1.5)
    await nextFrames()
    // The scroll position has to make up for the growth of the fifty paragraphs above the line.
    expect(Math.abs(middle() - center)).toBeLessThan(5)
    zoom.zoomReset()
  })

  it('keeps the reader at the same line when it is zoomed', async () => {
    const paragraph = (_: unknown, index: number) => `Line ${index} ${'of text '.repeat(40)}`
    await show(Array.from({ length: 100 }, paragraph).join('\n\n'))
    await expect.poll(() => place.querySelectorAll('p').length).toBe(100)
    const line = place.querySelectorAll('p')[50]!
    // Puts the line at the top of the view, which is also the top of the window, so after zooming
    // its `top` has to be near 0 again.
    line.scrollIntoView()
    await expect.poll(() => place.querySelector('.scrollable')!.scrollTop).toBeGreaterThan(1000)
    await nextFrames()
    useMarkdownZoomStore().setZoomRatio(3)
    await expect.poll(() => line.getBoundingClientRect().width).toBeGreaterThan(0)
    await expect.poll(() => Math.abs(line.getBoundingClientRect().top)).toBeLessThan(5)
    useMarkdownZoomStore().zoomReset()
  })

  it('has the scroll bar tell its length, though it is only laid out near the view', async () => {
    await show(`${'word '.repeat(90)}\n\n`.repeat(90))
    await expect.poll(() => place.querySelectorAll('p').length).toBe(90)
    const pieces = [...place.querySelectorAll<HTMLElement>('.orli-om-md-piece')]
    const last = place.querySelectorAll('p')[89]!
    // With this option, an element counts as invisible while `content-visibility: auto` has the
    // browser skip its contents.
    const isLaidOut = () => last.checkVisibility({ contentVisibilityAuto: true })
    const heights = () => pieces.map(({ offsetHeight }) => offsetHeight)
    // Compares the height that each piece claims with the one it has when it is laid out.
    // Everything happens in one go, without a frame in between, so the pieces far from the view
    // are not left laid out by the check itself.
    const isExact = () => {
      const told = heights()
      for (const piece of pieces) piece.style.contentVisibility = 'visible'
      const exact = heights()
      for (const piece of pieces) piece.style.contentVisibility = 'auto'
      return told.every((height, index) => height === exact[index])
    }
    useMarkdownZoomStore().setZoomRatio(3)
    // The text has its new width, and nobody can have measured it yet.
    await nextTick()
    // Shows that the check can fail: right after zooming, the claimed heights are still those of
    // the old width.
    expect(isExact()).toBe(false)
    await nextFrames()
    // The end of the text is still skipped at this point, so its piece can't owe a right height to
    // having come into view.
    expect(isLaidOut()).toBe(false)
    await expect.poll(isExact).toBe(true)
    useMarkdownZoomStore().zoomReset()
  })

  it('leaves a reader at the end there when the text turns out to be longer', async () => {
    await show(`${'word '.repeat(90)}\n\n`.repeat(240))
    await expect.poll(() => place.querySelectorAll('p').length).toBe(240)
    const scroller = place.querySelector('.scrollable')!
    const neverSeen = place.querySelectorAll<HTMLElement>('.orli-om-md-piece')[1]!
    // Has a piece out of view claim next to nothing, which makes the text seem shorter than it is.
    neverSeen.style.containIntrinsicBlockSize = '1px'
    // Scrolling to the end lays out pieces there, which can change the full height, so one step
    // may fall short of the end.
    for (let step = 0; step < 3; step++) {
      await nextFrames()
      scroller.scrollTop = scroller.scrollHeight
    }
    // The event that a loaded picture sends. The piece's true height is expected after it, and
    // everything below moves down.
    neverSeen.dispatchEvent(new Event('load'))
    await expect.poll(() => neverSeen.offsetHeight).toBeGreaterThan(1)
    await nextFrames()
    const { scrollHeight, scrollTop, clientHeight } = scroller
    // Less than 2 px from the end rather than exactly 0, because `scrollTop` can be a fraction
    // while the other two are rounded.
    expect(scrollHeight - scrollTop - clientHeight).toBeLessThan(2)
  })

  it('keeps the reader at the same line when the phone is turned', async () => {
    await show(
      Array.from({ length: 60 }, (_, index) => `${index} ${'word '.repeat(90)}`).join('\n\n'),
    )
    await expect.poll(() => place.querySelectorAll('p').length).toBe(60)
    const scroller = place.querySelector<HTMLElement>('.scrollable')!
    // Not every browser does this by itself.
    scroller.style.overflowAnchor = 'none'
    const line = place.querySelectorAll('p')[30]!
    // Listens before the scrolling starts, so that the event can't be missed.
    const isScrolled = new Promise(resolve =>
      scroller.addEventListener('scroll', resolve, { once: true }),
    )
    line.scrollIntoView()
    const { top } = line.getBoundingClientRect()
    await isScrolled
    await nextFrames()
    // Longer than a reader has to rest at a place; counted from when the page has heard of it.
    await sleep(300)

    place.style.width = '400px'
    // The element and the store get the same new width. At 400 px the thirty paragraphs above the
    // line break differently, and the line would move without a correction.
    useViewStore().updateSize({ width: 400, height: place.offsetHeight })
    // A precision of -1 allows a difference of less than 5 px.
    await expect.poll(() => line.getBoundingClientRect().top).toBeCloseTo(top, -1)
    place.style.width = ''
    useViewStore().updateSize({ width: place.offsetWidth, height: place.offsetHeight })
    await expect.poll(() => line.getBoundingClientRect().top).toBeCloseTo(top, -1)
  })

  it('copies all of a long text, of which the browser selects what is near the view', async () => {
    const texts = Array.from({ length: 12_000 }, (_, index) => `text ${index}`)
    await show(texts.join('\n\n'))
    const blocks = () => place.querySelectorAll('p')
    await expect.poll(() => blocks().length).toBe(texts.length)
    await nextFrames()
    // Tells of the first and the last paragraph whether the browser's selection touches them; a
    // part of one is enough.
    const isSelected = () =>
      [0, texts.length - 1].map(index => getSelection()!.containsNode(blocks()[index]!, true))
    document.execCommand('selectAll')
    // The selection covers the beginning, where the view is, but doesn't reach the end. The copied
    // text must be complete all the same.
    expect(isSelected()).toEqual([true, false])
    const text = texts.join('\n\n')
    // All paragraphs are there while the text's last stage is still being made, and a copy waits for that.
    await expect.poll(() => copySelected()[0]).toBe(text)
    expect(copySelected()[1]!.match(/<p /g)).toHaveLength(texts.length)

    const scroller = place.querySelector('.scrollable')!
    scroller.scrollTop = scroller.scrollHeight
    // The selection moves along with the view: now it holds the end and no longer the beginning.
    await expect.poll(isSelected).toEqual([false, true])
    expect(copySelected()[0]).toBe(text)

    // Selecting a single paragraph ends the state in which everything is selected. The view then
    // leaves the event empty, and the paragraph is not mistaken for the whole text.
    getSelection()!.selectAllChildren(blocks()[5]!)
    await nextFrames()
    expect(copySelected()[0]).toBe('')
  })

  it('copies all of a text that is still coming, once all is there', async () => {
    const given: string[] = []
    // Does what the browser's copy command would do, which is to send another copy event, and
    // notes the plain text that the view gives. Like the command, it returns true.
    const giveAgain = () => given.push(copySelected()[0]!) > 0
    vi.spyOn(document, 'execCommand').mockImplementation(giveAgain)
    // Waits for the text in the item as a real clipboard would, so that a text promised for later
    // gets asked for.
    vi.spyOn(navigator.clipboard, 'write').mockImplementation(
      async ([item]) => void (await item!.getType('text/plain')),
    )
    onTestFinished(() => void vi.restoreAllMocks())
    await show('Top\n\nEnd')
    await expect.poll(() => place.querySelectorAll('p').length).toBe(2)
    const store = useMarkdownStore()
    const all = store.html
    // Takes the view back to an earlier stage, with only the first paragraph, as if the rest were
    // still to come.
    store.stage = 'top'
    store.html = ['<p>Top</p>']
    await expect.poll(() => place.querySelectorAll('p').length).toBe(1)

    await userEvent.keyboard('{Control>}a{/Control}')
    // Nothing is given while the text is incomplete, rather than a part that passes for all of it.
    expect(copySelected()[0]).toBe('')
    store.stage = 'rendered'
    store.html = all
    // Exactly one entry is expected: the early copy is made good once, with the whole text, as
    // soon as the last stage is there.
    await expect.poll(() => given).toEqual(['Top\n\nEnd'])
    // What was selected has been drawn anew.
    expect(copySelected()[0]).toBe('Top\n\nEnd')
  })

  // Two headings `The end!` would share the name `the-end`, so the second is reached with `-1`. In
  // `Q & A` everything between the letters becomes a single hyphen.
  it.each([
    ['the-end-1', 'The end!', 'The end!'],
    ['q-a', 'A', 'Q & A'],
  ])('scrolls to the place that a link in it names: %s', async (name, first, last) => {
    await show(`[Go](#${name})\n\n## ${first}\n\n${'Text\n\n'.repeat(100)}## ${last}`)
    await expect.poll(() => place.querySelectorAll('h2')).toHaveLength(2)
    place.querySelector<HTMLElement>('a[href^="#"]')!.click()
    const heading = place.querySelectorAll('h2')[1]!
    await expect.poll(() => heading.getBoundingClientRect().top).toBeLessThan(innerHeight)
  })

  // No element has either name: by the HTML standard both mean the top of the page, which here has
  // to be the top of the scroller.
  it.each(['#', '#top'])('scrolls back to the beginning by a link to %s', async address => {
    await show(`# Title\n\n${'Text\n\n'.repeat(100)}<a href="${address}">Back</a>`)
    await expect.poll(() => place.querySelector('a[href^="#"]')).not.toBeNull()
    const link = place.querySelector<HTMLElement>('a[href^="#"]')!
    link.scrollIntoView()
    // Makes sure that the title has left the view first, or the check after the click would prove
    // nothing.
    expect(place.querySelector('h1')!.getBoundingClientRect().bottom).toBeLessThan(0)
    link.click()
    await expect
      .poll(() => place.querySelector('h1')!.getBoundingClientRect().top)
      .toBeGreaterThan(0)
  })

  it('covers what a highlight holds of a box in markup, and nothing that follows inside the box', async () => {
    await show('Before\n\n<div>Title\n\nText\n\n</div>')
    // `Title` takes the offsets 13 to 17 and `Text` starts at 20, so the highlight ends within the
    // title. Two rectangles are expected, one for `Before` and one for `Title`, though the `<div>`
    // goes on.
    highlights.setHighlights([{ start: 2, end: 15 }])
    await expect.poll(() => highlighted().length).toBeGreaterThan(0)
    const text = [...place.querySelectorAll('p')].find(p => p.textContent === 'Text')!
    const bottoms = highlighted().map(part => part.getBoundingClientRect().bottom)
    expect(bottoms).toHaveLength(2)
    expect(Math.max(...bottoms)).toBeLessThan(text.getBoundingClientRect().top)
  })

  it('opens the closed part that holds a highlight, and covers only what is seen of it', async () => {
    await show('Before\n\n<details>\n<summary>More</summary>\n\nHidden\n\n</details>')
    // `Hidden` takes the offsets 43 to 48. The highlight starts inside it and ends in the empty
    // line behind it, before the closing tag at 51.
    highlights.setHighlights([{ start: 45, end: 50 }])
    const details = () => place.querySelector('details')!
    await expect.poll(() => highlighted().length).toBe(1)
    expect(details().open).toBe(true)
    const hidden = [...place.querySelectorAll('p')].find(p => p.textContent === 'Hidden')!
    expect(highlighted()[0]!.getBoundingClientRect().top).toBeCloseTo(
      hidden.getBoundingClientRect().top,
      -1,
    )
    // Closing it by hand has to remove the rectangle. It also stays closed, since only newly
    // located highlights open what hides them.
    details().open = false
    await expect.poll(() => highlighted().length).toBe(0)
  })

  // The limit itself is already too large: 8,388,608 bytes fail and one byte less passes. The item
  // has only an address and a size here, so the answer can't depend on its contents.
  it.each([
    [8 * 1024 * 1024 - 1, null],
    [8 * 1024 * 1024, 'largeFile'],
  ])('of %i bytes: %s', (size, reason) => {
    expect(new Item({ id: 1, name: 'a.md', size, requestUrl: '/a' }).getFailureReason()).toBe(
      reason,
    )
  })
})
