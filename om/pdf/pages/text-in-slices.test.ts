/*
 * Sends eight one-piece portions through inSlices, spends 20 ms on each as a slow layout would,
 * and counts the animation frames meanwhile.
 */
import type { PDFPageProxy } from 'pdfjs-dist'
import { expect, it } from 'vitest'
import { inSlices } from './text-in-slices.ts'

type PageText = ReturnType<PDFPageProxy['streamTextContent']>

function workFor(time: number): void {
  const end = performance.now() + time
  while (performance.now() < end);
}

it('lets the browser have its turn while few pieces take long to lay out', async () => {
  let left = 8
  const text: PageText = new ReadableStream({
    pull(controller) {
      if (left-- > 0) controller.enqueue({ items: [{}], styles: {}, lang: null })
      else controller.close()
    },
  })
  let frames = 0
  const countFrames = () => {
    frames += 1
    requestAnimationFrame(countFrames)
  }
  requestAnimationFrame(countFrames)

  const reader = inSlices(text).getReader()
  // Two portions make 40 ms, past the limit of 30, so about every second read waits for a frame.
  while (!(await reader.read()).done) workFor(20)
  expect(frames).toBeGreaterThanOrEqual(3)
})
