import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** What shows a chart in a drawing; `id` is the relationship to the chart's part. */
export function chartFrame(id: string): XmlElement {
  const chart = makeElement('c:chart', { 'r:id': id })
  return makeElement('xdr:graphicFrame', {}, [
    makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [chart])]),
  ])
}
