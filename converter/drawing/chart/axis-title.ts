import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { runsInColumns } from '../text-columns.ts'
import type { ChartAxisJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { readTitle, readTitlePlace } from './read-chart-text.ts'
import { stackLetters } from './stack-letters.ts'

/** what office programs write where a title has no text of its own */
const unnamedTitle = 'Axis Title'

/** `isAcross` is true for an axis above or below the chart. */
export function readAxisTitle(
  element: XmlElement | undefined,
  isAcross: boolean,
  source: ChartSource,
): ChartAxisJson['title'] {
  const title = readTitle(element, source, unnamedTitle)
  const { left, top } = readTitlePlace(element)
  if (title && isAcross && left !== undefined) return { ...title, left }
  const text = descendant(element, 'c:tx', 'c:rich') ?? childElement(element, 'c:txPr')
  const { rot, vert = 'horz' } = childElement(text, 'a:bodyPr')?.attributes ?? {}
  if (!title || rot !== '0') return title
  const stack = runsInColumns(vert) ? stackLetters(title.text) : undefined
  if (stack) return { ...title, text: stack, isLevel: true, top }
  return vert === 'horz' ? { ...title, isLevel: true, top } : title
}
