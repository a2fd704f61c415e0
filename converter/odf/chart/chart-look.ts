import type { XmlElement } from '../../xml/xml-element.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'

/** The line of grids, axes and other parts that name no colour for it */
export const usualLook: Properties = new Map([['svg:stroke-color', '#000000']])

/** How a part of a chart looks. `usual` is what holds where its style says nothing. */
export const chartLook = (
  element: XmlElement | undefined,
  styles: OdfStyles,
  usual = usualLook,
): Properties =>
  overlay(usual, styles.propertiesOf('chart', element?.attributes['chart:style-name']))
