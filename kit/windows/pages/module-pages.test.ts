/*
 * Checks in the computed styles that the slide transition shifts the list of pages but leaves
 * alone an element of the app that merely has the same transition class. Vue gives that class to
 * any transition named "slide", so the selector has to be narrower than the class.
 */
import { expect, it, onTestFinished } from 'vitest'
import './module-pages.tsx'

it("moves the list of pages, and nothing of the app's own that slides in a window", () => {
  onTestFinished(() => document.body.replaceChildren())
  document.body.innerHTML = `
    <div class="v-window">
      <div class="module-list-layout slide-enter-from"></div>
      <div class="slide-enter-from"></div>
    </div>`
  // `querySelectorAll` goes in document order: the list comes first, then the app's own element.
  const moved = Array.from(document.querySelectorAll('.slide-enter-from'), element => {
    return getComputedStyle(element).transform !== 'none'
  })
  expect(moved).toEqual([true, false])
})
