/*
 * Checks the gradients that makeGradient builds, and the angle that keepDirection gives them on
 * mirrored or turned shapes. Gradients are parsed from short XML texts and converted, and stopsOf
 * writes the resulting stops as one line that can be compared whole.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../../xml/make-element.ts'
import { parseXml } from '../../../xml/parse-xml.ts'
import { childElement, descendant, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { makeGradient } from './gradient.ts'
import { keepDirection } from './keep-direction.ts'

const box = { x: 0, y: 0, width: 4, height: 2, turn: 0 }

// The turn is undone before the mirroring: 30 - 90 is 300, and 180 - 300 is -120, which is 240.
it.each([
  ['mirrored', { flipH: true }, 150],
  ['put upside down', { flipV: true }, 330],
  ['turned', { turn: Math.PI / 2 }, 300],
  ['mirrored, then turned', { flipH: true, turn: Math.PI / 2 }, 240],
])('lets colours run in the same direction over a shape that is %s', (_, change, degrees) => {
  const fill = makeElement('a:gradFill', {}, [makeElement('a:lin', { ang: 30 * 60_000 })])
  const line = childElement(keepDirection(fill, { ...box, ...change }), 'a:lin')
  expect(Number(line?.attributes.ang) / 60_000).toBe(degrees)
})

/**
 * Places are in thousandths of a percent, and are rounded to whole percents here. Opacity is left
 * out, so cases compare only places and colours.
 */
function stopsOf(fill: XmlElement): string {
  const seen = elements(childElement(fill, 'a:gsLst')!).map(
    stop =>
      `${Math.round(Number(stop.attributes.pos) / 1000)} ${descendant(stop, 'a:srgbClr')?.attributes.val}`,
  )
  return seen.join(', ')
}

const ends = 'draw:start-color="#ffffff" draw:end-color="#000000"'
const webStops =
  '<svg:stop svg:offset="0" svg:stop-color="#ffffff"/><svg:stop svg:offset="1" svg:stop-color="#000000"/>'

// The circle around a shape of 4 by 3 has a radius of 2.5, and the furthest corner from the middle
// of the bottom edge is about 3.61 away: 2.5 / 3.61 is 69%. Points at -50% and 150% put the stops
// at -0.5 and 1.5, so the shape's edges show the colours a quarter and three quarters of the way.
it.each([
  ['from its border on', `<draw:gradient draw:border="50%" ${ends}/>`, '50 ffffff, 100 000000'],
  [
    // A circle around the whole shape, which is nearer than the corner that is furthest from its centre
    'around a point at the edge',
    `<draw:gradient draw:style="radial" draw:cx="50%" draw:cy="100%" ${ends}/>`,
    '0 000000, 69 ffffff',
  ],
  [
    'in all colours of newer files',
    `<draw:gradient ${ends}><loext:gradient-stop svg:offset="0" loext:color-value="#ff0000"/>
     <loext:gradient-stop svg:offset="0.3" loext:color-value="#00ff00"/><loext:gradient-stop svg:offset="1" loext:color-value="#0000ff"/></draw:gradient>`,
    '0 ff0000, 30 00ff00, 100 0000ff',
  ],
  [
    'between points beyond the shape',
    `<svg:linearGradient svg:x1="50%" svg:x2="50%" svg:y1="-50%" svg:y2="150%">${webStops}</svg:linearGradient>`,
    '0 bfbfbf, 100 404040',
  ],
  [
    'around a point below the shape',
    `<svg:radialGradient svg:cx="50%" svg:cy="125%" svg:r="62.5%">${webStops}</svg:radialGradient>`,
    '0 ffffff, 50 000000',
  ],
])('lets colours run %s', (_, gradient, stops) => {
  const fill = makeGradient(parseXml(gradient), {
    size: { width: 4, height: 3 },
    opacity: { start: 1, end: 1 },
  })
  expect(stopsOf(fill)).toBe(stops)
})

// A square gradient runs backwards, so the two stops at 50 have to swap as well. Fading adds stops
// only at 0 and 1, and must not merge the pair between them.
it.each([
  ['outwards', 'square', { start: 1, end: 1 }, '0 0000ff, 50 0000ff, 50 ff0000, 100 ff0000'],
  ['while it fades', 'linear', { start: 1, end: 0 }, '0 ff0000, 50 ff0000, 50 0000ff, 100 0000ff'],
])('keeps the hard edge of a gradient that runs %s', (_, style, opacity, stops) => {
  const colors = [
    [0, '#ff0000'],
    [0.5, '#ff0000'],
    [0.5, '#0000ff'],
    [1, '#0000ff'],
  ].map(([at, color]) => `<loext:gradient-stop svg:offset="${at}" loext:color-value="${color}"/>`)
  const gradient = parseXml(
    `<draw:gradient draw:style="${style}">${colors.join('')}</draw:gradient>`,
  )
  // Without a size, makeGradient falls back on its usual proportions.
  expect(stopsOf(makeGradient(gradient, { size: undefined, opacity }))).toBe(stops)
})
