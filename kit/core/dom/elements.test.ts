/*
 * Runs the DOM helpers for classes, styles, scroll containers and focus on a fresh div that is
 * attached to the body before each case and removed after it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { addClass, css, focusWithoutScroll } from './elements.ts'
import { getAllScrollContainer, getScrollContainer } from './scrolling.ts'

let element: HTMLElement
beforeEach(() => {
  element = document.body.appendChild(document.createElement('div'))
})
afterEach(() => element.remove())

it('adds classes and takes them away again', () => {
  element.className = 'own'
  const remove = addClass(element, ' wide  open ')
  expect(element.className).toBe('own wide open')
  remove()
  expect(element.className).toBe('own')
})

it('writes styles inline and reads them as computed', () => {
  css(element, 'width', 20)
  css(element, 'maxWidth', '50%')
  // `element.style` is expected to have no member of this name, so `css` puts `-webkit-` before
  // it; names that start with `--` pass unchanged.
  css(element, 'line-clamp', '2')
  css(element, '--gap', '1em')
  expect(element.style.cssText).toBe(
    'width: 20px; max-width: 50%; -webkit-line-clamp: 2; --gap: 1em;',
  )
  expect([css(element, 'width'), css(element, 'boxSizing')]).toEqual(['20px', 'content-box'])
  // An empty text counts as a value to set, not as a request to read, and so removes the inline
  // style.
  css(element, 'width', '')
  expect(element.style.width).toBe('')
  expect(css(document, 'width')).toBeUndefined()
})

it('finds what scrolls around an element, innermost first', () => {
  element.style.overflowY = 'auto'
  element.innerHTML = '<div style="overflow-y: scroll"><p></p></div><p></p>'
  const [inner, outer] = element.querySelectorAll('p')
  const root = document.documentElement
  expect(getAllScrollContainer(inner!)).toEqual([element.firstElementChild, element, root])
  expect(getScrollContainer(outer!)).toBe(element)
  // This paragraph is not in the document, so nothing scrolls around it.
  expect(getScrollContainer(document.createElement('p'))).toBeUndefined()
})

it('focuses without scrolling the container', () => {
  // Under smooth scrolling, a way back without `behavior: 'instant'` would be animated, and the
  // position read right after the call might not be 0 yet.
  element.style.cssText = 'height: 50px; overflow: auto; scroll-behavior: smooth'
  element.innerHTML = '<div style="height: 500px"></div><button>Far below</button>'
  element.scrollTop = 0
  focusWithoutScroll(element.querySelector('button'), element)
  expect(document.activeElement).toBe(element.querySelector('button'))
  expect(element.scrollTop).toBe(0)
})
