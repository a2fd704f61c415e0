import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeRunLook } from '../drawing/text/run-look.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
import type { Properties } from '../properties.ts'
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
  // A title is level unless its style turns it. Only programs that leave out its place leave out its turn as well: that of an
  // axis runs along it then.
  const isPlaced = title.attributes['svg:x'] !== undefined
  const look = chartLook(title, styles, isPlaced ? levelTitle : undefined)
  const range = title.attributes['table:cell-range']
  const words = plainText(title)
  if (!words && range) {
    const reference = cells.words('c:tx', range)
    return makeElement('c:title', {}, [reference, makeTextLook(look, styles)])
  }
  const run = makeElement('a:r', {}, [
    makeRunLook('a:rPr', look, styles),
    makeElement('a:t', {}, [words]),
  ])
  const rich = makeElement('c:rich', {}, [makeTextTurn(look), makeElement('a:p', {}, [run])])
  return makeElement('c:title', {}, [makeElement('c:tx', {}, [rich])])
}
