import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { makeLine } from '../drawing/paint/line.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'

/** The line of all parts that name no colour for it: grids, axes, bars, slices and trends */
export const blackLines: Properties = new Map([['svg:stroke-color', '#000000']])

/** How a part of a chart looks. `usual` is what holds where its style says nothing. */
export const chartLook = (
  element: XmlElement | undefined,
  styles: OdfStyles,
  usual = blackLines,
): Properties =>
  overlay(usual, styles.propertiesOf('chart', element?.attributes['chart:style-name']))

/** `c:spPr`: what a part of a chart is filled with, and the line around it. */
export function makeGround(
  element: XmlElement | undefined,
  styles: OdfStyles,
  parts: DrawingParts,
  usual?: Properties,
): XmlElement | undefined {
  if (!element) return undefined
  const look = chartLook(element, styles, usual)
  return makeElement('c:spPr', {}, [
    makeFill(look, styles, parts, 'shape'),
    makeLine(look, styles, 'shape'),
  ])
}
