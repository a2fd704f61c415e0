/*
 * Tries the limits on paths by what reaches the canvas. Most tests have `limitPaths` replace the
 * fill, stroke and clip of a new context, draw `MeasuredPath`s with these and read the alpha of
 * one pixel. Pixels and context state last from one drawing to the next, so helpers that read a
 * pixel clear the canvas first.
 */
import { expect, it } from 'vitest'
import { EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import { MeasuredPath } from '#common/pdf-library/measured-path.ts'
import { limitPaths } from './path-limits.ts'

it('draws dashes, but lines without them where there would be hundreds of thousands', () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 100, height: 100 })
  const context = canvas.getContext('2d')!
  const missing: string[] = []
  limitPaths(context, what => missing.push(what))
  const drawLines = (dash: number): number => {
    context.clearRect(0, 0, 100, 100)
    context.setLineDash([dash])
    const path = new MeasuredPath()
    for (let line = 0; line < 100; line++) {
      path.moveTo(0, 50)
      path.lineTo(100, 50)
    }
    // 100 lines of 100 units make 10,000. Dashes of 20 repeat every 40 units, which gives 250 of
    // them, with a gap at column 30; those of 0.01 would be 500,000.
    context.stroke(path)
    expect(context.getLineDash()).toHaveLength(2)
    return context.getImageData(30, 50, 1, 1).data[3]!
  }
  expect(drawLines(20)).toBe(0)
  expect(missing).toEqual([])
  expect(drawLines(0.01)).toBeGreaterThan(0)
  expect(missing).toEqual(['dashes'])
})

it('fills an outline, but none that is longer than all lines of a page', () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 100, height: 100 })
  const context = canvas.getContext('2d')!
  limitPaths(context, () => {})
  const isFilled = (reach: number, lineCount = 1, zoom = 1): boolean => {
    context.setTransform(zoom, 0, 0, zoom, 0, 0)
    context.clearRect(0, 0, 100, 100)
    const path = new MeasuredPath()
    path.moveTo(0, 0)
    // An odd count ends at `reach`, so the next line encloses a triangle around (9, 9). An even
    // one would end at 0 and enclose nothing.
    for (let line = 0; line < lineCount; line++) path.lineTo(line % 2 ? 0 : reach, 0)
    path.lineTo(0, reach)
    context.fill(path)
    return context.getImageData(9, 9, 1, 1).data[3] === 255
  }
  expect(isFilled(90_000_000)).toBe(true)
  // About 9 million px pass and 20 million don't, with equally many lines. The single line above
  // counts as 0 px, however far it leads.
  expect(isFilled(90, 99_999)).toBe(true)
  expect(isFilled(200, 99_999)).toBe(false)
  // Most of it lies beside the canvas then.
  expect(isFilled(90, 39_999, 10)).toBe(true)
})

it('fills no outline that crosses itself on most rows, and draws one of too many lines thin', () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 100, height: 1000 })
  const context = canvas.getContext('2d')!
  limitPaths(context, () => {})
  const draw = (lineCount: number, width: number, act: (path: MeasuredPath) => void): number => {
    context.clearRect(0, 0, 100, 1000)
    const path = new MeasuredPath()
    path.moveTo(0, 0)
    path.lineTo(width, 0)
    path.lineTo(width, 1000)
    for (let line = 0; line < lineCount; line++) path.lineTo(0, line % 2 ? 0 : 1000)
    act(path)
    return context.getImageData(4, 500, 1, 1).data[3]!
  }
  const fill = (path: MeasuredPath) => context.fill(path)
  // A row meets about 600 lines, then 1600. The time for that grows with the square, some 7 times,
  // while 1.6 million px are well within the length allowed.
  expect([draw(601, 100, fill), draw(1601, 100, fill)]).toEqual([255, 0])
  // Half of 10 covers column 4 beside the line at x = 0; a line one pixel wide wouldn't reach it.
  context.lineWidth = 10
  const stroke = (path: MeasuredPath) => context.stroke(path)
  expect([draw(1001, 0, stroke), draw(70_001, 0, stroke)]).toEqual([255, 0])
})

it('cuts by few round shapes within each other, however often, and by any number of rectangles', () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 100, height: 100 })
  const context = canvas.getContext('2d')!
  limitPaths(context, () => {})
  const cut = (count: number, corner: number) => {
    for (let shape = 0; shape < count; shape++) {
      const path = new MeasuredPath()
      path.moveTo(0, 0)
      path.lineTo(100, 0)
      path.lineTo(100 - corner, 100)
      path.lineTo(0, 100)
      path.closePath()
      context.clip(path)
    }
  }
  // `restore` also takes back the time counted for clips, so these 450 shapes never count as more
  // than 50.
  for (let time = 0; time < 9; time++) {
    context.save()
    cut(50, 10)
    context.restore()
  }
  cut(999, 0)
  // Comes last: the sum stays over the limit afterwards, and even a rectangle would throw.
  expect(() => cut(999, 10)).toThrow(EndlessDrawingError)
})

it('fills the path of the canvas itself', () => {
  const context = document.createElement('canvas').getContext('2d')!
  limitPaths(context, () => {})
  context.rect(0, 0, 9, 9)
  context.fill()
  expect(context.getImageData(5, 5, 1, 1).data[3]).toBe(255)
})

it('knows how long a path is, and one made of others', () => {
  const path = new MeasuredPath()
  path.moveTo(10, 10)
  path.lineTo(10, 40)
  path.lineTo(50, 40)
  path.closePath()
  path.moveTo(900, 900)
  path.bezierCurveTo(900, 910, 910, 910, 910, 900)
  const larger = new MeasuredPath()
  // 30 + 40, 50 to close and 30 along the control points make 150. Scaling by 2 doubles that;
  // moving by 5 adds nothing.
  larger.addPath(path, new DOMMatrix([2, 0, 0, 2, 5, 5]))
  expect([path.length, larger.length]).toEqual([150, 300])
})

it('draws the short lines of a large plan as wide as they are, and once where they show through', () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 100, height: 100 })
  const context = canvas.getContext('2d')!
  limitPaths(context, () => {})
  context.lineWidth = 20
  const draw = (lineCount: number, opacity: number): number => {
    context.clearRect(0, 0, 100, 100)
    context.globalAlpha = opacity
    const path = new MeasuredPath()
    for (let line = 0; line < lineCount; line++) {
      path.moveTo(line % 100, 50)
      path.lineTo((line % 100) + 1, 50)
    }
    context.stroke(path)
    return context.getImageData(50, 42, 1, 1).data[3]!
  }
  expect(draw(120_000, 1)).toBe(255)
  // Half of 255 means a single stroke for the whole path: a second one over it would give about
  // 191.
  expect(draw(5000, 0.5)).toBe(128)
})
