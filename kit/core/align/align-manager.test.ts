/*
 * Checks where `AlignManager` puts an element beside its target, and how it repairs a place that
 * leaves the container. In a pair such as `tl->bl`, the first point belongs to the element and the
 * second to the target. Rectangles go in as viewport coordinates, which `rect` works out, and
 * positions come back counted from the container's content. Each test gets a new container, while
 * the manager is shared.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { AlignManager, type AlignOptions, type RectLike } from './align-manager.ts'

const manager = new AlignManager()
let container: HTMLElement

/** A box of 400 by 300 px, 100 px from the viewport's left and 50 px from its top. */
beforeEach(() => {
  container = document.createElement('div')
  container.style.cssText =
    'position: fixed; left: 100px; top: 50px; width: 400px; height: 300px; overflow: hidden'
  // Content larger than the box lets a test scroll it by `scrollTop`, though no scroll bar shows.
  container.innerHTML = '<div style="width: 1000px; height: 1000px"></div>'
  document.body.append(container)
})
afterEach(() => container.remove())

/** In the container's coordinates, as the expected positions are. */
function rect(left: number, top: number, width: number, height: number): RectLike {
  return { left: left + 100, top: top + 50, width, height }
}

/**
 * The tests give just the size of the element, as its place is what they ask for. `options` comes
 * last and may replace the container.
 */
function align(
  size: [width: number, height: number],
  target: RectLike,
  anchors: string,
  options: AlignOptions = {},
) {
  return manager.getAlignToXYv2(rect(0, 0, ...size), target, anchors, {
    containerEl: container,
    ...options,
  })
}

describe('placing an element against its target', () => {
  const button = rect(20, 10, 60, 20)

  // The target spans 20 to 80 across and 10 to 30 down. For `tr->br` the right edge goes to 80, so
  // x is 80 - 100 = -20. For `b->t` the middle goes to 50 and the bottom to 10, which gives 50 -
  // 50 = 0 and 10 - 40 = -30.
  it.each([
    ['tl->bl', 20, 30, 'top-left'],
    ['tr->br', -20, 30, 'top-right'],
    ['tl->tr', 80, 10, 'left-top'],
    ['c->c', 0, 0, 'c-'],
    ['b->t', 0, -30, 'bottom-'],
  ])('%s puts one point on the other', (anchors, x, y, arrowPlacement) => {
    expect(align([100, 40], button, anchors, { constrain: false })).toEqual({
      x,
      y,
      anchor: anchors,
      arrowPlacement,
    })
  })

  it('leaves alone what fits, and stays out of view where repair is off', () => {
    expect(align([100, 40], button, 'tl->bl', { offset: [5, 1] })).toMatchObject({ x: 25, y: 31 })
    const far = rect(900, 900, 10, 10)
    expect(align([50, 50], far, 'tl->bl', { constrain: false })).toMatchObject({ x: 900, y: 910 })
  })

  it('refuses what is no anchor', () => {
    expect(() => align([9, 9], button, 'below')).toThrow('anchor should be xx->xx or xx->')
    expect(() => align([9, 9], button, 'tx->bl')).toThrow('"tx" is no anchor')
  })
})

describe('repair at the edges of the container', () => {
  it('flips to the other side of the target and turns the offset round', () => {
    // Below the target the element would span 291 to 331, past the 300 px of the container. Above
    // it, the offset counts upwards: 270 - 40 - 1 = 229.
    const atBottom = rect(20, 270, 60, 20)
    expect(align([100, 40], atBottom, 'tl->bl', { offset: [0, 1] })).toEqual({
      x: 20,
      y: 229,
      anchor: 'bl->tl',
      arrowPlacement: 'bottom-left',
    })
    // To the right it would end at 390 + 100 = 490, past 400, so it goes to the left: 340 - 100 =
    // 240.
    const atRight = rect(340, 10, 50, 20)
    expect(align([100, 40], atRight, 'tl->tr')).toEqual({
      x: 240,
      y: 10,
      anchor: 'tr->tl',
      arrowPlacement: 'right-top',
    })
  })

  it('pushes back what has no other side, by whole pixels and with the wished distance', () => {
    const atRight = rect(380, 10, 10, 20)
    const options = { constrain: { pushXOffset: 8 } }
    // 400 - 99.5 - 8 is 292.5, and the position is rounded down to 292, so the distance from the
    // edge is not less than the 8 px wished.
    expect(align([99.5, 40], atRight, 'tl->tl', options)).toMatchObject({ x: 292, y: 10 })
    const beforeLeft = rect(-30, 10, 10, 20)
    expect(align([100, 40], beforeLeft, 'tl->tl', options)).toMatchObject({
      x: 8,
      anchor: 'tl->tl',
    })
  })

  it('shrinks a tall element instead of flipping it, unless too little would remain', () => {
    const middle = rect(20, 100, 60, 20)
    // From the target's lower edge at 120 there are 300 - 120 = 180 px left, which becomes the
    // height.
    expect(align([100, 500], middle, 'tl->bl', { constrain: { constrainHeight: true } })).toEqual({
      x: 20,
      y: 120,
      anchor: 'tl->bl',
      arrowPlacement: 'top-left',
      constrainHeight: 180,
    })
    // The 180 px below are less than the 200 demanded, so the element flips with its full height:
    // 100 - 500 = -400.
    const constrain = { constrainHeight: true, constrainMinHeight: 200 }
    const flipped = align([100, 500], middle, 'tl->bl', { constrain })
    expect(flipped).toMatchObject({ y: -400, anchor: 'bl->tl' })
    expect(flipped).not.toHaveProperty('constrainHeight')
  })

  it('shrinks to the visible part what is wider than the container', () => {
    const constrain = { constrainWidth: true }
    expect(align([600, 40], rect(50, 10, 10, 10), 'tl->tl', { constrain })).toMatchObject({
      x: 0,
      constrainWidth: 400,
    })
  })

  it('counts from the content of a scrolled container', () => {
    container.scrollTop = 200
    // The target's lower edge is at 30 in the visible part, and the 200 px scrolled away are
    // added.
    expect(align([100, 40], rect(20, 10, 60, 20), 'tl->bl')).toMatchObject({ y: 230 })
    // Below, it would end at 330 of 300, so it flips to 270 - 40 = 230 in the visible part, which
    // is 430 in the content.
    expect(align([100, 40], rect(20, 270, 60, 20), 'tl->bl')).toMatchObject({ y: 430 })
    expect(align([100, 40], rect(20, -90, 60, 20), 'tl->tl')).toMatchObject({ y: 200 })
  })
})

it('counts from inside the border of its container, and stays there', () => {
  container.style.border = '10px solid'
  container.style.boxSizing = 'border-box'
  // The border takes 10 px off each side, so positions count from its inner edge, and 380 by 280
  // px remain. The target's corner at 20, 30 becomes 10, 20.
  expect(align([100, 40], rect(20, 10, 60, 20), 'tl->bl')).toMatchObject({ x: 10, y: 20 })
  expect(align([100, 40], rect(340, 10, 50, 20), 'tl->tl')).toMatchObject({ x: 280, y: 0 })
  // Below, it would span 250 to 290, past 280. Above, it starts at 240 - 40 - 10 = 190.
  expect(align([100, 40], rect(20, 240, 60, 20), 'tl->bl')).toMatchObject({ y: 190 })
})

it('puts edge on edge where elements end between two pixels', () => {
  container.innerHTML = '<p style="width: 80.3px"></p><p style="width: 50.6px"></p>'
  const [button, box] = container.querySelectorAll('p')
  const { x } = manager.getAlignToXYv2(box!, button!, 'tr->br', { containerEl: container })
  // Widths rounded to 80 and 51 would give 29 instead of 29.7, which is too far off for one
  // decimal place.
  expect(x).toBeCloseTo(80.3 - 50.6, 1)
})

it('takes the offset and the rest one by one as well', () => {
  const target = rect(380, 10, 10, 20)
  const el = rect(0, 0, 100, 40)
  expect(manager.getAlignToXY(el, target, 'tl->tl', [4, 5], false, true, container)).toEqual([
    384, 15,
  ])
  // With the repair turned on, the 384 from before is pushed back to 400 - 100 - 10 = 290.
  expect(
    manager.getAlignToXY(el, target, 'tl->tl', [4, 5], true, true, container, { pushXOffset: 10 }),
  ).toEqual([290, 15])
})

describe('keeping a placed element inside its container', () => {
  // False means that nothing has to move. In the second row 280 + 50 passes 300, so the top
  // becomes 250. What is too large in both directions ends at the right edge, 400 - 500 = -100,
  // but keeps its top at 0.
  it.each([
    [20, 30, 100, 50, false],
    [-20, 280, 100, 50, [0, 250]],
    [350, -5, 100, 50, [300, 0]],
    [10, 10, 500, 400, [-100, 0]],
  ])('at %i, %i with the size %i by %i', (left, top, width, height, corrected) => {
    const el = document.createElement('div')
    el.style.cssText = `position: fixed; left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`
    document.body.append(el)
    expect(manager.getConstrainToXY(container, el)).toEqual(corrected)
    el.remove()
  })

  it('needs a container that shows something', () => {
    // An element outside the document has no size, so there is nothing to keep the other one
    // inside.
    expect(manager.getConstrainToXY(document.createElement('div'), container)).toBe(false)
    expect(manager.getConstrainToXY(null, container)).toBe(false)
  })
})
