import { afterEach, describe, expect, it } from 'vitest'
import { shallowRef } from 'vue'
import { useScrollable } from './scrollable.ts'

describe('the scroll state', () => {
  const element = document.createElement('div')
  element.style.cssText = 'width: 100px; height: 100px; overflow: auto; scrollbar-width: none'
  element.innerHTML = '<div style="width: 300px; height: 1000px"></div>'
  document.body.append(element)
  const scrollable = useScrollable(shallowRef(element))

  afterEach(() => scrollable.scrollTo(0, 0))

  it.each([
    ['beyond the start', [-5, -5], [0, 0]],
    ['to the very end', [null, Number.POSITIVE_INFINITY], [20, 900]],
    ['to no number', [Number.NaN, 40], [20, 40]],
  ] as const)('is where the element is after scrolling %s', (_case, [left, top], position) => {
    scrollable.scrollTo(20, 30)
    scrollable.scrollTo(left, top)
    expect([scrollable.scrollLeft, scrollable.scrollTop]).toEqual(position)
    expect([element.scrollLeft, element.scrollTop]).toEqual(position)
  })

  it("follows the user's own scrolling", async () => {
    element.scrollTop = 70
    await expect.poll(() => scrollable.scrollTop).toBe(70)
    scrollable.scrollBy(null, 5)
    expect(element.scrollTop).toBe(75)
  })
})
