/*
 * Draws one SVG onto two equal canvases, in one piece and by `drawInTiles`, and compares them
 * channel by channel.
 */
import { expect, it } from 'vitest'
import { drawingUrl } from './data-address.ts'
import { drawInTiles } from './draw-in-tiles.ts'

it('draws what a browser draws at once, in the same place and size', async () => {
  const picture = new Image()
  picture.src = drawingUrl(
    '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"><circle cx="150" cy="100" r="90" fill="red" opacity=".5"/><path d="M0 0L300 200" stroke="blue" stroke-width="7"/></svg>',
  )
  await picture.decode()
  const contexts = [0, 1].map(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 440 })
    const context = canvas.getContext('2d')!
    context.fillStyle = 'white'
    context.fillRect(0, 0, 640, 440)
    context.scale(2, 2)
    return context
  })
  const [whole, inTiles] = contexts as [CanvasRenderingContext2D, CanvasRenderingContext2D]
  whole.drawImage(picture, 10, 15, 300, 200)
  // The tiles are placed without the context's scale of 2, so 10, 15, 300 and 200 from the call
  // before are doubled here. With sides of 256 they start at 20, 276 and 532 across and at 30 and
  // 286 down: six tiles, whose seams cross the circle and the line.
  await drawInTiles(inTiles, picture, { x: 20, y: 30, width: 600, height: 400 })
  const [expected, drawn] = [whole, inTiles].map(one => one.getImageData(0, 0, 640, 440).data)
  const furthest = expected!.reduce(
    (most, value, at) => Math.max(most, Math.abs(value - drawn![at]!)),
    0,
  )
  // Browsers smooth edges a little differently on small canvases.
  expect(furthest).toBeLessThan(80)
})
