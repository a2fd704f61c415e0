/*
 * Measures real layout to check where a caret lands beside boxes and letters, and at which offsets
 * a line begins and ends. Each drawn line starts at 100 px and is removed when its test finishes.
 */
import { expect, it, onTestFinished } from 'vitest'
import { lineClass } from '../pm-element/element-kinds.ts'
import { caretRectAt, lineElementBoundary } from './caret-rects.ts'

/** Its letters are 10 px wide, but for a hidden one in the middle. */
function drawLine(): HTMLElement {
  const line = document.createElement('div')
  line.className = lineClass
  line.setAttribute('pm-container', 'true')
  const box = (width: number) => `<span style="display: inline-block; width: ${width}px">x</span>`
  line.innerHTML = box(10) + box(0) + box(10)
  line.style.cssText = 'position: absolute; left: 100px; top: 0; width: 300px; font-size: 0'
  document.body.append(line)
  onTestFinished(() => line.remove())
  return line
}

// The boxes span 100 to 110, 110 to 110 and 110 to 120. At child 1 with bias 1 the empty box is
// passed over, and the right edge of child 0 gives 110.
it.each([
  [0, 1, 100],
  [1, 1, 110],
  [1, -1, 110],
  [2, -1, 110],
  [3, 1, 120],
])('puts the caret at child %d with the bias %d beside what can be seen', (offset, bias, left) => {
  const rect = caretRectAt({ node: drawLine(), offset }, bias)
  expect(rect).toMatchObject({ left, right: left })
})

it('puts the caret between the letters of a text', () => {
  const line = drawLine()
  line.innerHTML = '<span style="font: 20px monospace">abc</span>'
  const text = line.firstElementChild!.firstChild as Text
  const width = line.firstElementChild!.getBoundingClientRect().width / 3
  // Without a bias, 1 applies: offset 3 has no letter after it and takes the right edge of the
  // last one.
  const lefts = [0, 1, 3].map(offset => caretRectAt({ node: text, offset }).left)
  expect(lefts).toEqual(
    [100, 1 * width + 100, 3 * width + 100].map(left => expect.closeTo(left, 1)),
  )
})

it('knows where a line begins and ends', () => {
  const line = drawLine()
  // A span is no line, so it has no boundary.
  expect([-1, 1].map(side => lineElementBoundary(line, side)?.offset)).toEqual([0, 3])
  expect(lineElementBoundary(line.firstElementChild!, 1)).toBeUndefined()
})
