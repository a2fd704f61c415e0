import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { RecordReader } from '../record-reader.ts'
import { chartUnits } from './chart-records.ts'

/** Where a part of the chart stands, from the four numbers that come next in its record. */
export function layoutElement(place: RecordReader): XmlElement {
  const sides = ['c:x', 'c:y', 'c:w', 'c:h'].map(name => value(name, place.u32() / chartUnits))
  return makeElement('c:layout', {}, [
    makeElement('c:manualLayout', {}, [
      value('c:layoutTarget', 'inner'),
      value('c:xMode', 'edge'),
      value('c:yMode', 'edge'),
      ...sides,
    ]),
  ])
}
