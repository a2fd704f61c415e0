/*
 * Draws a funnel as two stacked series: the bars, and an unseen spacer before them that centres
 * them. Both get their index and order here.
 */
import { readLabels } from '../../../drawing/chart/category-labels.ts'
import { readNumbers } from '../../../drawing/chart/read-cache.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import { makeName, makeNames, makeNumbers, makeUnseen } from './literals.ts'

/** Centred bars: each is stacked on an unseen one, half as long as what it lacks to the longest. */
export function makeFunnel(series: XmlElement): { series: XmlElement[]; longest: number } {
  const values = readNumbers(childElement(series, 'c:val')).map(one => Math.max(0, one ?? 0))
  const longest = values.reduce((most, one) => Math.max(most, one), 0)
  // For 10, 6 and 2 the spacers are 0, 2 and 4. Empty and negative values count as 0, so no spacer
  // is longer than half the longest.
  const beside = makeElement('c:ser', {}, [
    value('c:idx', 1),
    value('c:order', 0),
    makeName(''),
    makeUnseen(),
    makeNames(readLabels(childElement(series, 'c:cat'))),
    makeNumbers(values.map(one => (longest - one) / 2)),
  ])
  const bars = { ...series, children: [value('c:idx', 0), value('c:order', 1), ...series.children] }
  return { series: [beside, bars], longest }
}
