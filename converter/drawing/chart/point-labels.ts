import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readInteger } from '../read-values.ts'
import type { ChartSeriesJson, LabelTextJson, NumberShapeJson } from './chart-json.ts'
import { childValue, isOn } from './child-values.ts'
import { readNumberShape } from './number-shape.ts'
import type { PlotGroup } from './plot-group.ts'
import { readNumberFormat } from './read-axis.ts'
import type { CachedValue } from './read-cache.ts'
import { readParagraphs, readTextStyle } from './read-chart-text.ts'

type Label = ChartSeriesJson['label']

const positions: ReadonlyMap<string, string> = new Map([
  ['t', 't'],
  ['l', 'l'],
  ['r', 'r'],
  ['b', 'b'],
  ['ctr', 'inCenter'],
  ['inEnd', 'inEnd'],
  ['inBase', 'inBase'],
])

/** Others begin at the edge of their slice, if they have the room. */
const slicePositions: typeof positions = new Map([['ctr', 'inCenter']])

interface LabelledSeries {
  readonly name: string
  readonly categories: readonly CachedValue[]
  readonly values: readonly (number | null)[]
  /** how the cells show the values */
  readonly format: string | undefined
}

/** Reads what is written at the points of a series: `c:dLbls`, its own or that of its group. */
export function readPointLabels(
  series: XmlElement,
  group: PlotGroup,
  labelled: LabelledSeries,
  source: ColorSource,
): Label {
  const common = childElement(series, 'c:dLbls') ?? childElement(group.element, 'c:dLbls')
  const single = childrenNamed(common, 'c:dLbl')
  // The look of the first that is seen stands for all.
  const labels = [...findCommonLabel(common, single, labelled), ...single].find(showsAnything)
  if (!labels) return { hidden: true }
  const texts = readTexts(common, single, group, labelled)
  const textStyle = readTextStyle(childElement(labels, 'c:txPr'), source)
  const isPie = group.kind === 'pie'
  const showVal = isOn(labels, 'c:showVal')
  const place = childValue(labels, 'c:dLblPos')
  const showCat = isOn(labels, 'c:showCatName')
  const showPercent = isOn(labels, 'c:showPercent')
  const position =
    (isPie ? slicePositions : positions).get(place ?? '') ?? usualPosition(group, place)
  const ownFormat = readNumberFormat(childElement(labels, 'c:numFmt'))
  const format = ownFormat ?? (showVal ? labelled.format : undefined)
  const numbers =
    readNumberShape(format) ??
    shortenNumbers(format, labelled.values) ??
    (group.stacking === 'shares' ? plainNumbers : undefined)
  return {
    ...(position && { position }),
    ...(isPie && {
      showVal,
      showCat,
      showPercent,
      separator: readSeparator(labels, showPercent ? '\n' : labelSeparator),
    }),
    ...(textStyle && { textStyle }),
    ...(numbers && { numbers }),
    ...(texts && { texts }),
  }
}

/** None where every point has a label of its own, as some programs write it. */
function findCommonLabel(
  common: XmlElement | undefined,
  single: readonly XmlElement[],
  { values }: LabelledSeries,
): XmlElement[] {
  const own = new Set(single.map(label => readInteger(childValue(label, 'c:idx'))))
  return common && values.some((_, at) => !own.has(at)) ? [common] : []
}

/** Office programs write no more digits than this of numbers without a format. */
const mostDigits = 10

/** The axis beside them shows percentages. */
const plainNumbers: NumberShapeJson = { decimals: [0, mostDigits], positive: ['', ''] }

/** Undefined where all numbers are short, or so small that they are written as powers of ten. */
function shortenNumbers(
  format: string | undefined,
  values: readonly (number | null)[],
): NumberShapeJson | undefined {
  const sizes = values.map(value => Math.abs(value ?? 0)).filter(Boolean)
  const isLong = sizes.some(size => String(size).length > mostDigits + 1)
  if (!isLong || !/^(?:general)?$/i.test(format ?? '') || Math.min(...sizes) < 1e-4)
    return undefined
  const wholeDigits = String(Math.floor(Math.max(...sizes))).length
  return { decimals: [0, Math.max(0, mostDigits - wholeDigits)], positive: ['', ''] }
}

const parts = ['c:showVal', 'c:showCatName', 'c:showSerName', 'c:showPercent'] as const

const showsAnything = (label: XmlElement) =>
  !isOn(label, 'c:delete') && (hasWords(label) || parts.some(part => isOn(label, part)))

const hasWords = (label: XmlElement) => childElement(label, 'c:tx') !== undefined

/** Stacked bars are labelled in their middle, points beside them. */
function usualPosition(
  { kind, stacking, element }: PlotGroup,
  place: string | undefined,
): string | undefined {
  if (element.name === 'c:radarChart') return 't'
  if (element.name === 'c:doughnutChart') return 'inEnd'
  if (kind === 'pie') return place === 'outEnd' ? undefined : 'bestFit'
  if (kind === 'line' || kind === 'scatter') return 'r'
  return kind === 'bar' && stacking ? 'inCenter' : undefined
}

/** what stands between the parts of a label where the file names nothing */
const labelSeparator = ', '

/** Undefined where all points show the value that is drawn. */
function readTexts(
  common: XmlElement | undefined,
  single: readonly XmlElement[],
  group: PlotGroup,
  { name, categories, values }: LabelledSeries,
): LabelTextJson[] | undefined {
  const own = new Map(single.map(label => [readInteger(childValue(label, 'c:idx')), label]))
  const texts = values.map((value, at): LabelTextJson => {
    const label = own.get(at) ?? common
    if (!label || !showsAnything(label)) return ''
    const rich = childElement(childElement(label, 'c:tx'), 'c:rich')
    if (rich) return readParagraphs(rich)
    // Slices write their name and share themselves.
    if (group.kind === 'pie') return null
    const separator = readSeparator(label, labelSeparator)
    const words = [
      isOn(label, 'c:showSerName') && name,
      isOn(label, 'c:showCatName') && categories[at],
    ]
      .filter(Boolean)
      .join(separator)
    if (!isOn(label, 'c:showVal')) return words
    const written = group.stacking === 'shares' ? value : null
    return words ? [words + separator, written] : written
  })
  return texts.some(text => text !== null) ? texts : undefined
}

function readSeparator(label: XmlElement, usual: string): string {
  const separator = childElement(label, 'c:separator')
  return separator ? ownText(separator) : usual
}
