import { writeNumber } from '#office/drawing/chart/number-shape.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { readLabels } from './category-labels.ts'
import { extensionsOf } from './child-values.ts'
import type { LabelledSeries } from './labelled-series.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'
import { type CachedValue, readPoints } from './read-cache.ts'
import { readParagraphs } from './read-chart-text.ts'

/** Categories without names are counted. */
export const nameCategory = (categories: readonly CachedValue[], at: number): string =>
  String(categories.length > 0 ? (categories[at] ?? '') : at + 1)

/** What the file has written at a point itself, or taken from a cell. `fieldsOfPoint` is only asked where a text has fields. */
export function readWords(
  label: XmlElement,
  fieldsOfPoint: () => ReadonlyMap<string, string>,
): string | undefined {
  const words = childElement(label, 'c:tx')
  const rich = childElement(words, 'c:rich')
  if (!rich) return readLabels(words).join(' ') || undefined
  const hasFields = childrenNamed(rich, 'a:p').some(paragraph =>
    elements(paragraph).some(run => run.name === 'a:fld'),
  )
  return readParagraphs(
    rich,
    hasFields ? new Map([...fieldsOfPoint(), ...readCellFields(label)]) : undefined,
  )
}

/** The texts of single cells that stand in a label, by the ids of their fields. */
function readCellFields(label: XmlElement): [string, string][] {
  return extensionsOf(label)
    .flatMap(extension =>
      childrenNamed(childElement(extension, 'c15:dlblFieldTable'), 'c15:dlblFTEntry'),
    )
    .flatMap((entry): [string, string][] => {
      const id = childElement(entry, 'c15:txfldGUID')
      const cache = childElement(entry, 'c15:dlblFieldTableCache')
      return id && cache ? [[ownText(id), readPoints(cache, text => text).join(' ')]] : []
    })
}

/** The texts for the fields in a label, by their type: the name or value of the point at `at`, and the like. */
export function listFields(
  { name, categories, values, format }: LabelledSeries,
  at: number,
  { cell, whole }: { readonly cell: string; readonly whole: number },
): ReadonlyMap<string, string> {
  const value = values[at] ?? 0
  const written = writeNumber(value, readNumberShape(format) ?? plainNumbers)!
  const category = nameCategory(categories, at)
  return new Map([
    ['CELLRANGE', cell],
    ['SERIESNAME', name],
    ['CATEGORYNAME', category],
    ['XVALUE', category],
    ['VALUE', written],
    ['YVALUE', written],
    ['PERCENTAGE', `${Math.round((100 * Math.abs(value)) / (whole || 1))}%`],
  ])
}
