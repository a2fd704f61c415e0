/*
 * Runs `useScrollable` on a real element, because clamping, scroll events and layout come from the
 * browser. The tests share one element and one scroll state, so each has to leave the content at
 * its first size. The box of 100 by 100 px holds content of 300 by 1000 px, which puts the
 * furthest position at left 200 and top 900.
 */
import { afterAll, afterEach, describe, expect, it } from 'vitest'
import { shallowRef } from 'vue'
import { useScrollable } from './scrollable.ts'

describe('the scroll state', () => {
  const element = document.createElement('div')
  element.style.cssText = 'width: 100px; height: 100px; overflow: auto; scrollbar-width: none'
  element.innerHTML = '<div style="width: 300px; height: 1000px"></div>'
  document.body.append(element)
  const scrollable = useScrollable(shallowRef(element))

  // A `top` that isn't null also ends the following of the end, so it doesn't reach into the next
  // test.
  afterEach(() => scrollable.scrollTo(0, 0))
  afterAll(() => element.remove())

  it.each([
    ['beyond the start', [-5, -5], [0, 0]],
    ['to the very end', [null, Number.POSITIVE_INFINITY], [20, 900]],
    ['to no number', [Number.NaN, 40], [20, 40]],
  ] as const)('is where the element is after scrolling %s', (_case, [left, top], position) => {
    // Starts away from 0, so that a coordinate kept by null or NaN shows as 20 and can't be
    // mistaken for a reset.
    scrollable.scrollTo(20, 30)
    scrollable.scrollTo(left, top)
    expect([scrollable.scrollLeft, scrollable.scrollTop]).toEqual(position)
    expect([element.scrollLeft, element.scrollTop]).toEqual(position)
  })

  it('shows its scroll bars while the pointer is near them, wherever the element stands', () => {
    element.style.marginLeft = '500px'
    const { left, top } = element.getBoundingClientRect()
    const isHighlighted = [50, 90].map(x => {
      // Near begins beyond 85px of the 100. The height of 50 stays below that, so x alone decides:
      // 50 is not near, 90 is.
      const place = { clientX: left + x, clientY: top + 50 }
      element.dispatchEvent(new PointerEvent('pointermove', place))
      return scrollable.classes.includes('highlight-scroller')
    })
    expect(isHighlighted).toEqual([false, true])
  })

  it.each([
    ['until somebody scrolls back', () => scrollable.scrollBy(0, -40), 860],
    ['until the reader drags the scroll bar', () => element.scrollTo(0, 200), 200],
    ['and past a move to the side', () => scrollable.scrollBy(5, 0), 1900],
  ])('stays at the end while content is added, %s', async (_case, move, top) => {
    const content = element.firstElementChild as HTMLElement
    const grow = async (height: number) => {
      content.style.height = `${height}px`
      // The first callback runs before its frame is laid out. By the second, the layout with the
      // new height is done.
      await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame)
    }
    scrollable.scrollTo(null, Number.POSITIVE_INFINITY)
    // At 900px the end is at 800, and at 1000px it is at 900 again, which is reached if the end is
    // followed both ways.
    await grow(900)
    await grow(1000)
    expect(element.scrollTop).toBe(900)
    move()
    // The scroll event of a direct `element.scrollTo` comes with the next frame, and has to be
    // there before the content grows.
    await new Promise(requestAnimationFrame)
    await grow(2000)
    expect(element.scrollTop).toBe(top)
    // Gives the shared element its first height back.
    await grow(1000)
  })

  it("follows the user's own scrolling", async () => {
    element.scrollTop = 70
    // The state learns of a direct scroll through the scroll event, hence the polling. The step of
    // 5 then starts from 70.
    await expect.poll(() => scrollable.scrollTop).toBe(70)
    scrollable.scrollBy(null, 5)
    expect(element.scrollTop).toBe(75)
  })
})
