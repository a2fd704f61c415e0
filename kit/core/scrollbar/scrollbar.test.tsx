/*
 * Checks scrollbars in a real browser, from the plain calculation of a bar to pressing, dragging
 * and a virtual list. Each test gets a fixed root of known size, mounts into it, scrolls or sends
 * events, and waits for the result, because bars are measured at the next frame and not at once.
 * Most expected numbers follow from `measureBar` with a view and rail of 300 px. The list at the
 * end is lowered to 280 px, exactly ten rows.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, createApp, h, reactive } from 'vue'
import { measureBar } from './bar-measures.ts'
import { Scrollbar } from './scrollbar.tsx'
import { VirtualScrollbar } from './virtual-scrollbar.tsx'

let root: HTMLElement
let app: App | undefined

beforeEach(() => {
  root = document.createElement('div')
  // Fixed at the corner, so that the client coordinates of mouse events equal positions within the
  // area, even when the page is scrolled.
  root.style.cssText = 'position: fixed; left: 0; top: 0; width: 200px; height: 300px'
  document.body.append(root)
})
afterEach(() => {
  // The tests of `measureBar` mount no app.
  app?.unmount()
  root.remove()
})

const find = (selector: string) => root.querySelector<HTMLElement>(selector)
const view = () => find('.v-scrollbar-view')!

async function show(props: object, content: () => unknown): Promise<void> {
  app = createApp(() => h(Scrollbar, props, { default: content }))
  app.mount(root)
  await vi.waitUntil(() => find('.v-scrollbar')?.className.includes('reach'))
}

// First case: the bar is 300 * 300 / 1200 = 75 px long and stands at (300 - 75) * 450 / 900 =
// 112.5. Second: 300 * 300 / 30000 would be 3 px, so the minimum of 12 applies, and at the very
// end the bar stands at 300 - 12 = 288.
it.each([
  [1200, 450, 75, 112.5],
  [30000, 29700, 12, 288],
])('content of %i px, scrolled by %i px', (content, scroll, length, offset) => {
  expect(measureBar({ view: 300, content, scroll, rail: 300 }, 12)).toMatchObject({
    length,
    offset,
  })
})

it('is at its beginning while a finger pulls the content beyond that', () => {
  expect(measureBar({ view: 300, content: 1200, scroll: -20, rail: 300 }, 12).atBegin).toBe(true)
})

describe('the bars', () => {
  const tall = () => <div style="height: 1200px">text</div>

  it('follow the content, and say at which edges the view is', async () => {
    const events: string[] = []
    const listeners = Object.fromEntries(
      ['Top', 'Bottom', 'Left', 'Right'].flatMap(edge => [
        [`onReach${edge}`, () => events.push(edge)],
        [`onNotReach${edge}`, () => events.push(`not ${edge}`)],
      ]),
    )
    await show(listeners, tall)
    expect(find('.x-rail')).toBeNull()
    // The last position is 1200 - 300 = 900, but the end counts as reached from one pixel before
    // it.
    view().scrollTop = 899
    await vi.waitUntil(() => find('.v-scrollbar.reach-bottom'))
    // Every measuring sends all four, hence the slice. The content isn't wider than the view, so
    // it is at its right and left edge at once.
    expect(events.slice(-4)).toEqual(['Right', 'Left', 'not Top', 'Bottom'])
    view().scrollTop = 450
    await vi.waitUntil(() => find('.v-scrollbar:not(.reach-bottom)'))
    expect(find('.y-bar')?.style).toMatchObject({
      height: '75px',
      transform: 'translate3d(0px, 112.5px, 0px)',
    })
  })

  it('scroll to where the rail is pressed, wherever the page is scrolled to', async () => {
    document.body.style.height = '3000px'
    window.scrollTo(0, 200)
    await show({}, tall)
    await vi.waitUntil(() => find('.y-rail'))
    // A press of the secondary button must not scroll.
    const secondary = new MouseEvent('mousedown', { button: 2, clientY: 200, bubbles: true })
    find('.y-rail')!.dispatchEvent(secondary)
    expect(view().scrollTop).toBe(0)
    await userEvent.click(page.elementLocator(find('.y-rail')!), { position: { x: 5, y: 100 } })
    // The bar of 75 px is centred on the press: its top goes to 100 - 37.5 = 62.5, and each pixel
    // of the bar stands for 900 / 225 = 4 of content, which gives 250. The page keeps its own
    // position.
    expect([window.scrollY, view().scrollTop]).toEqual([200, 250])
    document.body.style.height = ''
  })

  it('can be dragged; the click after the release reaches nothing, the next one does', async () => {
    await show({}, tall)
    await vi.waitUntil(() => find('.y-bar'))
    const clicked = vi.fn()
    const page = document.documentElement
    document.body.addEventListener('click', clicked)
    const mouse = (target: Element, type: string, y: number) =>
      target.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX: 195, clientY: y }))

    mouse(find('.y-bar')!, 'mousedown', 10)
    // Sent to the root element, not to the bar: a drag goes on when the pointer has left the bar.
    mouse(page, 'mousemove', 60)
    mouse(page, 'mousemove', 85)
    await vi.waitUntil(() => view().scrollTop > 0)
    // The pointer went from 10 to 85, and 75 px of the bar are 75 * 4 = 300 px of content.
    expect(view().scrollTop).toBe(300)
    mouse(page, 'mouseup', 85)
    document.body.click()
    expect(clicked).not.toHaveBeenCalled()
    // The click is held back only briefly after the release, so a short wait is enough to let the
    // next one through.
    await new Promise(resolve => setTimeout(resolve, 5))
    document.body.click()
    expect(clicked).toHaveBeenCalledOnce()
    expect(document.onselectstart).toBeNull()
    document.body.removeEventListener('click', clicked)
  })

  it('let clicks through again after a touch that the browser cancels', async () => {
    await show({}, tall)
    await vi.waitUntil(() => find('.y-bar'))
    const bar = find('.y-bar')!
    const touches = [new Touch({ identifier: 0, target: bar })]
    bar.dispatchEvent(new TouchEvent('touchstart', { bubbles: true, targetTouches: touches }))
    // No touchend follows a cancelled touch, so this event alone has to end the drag.
    bar.dispatchEvent(new TouchEvent('touchcancel', { bubbles: true }))
    await new Promise(resolve => setTimeout(resolve, 5))
    const clicked = vi.fn()
    root.addEventListener('click', clicked)
    find('.v-scrollbar-inner')!.click()
    expect(clicked).toHaveBeenCalledOnce()
  })

  it('know left from right on a page that reads from right to left', async () => {
    root.dir = 'rtl'
    await show({}, () => <div style="width: 800px; height: 20px">text</div>)
    await vi.waitUntil(() => find('.x-bar'))
    // Reading from right to left, the view starts at the right edge with 800 - 200 = 600 px hidden
    // at its left. The bar is 200 * 200 / 800 = 50 px long and stands at the end of its rail, at
    // 200 - 50 = 150.
    expect(find('.v-scrollbar')?.className).toContain('reach-right')
    expect(find('.x-bar')?.style).toMatchObject({
      width: '50px',
      transform: 'translate3d(150px, 0px, 0px)',
    })
  })
})

describe('a list of 1000 rows of 28 px in a view of 280 px', () => {
  const state = reactive({ total: 1000 })
  const rows = () => [...root.querySelectorAll('p')].map(row => Number(row.textContent))
  const row = (index: number) => <p style="height: 28px; margin: 0">{index}</p>

  beforeEach(async () => {
    state.total = 1000
    const seen = vi.fn()
    root.style.height = '280px'
    // The total is read inside the render function, so changing the state later redraws the list.
    app = createApp(() =>
      h(
        VirtualScrollbar,
        { itemSize: 28, total: state.total, onVisible: seen },
        {
          // `end` is the last row to draw, not the one after it, hence the 1.
          default: ({ start, end }: { start: number; end: number }) =>
            Array.from({ length: end - start + 1 }, (_, i) => row(start + i)),
        },
      ),
    )
    app.mount(root)
    // Once it is seen, it draws its rows anew, whatever it has drawn by then.
    await vi.waitUntil(() => rows().length > 11 && seen.mock.calls.length > 0)
  })

  it('draws rows 0 to 20, and others once the view ends at row 15', async () => {
    expect([rows()[0], rows().at(-1)]).toEqual([0, 20])
    expect(view().scrollHeight).toBe(28000)
    // The view now ends at 419 px, still in row 14. At 140 it ends at 420 = 15 * 28, where row 15
    // begins, and ten spare rows after that make 25 the last.
    view().scrollTop = 139
    // Shows that the scrolling has been handled, without which the unchanged rows would prove
    // nothing.
    await vi.waitUntil(() => find('.v-scrollbar:not(.reach-top)'))
    expect(rows().at(-1)).toBe(20)
    view().scrollTop = 140
    await vi.waitUntil(() => rows().at(-1) !== 20)
    expect([rows()[0], rows().at(-1)]).toEqual([0, 25])
  })

  it('has the rows of any place at hand, and none when the list is emptied', async () => {
    view().scrollTop = 14000
    await vi.waitUntil(() => rows()[0] !== 0)
    // Row 14000 / 28 = 500 is at the top, with ten spare rows before it and ten after row 510.
    expect([rows()[0], rows().at(-1)]).toEqual([490, 520])
    // The ten spare rows of 28 px lie above the view, which begins at 0.
    expect(root.querySelector('p')?.getBoundingClientRect().top).toBe(-280)
    state.total = 0
    await vi.waitUntil(() => rows().length === 0)
    expect(view().scrollTop).toBe(0)
  })
})
