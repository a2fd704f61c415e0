/*
 * Takes one canvas through drawing, release and reuse: a request for the same size gets it back
 * black and with its transform reset, another size doesn't.
 */
import { expect, it } from 'vitest'
import { PageCanvases } from './page-canvases.ts'

it('gives a canvas that a page is done with to the next one of its size, as if it were new', () => {
  const canvases = new PageCanvases()
  const canvas = canvases.create(1, 4, 3)
  const pen = canvas.getContext('2d')!
  pen.scale(2, 2)
  pen.fillStyle = 'red'
  pen.fillRect(0, 0, 4, 3)
  document.body.append(canvas)
  canvases.release(canvas)
  expect(canvas.isConnected).toBe(false)

  expect(canvases.create(1, 3, 4)).not.toBe(canvas)
  expect(canvases.create(1, 4, 3)).toBe(canvas)
  expect([...pen.getImageData(0, 0, 1, 1).data.slice(0, 3)]).toEqual([0, 0, 0])
  expect(pen.getTransform().isIdentity).toBe(true)
  // It left the spares when it was given out, so no second page gets it.
  expect(canvases.create(1, 4, 3)).not.toBe(canvas)
})
