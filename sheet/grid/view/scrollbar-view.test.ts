/*
 * Drives the scrollbars of a real grid with synthetic mouse events, then reads the thumb's style
 * or the scroller's offset. Offsets change at once on a press, but thumbs are placed and drags
 * applied in animation frames, so those cases wait for frames first.
 */
import { afterEach, describe, expect, it } from 'vitest'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'

afterEach(closeGrids)

/** The tracks are 360 px high and 535 px wide. */
async function openBars(sheet: SheetSnapshot) {
  const { grid } = openGrid(sheet)
  const frames = async () => {
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
  }
  await frames()
  const find = (name: string) => grid.rootElement.querySelector<HTMLElement>(`.scroller-${name}`)!
  const press = (target: EventTarget, type: string, init: MouseEventInit) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, ...init }))
  return { scroller: grid.view.scroller, find, frames, press }
}

describe('a scrollbar', () => {
  it('has a thumb that can be held, and meets the end with it', async () => {
    const { scroller, find, frames } = await openBars({ rowCount: 2000 })
    scroller.setScrollTop(1e6)
    await frames()
    const { height, top } = find('thumb-y').style
    // 360 * 360 / 42,000 would be a thumb of about 3 px, so the minimum of 45 applies and leaves
    // 360 - 45 = 315 above it.
    expect([height, top]).toEqual(['45px', '315px'])
  })

  it('has no thumb where all fits', async () => {
    const { find } = await openBars({ colCount: 3 })
    expect(find('thumb-x').style.display).toBe('none')
  })

  // From right to left the distance changes its sign, so -10 scrolls as far as 10 does otherwise.
  // The last case asks for a negative offset, which is held at 0.
  it.each([
    ['left to right', false, 10, 58],
    ['right to left', true, -10, 58],
    ['right to left, towards its start', true, 10, 0],
  ])('is dragged in a sheet that runs %s', async (_, rightToLeft, distance, left) => {
    const { scroller, find, frames, press } = await openBars({ colCount: 30, rightToLeft })
    // The thumb's listener stops the event there, so the track doesn't jump as well.
    press(find('thumb-x'), 'mousedown', { clientX: 200 })
    press(document, 'mousemove', { clientX: 200 + distance })
    await frames()
    // Ends the drag, which would otherwise leave its listeners on the document for the next case.
    press(document, 'mouseup', {})
    expect(scroller.getScrollLeft()).toBe(left)
  })

  it('brings its thumb under a press, but not of the right button', async () => {
    const { scroller, find, press } = await openBars({ rowCount: 100 })
    const track = find('track-y')
    const clientY = track.getBoundingClientRect().top + 180
    press(track, 'mousedown', { clientY, button: 2 })
    expect(scroller.getScrollTop()).toBe(0)
    // The thumb is 360 * 360 / 2160 = 60 px long, so its top goes to 180 - 30 = 150, and 150 *
    // 2160 / 360 scrolls to 900.
    press(track, 'mousedown', { clientY })
    // The middle of 2160 px is in the middle of the view.
    expect(scroller.getScrollTop()).toBeCloseTo(1080 - 180, -1)
  })
})
