import { writeNumber } from '#office/drawing/chart/number-shape.ts'
import { childElement, descendant, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger } from '../read-values.ts'
import type { LabelTextJson } from './chart-json.ts'
import { childValue, extensionsOf, isOn } from './child-values.ts'
import { listFields, nameCategory, readWords } from './label-words.ts'
import type { LabelledSeries } from './labelled-series.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'
import type { PlotGroup } from './plot-group.ts'
import { readPoints } from './read-cache.ts'

/** what stands between the parts of a label where the file names nothing */
export const labelSeparator = ', '

/** The labels of a series as the file has them. */
export interface LabelElements {
  readonly common: XmlElement | undefined
  readonly single: readonly XmlElement[]
  /** texts from cells, by point */
  readonly ranged: readonly (string | null)[]
}

/** What a label may show of its point, beside the size of a bubble */
export const shownParts = ['c:showVal', 'c:showCatName', 'c:showSerName', 'c:showPercent'] as const

/** What the engine writes at slices by itself */
const sliceParts = ['c:showVal', 'c:showCatName', 'c:showPercent'] as const

export const showsAnything = (label: XmlElement, { sizes }: LabelledSeries) =>
  !isOn(label, 'c:delete') &&
  (hasWords(label) ||
    showsRange(label) ||
    shownParts.some(part => isOn(label, part)) ||
    (sizes.length > 0 && isOn(label, 'c:showBubbleSize')))

const hasWords = (label: XmlElement) => childElement(label, 'c:tx') !== undefined

/** Whether texts from cells stand in the labels. */
const showsRange = (label: XmlElement) =>
  extensionsOf(label).some(extension => isOn(extension, 'c15:showDataLabelsRange'))

/** The texts from cells, by point. */
export function readLabelRange(series: XmlElement): (string | null)[] {
  const extensions = extensionsOf(series)
  const range = extensions.flatMap(
    extension => descendant(extension, 'c15:datalabelsRange', 'c15:dlblRangeCache') ?? [],
  )
  return range[0] ? readPoints(range[0], text => text) : []
}

/** The text for each point, null where the engine is to write the value that it draws. Undefined where all are null. */
export function readTexts(
  { common, single, ranged }: LabelElements,
  group: PlotGroup,
  labelled: LabelledSeries,
): LabelTextJson[] | undefined {
  const { values } = labelled
  const whole = values.reduce<number>((sum, one) => sum + Math.abs(one ?? 0), 0)
  const own = new Map(single.map(label => [readInteger(childValue(label, 'c:idx')), label]))
  const texts = values.map((_, at): LabelTextJson => {
    const label = own.get(at) ?? common
    if (!label || !showsAnything(label, labelled)) return ''
    const cell = ranged[at] ?? ''
    const words = readWords(label, () => listFields(labelled, at, { cell, whole }))
    return words ?? writeParts(label, at, cell, group, labelled)
  })
  return texts.some(text => text !== null) ? texts : undefined
}

/** What a label without words of its own tells of the point `at`. `cell` is the text that a cell has for it. */
function writeParts(
  label: XmlElement,
  at: number,
  cell: string,
  group: PlotGroup,
  { name, categories, values, ownFormats, sizes }: LabelledSeries,
): LabelTextJson {
  const isPie = group.kind === 'pie'
  const separator = readSeparator(label, labelSeparator)
  const before = [
    showsRange(label) && cell,
    isOn(label, 'c:showSerName') && name,
    // The engine writes the names and shares of slices itself.
    !isPie && isOn(label, 'c:showCatName') && nameCategory(categories, at),
    isOn(label, 'c:showBubbleSize') && writeNumber(sizes[at], plainNumbers),
  ]
    .filter(Boolean)
    .join(separator)
  const isValueNext = isPie ? sliceParts.some(part => isOn(label, part)) : isOn(label, 'c:showVal')
  if (!isValueNext) return before

  const value = values[at] ?? null
  const ownFormat = childElement(label, 'c:numFmt') ? null : ownFormats?.[at]
  const isValueAlone = !isPie || (!isOn(label, 'c:showCatName') && !isOn(label, 'c:showPercent'))
  if (ownFormat && isValueAlone && value !== null) {
    const text = writeNumber(value, readNumberShape(ownFormat) ?? plainNumbers)
    return before ? before + separator + text : (text ?? null)
  }
  // The engine would write what it draws: the percentage of a share, and the x of a point among horizontal bars. Labels
  // tell the value of the one and the y of the other.
  const written = group.stacking === 'shares' || group.isTurned ? value : null
  return before ? [before + separator, written] : written
}

export function readSeparator(label: XmlElement, usual: string): string {
  const separator = childElement(label, 'c:separator')
  return separator ? ownText(separator) : usual
}
