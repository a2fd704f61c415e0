import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeRunLook } from '../drawing/text/run-look.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
import type { ChartCells } from './chart-cells.ts'
import { chartLook } from './chart-look.ts'
import { makeTextLook, makeTextTurn } from './chart-text.ts'

const levelTitle: Properties = new Map([['style:rotation-angle', '0']])

/** Of a chart or an axis */
export function makeChartTitle(
  title: XmlElement,
  styles: OdfStyles,
  cells: ChartCells,
): XmlElement {
  // Programs that don't say where a title stands don't say either that it is turned.
  const isPlaced = title.attributes['svg:x'] !== undefined
  const look = chartLook(title, styles, isPlaced ? levelTitle : undefined)
  const range = title.attributes['table:cell-range']
  const words = plainText(title)
  if (!words && range) {
    const reference = cells.words('c:tx', range)
    return makeElement('c:title', {}, [reference, makeTextLook(look, styles)])
  }
  const run = makeElement('a:r', {}, [
    makeRunLook('a:rPr', look, styles, undefined),
    makeElement('a:t', {}, [words]),
  ])
  const rich = makeElement('c:rich', {}, [makeTextTurn(look), makeElement('a:p', {}, [run])])
  return makeElement('c:title', {}, [makeElement('c:tx', {}, [rich])])
}
