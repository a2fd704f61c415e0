import { isEqual } from 'es-toolkit'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readInteger } from '../read-values.ts'
import type { ChartSeriesJson, LabelPosition, NumberShape, OwnLabelJson } from './chart-json.ts'
import { mostOwnLooks } from './chart-limits.ts'
import { childValue, isOn } from './child-values.ts'
import {
  type LabelElements,
  labelSeparator,
  readLabelRange,
  readSeparator,
  readTexts,
  shownParts,
  showsAnything,
} from './label-texts.ts'
import type { LabelledSeries } from './labelled-series.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'
import type { PlotGroup } from './plot-group.ts'
import { readNumberFormat } from './read-axis.ts'
import { readTextStyle, readTurn } from './read-chart-text.ts'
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
  // The first label that is shown has the look for all.
  const shown = [...findCommonLabel(common, single, labelled), ...single].find(label =>
    showsAnything(label, labelled),
  )
  if (!shown) return { hidden: true }
  // A label with words of its own has its look there.
  const looks = [
    childElement(shown, 'c:txPr'),
    descendant(shown, 'c:tx', 'c:rich'),
    childElement(common, 'c:txPr'),
  ]
  const textStyle = looks.map(look => readTextStyle(look, source)).find(Boolean)
  const texts = readTexts({ common, single, ranged: readLabelRange(series) }, group, labelled)
  // The ground of a single label would be seen where others are empty.
  const ground = shown !== common && texts?.includes('') ? {} : readGround(shown, source)
  const usual = { ...textStyle, ...ground }
  return {
    position: readPosition(shown, group),
    ...(group.kind === 'pie' && readSliceParts(shown)),
    ...ground,
    textStyle,
    ownStyles: readOwnStyles({ common, single }, labelled.values.length, usual, source),
    rotate: looks.map(readTurn).find(Boolean),
    numbers: readLabelNumbers(shown, group, labelled),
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
  const styles = new Array<OwnLabelJson | null>(Math.min(count, mostOwnLooks)).fill(null)
  const shared = readTextStyle(childElement(common, 'c:txPr'), source)
  for (const label of single) {
    const words = readTextStyle(descendant(label, 'c:tx', 'c:rich'), source)
    const look = readTextStyle(childElement(label, 'c:txPr'), source)
    const own = { ...look, ...words, ...readGround(label, source) }
    const at = readInteger(childValue(label, 'c:idx'))
    const style = { ...shared, ...own }
    const isOwn = Object.keys(own).length > 0 && !isEqual(style, usual)
    if (isOwn && at >= 0 && at < styles.length) styles[at] = style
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

function readLabelNumbers(
  labels: XmlElement,
  { kind }: PlotGroup,
  labelled: LabelledSeries,
): NumberShape | undefined {
  const showsValue = isOn(labels, 'c:showVal')
  const ownFormat = readNumberFormat(childElement(labels, 'c:numFmt'))
  const format = ownFormat ?? (showsValue ? labelled.format : undefined)
  // Percentages don't take the format of the values: without one of their own, they have no decimals.
  return readNumberShape(format) ?? (kind === 'pie' && !showsValue ? undefined : plainNumbers)
}

/** Empty where every point has a label of its own, as some programs write it: then the common one is never shown. */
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
  if (['c:delete', 'c:tx', ...shownParts].some(name => own.has(name))) return label
  return { ...label, children: [...label.children, ...shared.filter(({ name }) => !own.has(name))] }
}

/** Where labels stand that name no place, or one that isn't known. Undefined where the engine chooses: mostly outside. */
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
