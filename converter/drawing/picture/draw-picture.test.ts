/*
 * Draws figures filled with pictures or colours and checks the result by its pixels or by the area
 * it covers. Each figure first goes through `reduceFigure`, with the same `surroundings` that
 * `drawFigures` then gets. The `name` of the drawing is its SVG markup here, so it can be loaded
 * as an image.
 */
import { expect, it } from 'vitest'
import { reduceFigure } from '../affordable-figure.ts'
import { uprightBox } from '../box.ts'
import type { PictureSource, ShapeFigure } from '../figure.ts'
import { surroundingsWith } from '../testing/drawing-fixtures.ts'
import { drawFigures } from './draw-figures.ts'

const green = { color: '#00ff00', opacity: 1 }

it('changes each picture of a drawing by itself, without a drawing inside the drawing', async () => {
  const canvas = document.createElement('canvas')
  canvas.width = 20
  canvas.height = 20
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#f00'
  pen.fillRect(0, 0, 10, 20)
  pen.fillStyle = '#00f'
  pen.fillRect(10, 0, 10, 20)
  // The pixel read is 5px from the left of each shape. Tiles 40 wide from 10 on show their 35th px
  // there, which is blue; tiles 10 wide from 1 on show their 4th, which is red.
  const looks: readonly Omit<PictureSource, 'name'>[] = [
    { crop: { l: 50_000, t: 0, r: 0, b: 0 } },
    { recolorings: [{ kind: 'twoTone', threshold: 0 }] },
    { recolorings: [{ kind: 'duotone', dark: green, light: green }] },
    { recolorings: [{ kind: 'light', brightness: 0.7, contrast: -0.7 }] },
    { tiles: { width: 40, height: 20, left: 0, top: 0 } },
    { tiles: { width: 40, height: 20, left: 10, top: -90 } },
    { tiles: { width: 10, height: 50, left: 1, top: 15 } },
  ]
  const figures = looks.map(
    (look, at): ShapeFigure => ({
      kind: 'shape',
      box: { ...uprightBox(20, 20), left: 20 * at },
      outline: { type: 'rect' },
      fill: { name: canvas.toDataURL(), ...look },
    }),
  )
  const surroundings = surroundingsWith()
  const affordable = figures.map(figure => reduceFigure(figure, surroundings.paint))
  const drawing = drawFigures(affordable, surroundings)!.name
  expect(drawing).not.toContain('image/svg')

  const image = new Image()
  image.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`
  await image.decode()
  // Setting the width also empties the canvas; the fills already hold their own copy as data URLs.
  canvas.width = 20 * looks.length
  pen.drawImage(image, 0, 0)
  const colors = looks.map((_, at) => [...pen.getImageData(20 * at + 5, 10, 1, 1).data.slice(0, 3)])
  expect(colors).toEqual([
    [0, 0, 255],
    [255, 255, 255],
    [0, 255, 0],
    [255, 206, 206],
    [255, 0, 0],
    [0, 0, 255],
    [255, 0, 0],
  ])
})

it.each([
  [false, 0, 40],
  [true, -20, 20],
])('has room for the tail of a speech bubble (upside down: %s)', (flipV, top, bottom) => {
  const surroundings = surroundingsWith()
  const bubble: ShapeFigure = {
    kind: 'shape',
    box: { ...uprightBox(20, 20), flipV },
    outline: { type: 'wedgeRectCallout', adjustValues: { adj1: 0, adj2: 150_000 } },
    fill: green,
  }
  // The tip is 150% of the height below the middle: 10 + 1.5 × 20 = 40. Mirrored about the middle,
  // it is at 10 - 30 = -20.
  const { area } = drawFigures([reduceFigure(bubble, surroundings.paint)], surroundings)!
  expect([area.top, area.bottom].map(Math.round)).toEqual([top, bottom])
})
