import { isEqual } from 'es-toolkit'
import { writeNumber } from '#office/drawing/chart/number-shape.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readInteger } from '../read-values.ts'
import type {
  ChartSeriesJson,
  LabelPosition,
  LabelTextJson,
  NumberShape,
  OwnLabelJson,
} from './chart-json.ts'
import { childValue, isOn } from './child-values.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'
import type { PlotGroup } from './plot-group.ts'
import { readNumberFormat } from './read-axis.ts'
import { type CachedValue, readLabels, readPoints } from './read-cache.ts'
import { readParagraphs, readTextStyle, readTurn } from './read-chart-text.ts'
import { readGround } from './read-ground.ts'

type Label = ChartSeriesJson['label']

const positions: ReadonlyMap<string, LabelPosition> = new Map([
  ['t', 't'],
  ['l', 'l'],
  ['r', 'r'],
  ['b', 'b'],
  ['ctr', 'inCenter'],
  ['inEnd', 'inEnd'],
  ['inBase', 'inBase'],
])

/** Labels of slices that name another position stand inside if they have the room. */
const slicePositions: typeof positions = new Map([
  ['ctr', 'inCenter'],
  ['inEnd', 'inEnd'],
])

interface LabelledSeries {
  readonly name: string
  readonly categories: readonly CachedValue[]
  readonly values: readonly (number | null)[]
  /** how the cells show the values */
  readonly format: string | undefined
  /** where they show some in other ways, by point */
  readonly ownFormats?: readonly (string | null)[] | undefined
  /** of bubbles */
  readonly sizes: readonly (number | null)[]
}

/** Reads what is written at the points of a series: `c:dLbls`, its own or that of its group. */
export function readPointLabels(
  series: XmlElement,
  group: PlotGroup,
  labelled: LabelledSeries,
  source: ColorSource,
): Label {
  const common = childElement(series, 'c:dLbls') ?? childElement(group.element, 'c:dLbls')
  const shared = common ? elements(common).filter(({ name }) => name !== 'c:dLbl') : []
  const single = childrenNamed(common, 'c:dLbl').map(label => showLikeSeries(label, shared))
  // The look of the first that is seen stands for all.
  const labels = [...findCommonLabel(common, single, labelled), ...single].find(label =>
    showsAnything(label, labelled),
  )
  if (!labels) return { hidden: true }
  // A label with words of its own has its look there.
  const looks = [
    childElement(labels, 'c:txPr'),
    descendant(labels, 'c:tx', 'c:rich'),
    childElement(common, 'c:txPr'),
  ]
  const textStyle = looks.map(look => readTextStyle(look, source)).find(Boolean)
  const texts = readTexts({ common, single, ranged: readLabelRange(series) }, group, labelled)
  // The ground of a single label would be seen where others are empty.
  const ground = labels !== common && texts?.includes('') ? {} : readGround(labels, source)
  const usual = { ...textStyle, ...ground }
  return {
    position: readPosition(labels, group),
    ...(group.kind === 'pie' && readSliceParts(labels)),
    ...ground,
    textStyle,
    ownStyles: readOwnStyles({ common, single }, labelled.values.length, usual, source),
    rotate: looks.map(readTurn).find(Boolean),
    numbers: readNumbers(labels, group, labelled),
    texts,
  }
}

/** The looks of single labels, by point, where they aren't that of all. */
function readOwnStyles(
  { common, single }: Pick<LabelElements, 'common' | 'single'>,
  count: number,
  usual: OwnLabelJson,
  source: ColorSource,
): (OwnLabelJson | null)[] | undefined {
  const styles = new Array<OwnLabelJson | null>(count).fill(null)
  const shared = readTextStyle(childElement(common, 'c:txPr'), source)
  for (const label of single) {
    const words = readTextStyle(descendant(label, 'c:tx', 'c:rich'), source)
    const look = readTextStyle(childElement(label, 'c:txPr'), source)
    const own = { ...look, ...words, ...readGround(label, source) }
    const at = readInteger(childValue(label, 'c:idx'))
    const style = { ...shared, ...own }
    const isOwn = Object.keys(own).length > 0 && !isEqual(style, usual)
    if (isOwn && at >= 0 && at < count) styles[at] = style
  }
  return styles.some(Boolean) ? styles : undefined
}

function readPosition(labels: XmlElement, group: PlotGroup): LabelPosition | undefined {
  const place = childValue(labels, 'c:dLblPos')
  const known = group.kind === 'pie' ? slicePositions : positions
  return known.get(place ?? '') ?? usualPosition(group, place)
}

/** What the engine writes at slices. */
function readSliceParts(labels: XmlElement): Label {
  const showPercent = isOn(labels, 'c:showPercent')
  return {
    showVal: isOn(labels, 'c:showVal'),
    showCat: isOn(labels, 'c:showCatName'),
    showPercent,
    separator: readSeparator(labels, showPercent ? '\n' : labelSeparator),
  }
}

function readNumbers(
  labels: XmlElement,
  { kind }: PlotGroup,
  labelled: LabelledSeries,
): NumberShape | undefined {
  const showsValue = isOn(labels, 'c:showVal')
  const ownFormat = readNumberFormat(childElement(labels, 'c:numFmt'))
  const format = ownFormat ?? (showsValue ? labelled.format : undefined)
  // Shares are no values: they have no decimals by themselves.
  return readNumberShape(format) ?? (kind === 'pie' && !showsValue ? undefined : plainNumbers)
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

/** A label that only changes its look takes the rest from its series: `shared` is what all of that have. */
function showLikeSeries(label: XmlElement, shared: readonly XmlElement[]): XmlElement {
  const own = new Set(elements(label).map(({ name }) => name))
  if (['c:delete', 'c:tx', ...parts].some(name => own.has(name))) return label
  return { ...label, children: [...label.children, ...shared.filter(({ name }) => !own.has(name))] }
}

const parts = ['c:showVal', 'c:showCatName', 'c:showSerName', 'c:showPercent'] as const

/** what slices write themselves */
const sliceParts = ['c:showVal', 'c:showCatName', 'c:showPercent'] as const

const showsAnything = (label: XmlElement, { sizes }: LabelledSeries) =>
  !isOn(label, 'c:delete') &&
  (hasWords(label) ||
    showsRange(label) ||
    parts.some(part => isOn(label, part)) ||
    (sizes.length > 0 && isOn(label, 'c:showBubbleSize')))

const hasWords = (label: XmlElement) => childElement(label, 'c:tx') !== undefined

/** Whether texts from cells stand in the labels. */
const showsRange = (label: XmlElement) =>
  childrenNamed(childElement(label, 'c:extLst'), 'c:ext').some(extension =>
    isOn(extension, 'c15:showDataLabelsRange'),
  )

/** The texts from cells, by point. */
function readLabelRange(series: XmlElement): (string | null)[] {
  const extensions = childrenNamed(childElement(series, 'c:extLst'), 'c:ext')
  const range = extensions.flatMap(
    extension => descendant(extension, 'c15:datalabelsRange', 'c15:dlblRangeCache') ?? [],
  )
  return range[0] ? readPoints(range[0], text => text) : []
}

/** Stacked bars are labelled in their middle, points beside them. */
function usualPosition(
  { kind, stacking, element }: PlotGroup,
  place: string | undefined,
): LabelPosition | undefined {
  if (element.name === 'c:radarChart') return 't'
  if (element.name === 'c:doughnutChart') return 'inEnd'
  if (kind === 'pie') return place === 'outEnd' ? undefined : 'bestFit'
  if (kind === 'line' || kind === 'scatter') return 'r'
  return kind === 'bar' && stacking ? 'inCenter' : undefined
}

/** what stands between the parts of a label where the file names nothing */
const labelSeparator = ', '

/** The labels of a series as the file has them. */
interface LabelElements {
  readonly common: XmlElement | undefined
  readonly single: readonly XmlElement[]
  /** texts from cells, by point */
  readonly ranged: readonly (string | null)[]
}

/** Undefined where all points show the value that is drawn. */
function readTexts(
  { common, single, ranged }: LabelElements,
  group: PlotGroup,
  labelled: LabelledSeries,
): LabelTextJson[] | undefined {
  const { name, categories, values, sizes } = labelled
  const whole = values.reduce<number>((sum, one) => sum + Math.abs(one ?? 0), 0)
  const own = new Map(single.map(label => [readInteger(childValue(label, 'c:idx')), label]))
  const texts = values.map((value, at): LabelTextJson => {
    const label = own.get(at) ?? common
    if (!label || !showsAnything(label, labelled)) return ''
    const cell = ranged[at] ?? ''
    const words = readWords(label, () => listFields(labelled, at, { cell, whole }))
    if (words !== undefined) return words
    const isPie = group.kind === 'pie'
    const separator = readSeparator(label, labelSeparator)
    const before = [
      showsRange(label) && cell,
      isOn(label, 'c:showSerName') && name,
      // Slices write their name and share themselves.
      !isPie && isOn(label, 'c:showCatName') && nameCategory(categories, at),
      isOn(label, 'c:showBubbleSize') && writeNumber(sizes[at], plainNumbers),
    ]
      .filter(Boolean)
      .join(separator)
    const isValueNext = isPie
      ? sliceParts.some(part => isOn(label, part))
      : isOn(label, 'c:showVal')
    if (!isValueNext) return before
    const ownFormat = childElement(label, 'c:numFmt') ? null : labelled.ownFormats?.[at]
    // Slices write more than their value themselves.
    const isAlone = !isPie || (!isOn(label, 'c:showCatName') && !isOn(label, 'c:showPercent'))
    if (ownFormat && isAlone && value !== null) {
      const text = writeNumber(value, readNumberShape(ownFormat) ?? plainNumbers)
      return before ? before + separator + text : (text ?? null)
    }
    const written = group.stacking === 'shares' || group.isTurned ? value : null
    return before ? [before + separator, written] : written
  })
  return texts.some(text => text !== null) ? texts : undefined
}

/** Categories without names are counted. */
const nameCategory = (categories: readonly CachedValue[], at: number): string =>
  String(categories.length > 0 ? (categories[at] ?? '') : at + 1)

/** What the file has written at a point itself, or taken from a cell. */
function readWords(
  label: XmlElement,
  listFields: () => ReadonlyMap<string, string>,
): string | undefined {
  const words = childElement(label, 'c:tx')
  const rich = childElement(words, 'c:rich')
  if (!rich) return readLabels(words).join(' ') || undefined
  const hasFields = childrenNamed(rich, 'a:p').some(paragraph =>
    elements(paragraph).some(run => run.name === 'a:fld'),
  )
  return readParagraphs(
    rich,
    hasFields ? new Map([...listFields(), ...readCellFields(label)]) : undefined,
  )
}

/** The texts of single cells that stand in a label, by the ids of their fields. */
function readCellFields(label: XmlElement): [string, string][] {
  return childrenNamed(childElement(label, 'c:extLst'), 'c:ext')
    .flatMap(extension =>
      childrenNamed(childElement(extension, 'c15:dlblFieldTable'), 'c15:dlblFTEntry'),
    )
    .flatMap((entry): [string, string][] => {
      const id = childElement(entry, 'c15:txfldGUID')
      const cache = childElement(entry, 'c15:dlblFieldTableCache')
      return id && cache ? [[ownText(id), readPoints(cache, text => text).join(' ')]] : []
    })
}

/** What stands in a label's text for the point that it belongs to. */
function listFields(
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

function readSeparator(label: XmlElement, usual: string): string {
  const separator = childElement(label, 'c:separator')
  return separator ? ownText(separator) : usual
}
