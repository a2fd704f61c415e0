import type { ArtBox } from '../../art/shape.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/**
 * What shows a chart in a drawing; `id` is the relationship to the chart's part. `box` is its place in EMU,
 * which only groups ask for.
 */
export function chartFrame(id: string, box?: ArtBox): XmlElement {
  const chart = makeElement('c:chart', { 'r:id': id })
  const place =
    box &&
    makeElement('xdr:xfrm', {}, [
      makeElement('a:off', { x: box.left, y: box.top }),
      makeElement('a:ext', { cx: box.width, cy: box.height }),
    ])
  return makeElement('xdr:graphicFrame', {}, [
    place,
    makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [chart])]),
  ])
}
