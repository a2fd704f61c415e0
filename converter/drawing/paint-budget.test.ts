/*
 * Sends the same figure through one PaintBudget again and again, and checks at which repetition
 * something is left out. The expected numbers follow from the limits in `paint-budget.ts`, so they
 * have to change with these. As the usual box is as large as the painted area, a figure without a
 * line covers it exactly once.
 */
import { expect, it } from 'vitest'
import { uprightBox } from './box.ts'
import type { Line, Outline, ShapeFigure } from './figure.ts'
import { PaintBudget } from './paint-budget.ts'

const area = { width: 800, height: 1000 }

/**
 * All figures share one budget, so their costs add up; each call begins with a new one. `look`
 * replaces the defaults, also the box.
 */
function reduceAll(count: number, look: Partial<ShapeFigure>): ShapeFigure[] {
  const paint = new PaintBudget(area)
  const figure: ShapeFigure = {
    kind: 'shape',
    box: uprightBox(800, 1000),
    outline: { type: 'star5' },
    fill: undefined,
    ...look,
  }
  return Array.from({ length: count }, () => paint.reduce(figure))
}

const noSides = { left: 0, top: 0, right: 0, bottom: 0 }

const dotted: Line = {
  color: '#000000',
  opacity: 1,
  width: 1,
  dashes: [1, 1],
  start: 'none',
  end: 'none',
}

it('draws lines through where their dots would keep a browser busy', () => {
  // The outline is 3600 px long and a dot with its gap takes 2 px. 13 figures make 23,400 dots;
  // the 14th would make 25,200, above the limit of 25,000.
  const figures = reduceAll(20, { outline: { type: 'rect' }, line: dotted })
  // 1800 dots each
  expect(figures[12]?.line?.dashes).toEqual([1, 1])
  expect(figures[13]?.line).toEqual({ ...dotted, dashes: undefined })
})

it('draws connectors through that turn back far from their box', () => {
  // The adjust value multiplies the length that is assumed for the connector. Without it, 1800 px
  // hold 900 dots; 28 times as many would already be too much.
  const outline = { type: 'curvedConnector3', adjustValues: { adj1: 2e7 } }
  const [far] = reduceAll(1, { outline, line: dotted })
  const [near] = reduceAll(1, { outline: { type: 'curvedConnector3' }, line: dotted })
  expect([far?.line?.dashes, near?.line?.dashes]).toEqual([undefined, [1, 1]])
})

it('leaves out shapes where others have covered the page many times, until a new one begins', () => {
  // The limit of 40 covers may be reached but not passed, so these are the 40th, still drawn, and
  // the 41st.
  const [shown, hidden] = reduceAll(41, {}).slice(39)
  expect(shown?.outline).toEqual({ type: 'star5' })
  expect(hidden?.outline.definition?.pathList).toEqual([])
  const paint = new PaintBudget(area)
  for (let count = 0; count < 41; count++) paint.reduce(shown!)
  paint.startAnew()
  // `toBe` also checks that a figure which loses nothing comes back as the same object, not as a
  // copy.
  expect(paint.reduce(shown!)).toBe(shown)
})

it('counts what wide lines cover beyond their shapes', () => {
  // The box alone would cover 0.000125 of the area. With the line, both sides exceed the area and
  // count as 1.
  const line: Line = { ...dotted, dashes: undefined, width: 1000 }
  const [shown, hidden] = reduceAll(41, { box: uprightBox(10, 10), line }).slice(39)
  expect(shown?.outline).toEqual({ type: 'star5' })
  expect(hidden?.outline.definition?.pathList).toEqual([])
})

it('leaves out a filled shape that crosses itself hundreds of times, but no map', () => {
  const outlineOf = (lineCount: number, height: number): Outline => {
    const points = Array.from({ length: lineCount }, (_, at) => ({ x: at, y: (at % 2) * height }))
    const paths = points.map(point => ({ action: 'L', point }))
    return { type: 'custom', definition: { pathList: [{ w: lineCount, h: 1000, paths }] } }
  }
  const isDrawn = (lineCount: number, height: number) => {
    const look = { outline: outlineOf(lineCount, height), fill: { color: '#ff0000', opacity: 1 } }
    return reduceAll(1, look)[0]?.outline.definition?.pathList?.length === 1
  }
  // The first zigzag climbs 899,000 px, below the limit for climbing, but its square over 1000
  // rows gives some 808 million meetings, where 300 million are allowed. The second climbs 149,995
  // px, which gives only some 22 million.
  expect([isDrawn(900, 1000), isDrawn(30_000, 5)]).toEqual([false, true])
})

it('leaves out pictures where others have covered the page still more often', () => {
  // Pictures count towards a limit of their own, 60 covers, and not towards the 40 of other
  // figures. One too many loses its fill as well.
  const shown = reduceAll(61, { fill: { name: 'a.png' } }).filter(({ fill }) => fill)
  expect(shown).toHaveLength(60)
})

it('has the plain colour for gradients where a browser would have to keep too many pictures', () => {
  const stops = [{ at: 0, color: '#ff0000', opacity: 1 }]
  const blend = { kind: 'gradient', stops, deg: 0, isScaled: false } as const
  const fills = reduceAll(8, { fill: { color: '#800080', opacity: 1, blend } }).map(one => one.fill)
  expect(fills.filter(fill => fill && 'blend' in fill)).toHaveLength(6)
  expect(fills[7]).toEqual({ color: '#800080', opacity: 1 })
  // 600 of these boxes cover less than a twentieth of the area, so here the limit of 500 blends
  // applies, whatever their size.
  const small = { box: uprightBox(8, 8), fill: { color: '#800080', opacity: 1, blend } }
  const smallFills = reduceAll(600, small).map(one => one.fill)
  expect(smallFills.filter(fill => fill && 'blend' in fill)).toHaveLength(500)
})

it('has boxes throw more shadows than other shapes, unless these fade far', () => {
  const countShadows = (blur: number) => {
    const shadow = { color: '#000000', opacity: 1, distance: 2, deg: 45, blur, turns: false }
    const look = { outline: { type: 'rect' }, fill: { color: '#ffffff', opacity: 1 }, shadow }
    return reduceAll(40, look).filter(figure => figure.shadow).length
  }
  // With blur 10, a box costs a tenth of 1.117 covers, and all 40 stay below the limit of 5. With
  // blur 200, it costs the full 3.34, so a second one is too much.
  expect([10, 200].map(countShadows)).toEqual([40, 1])
})

it('counts the shadows of letters among those that keep a browser busy', () => {
  const shadow = { color: '#000000', opacity: 1, distance: 2, deg: 45, blur: 4, turns: false }
  const text = { content: { words: '', size: 1 }, anchor: 't', insets: noSides, shadow } as const
  const figures = reduceAll(11, { text })
  // A shadow of letters costs one cover whatever its blur, so five fit and the last has index 4.
  expect(figures.map(one => one.text?.shadow !== undefined).lastIndexOf(true)).toBe(4)
})

it('has fewer shadows the farther they fade, as these take a browser longer', () => {
  const countShadows = (blur: number) => {
    const shadow = { color: '#000000', opacity: 1, distance: 2, deg: 45, blur, turns: false }
    return reduceAll(12, { shadow }).filter(figure => figure.shadow).length
  }
  // Stars get no discount: they cost 1, 1.117 and 3.34 covers, of which 5, 4 and 1 fit into 5.
  expect([0, 10, 200].map(countShadows)).toEqual([5, 4, 1])
})

it('has text boxes hold no more letters than many pages do', () => {
  const paint = new PaintBudget(area)
  const texts = Array.from({ length: 30 }, () => paint.addLetters(10_000))
  // The limit for letters laid out at once, 200,000, is met before the one for the whole page.
  expect(texts.filter(Boolean)).toHaveLength(20)
  paint.startAnew()
  expect(paint.addLetters(10_000)).toBe(true)
})
