/*
 * Turns the newer `cx:` description of a chart into an ordinary bar chart, so that code which
 * knows only `c:` elements can draw it. Each series is joined with its data by id, written as a
 * `c:ser` and handed to `fill` for missing values. Only then are histograms counted into bins and
 * waterfalls split into stacks, as both work on the numbers in the cache. Axes, titles and legend
 * are carried over around the result. `findNewerChart` stands apart: it finds the link to such a
 * chart in a drawing.
 */
import type { OfficePackage } from '../../container/office-package.ts'
import { childValue } from '../../drawing/chart/child-values.ts'
import { readLabels, readNumbers } from '../../drawing/chart/read-cache.ts'
import { readFlag, readInteger } from '../../drawing/read-values.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { readWorkbook } from '../read-workbook.ts'
import { countBins } from './histogram-bins.ts'

/**
 * Makes the usual `c:chartSpace` of `cx:chartSpace`, in which newer programs describe waterfalls, funnels,
 * histograms and the like: those of which nothing else is known are columns of the same data.
 * `fill` adds the values of cells where they are missing.
 */
export function makePlainChart(
  space: XmlElement,
  file: OfficePackage,
  fill: (chart: XmlElement) => XmlElement,
): XmlElement | undefined {
  const chart = childElement(space, 'cx:chart')
  const plot = childElement(chart, 'cx:plotArea')
  const described = childrenNamed(childElement(plot, 'cx:plotAreaRegion'), 'cx:series')
  const series = makeAllSeries(described, childElement(space, 'cx:chartData'), file, fill)
  const [first] = described
  // Also undefined when series are described but none of them has data.
  if (!chart || !first || !series.length) return undefined

  // The first series decides the layout of the whole chart. If `makeSteps` gives up, the waterfall
  // is drawn as plain clustered columns of its series.
  const kind = first.attributes.layoutId
  const steps = kind === 'waterfall' ? makeSteps(first, series[0]!) : undefined
  const isLying = kind === 'funnel'
  const isHistogram = described.some(one => descendant(one, 'cx:layoutPr', 'cx:binning'))
  // The axes are told apart by their order alone: the first is for categories, the second for
  // values.
  const [across, up] = childrenNamed(plot, 'cx:axis')
  const legend = childElement(chart, 'cx:legend')
  const ground = childElement(space, 'cx:spPr')
  // Stacks need an overlap of 100 to stand on one another instead of side by side, and the columns
  // of a histogram touch because their gap is 0. A funnel lies on its side with its category axis
  // reversed, which puts the first bar on top. For waterfalls the first legend entry is deleted,
  // as it belongs to the invisible series below the steps.
  return makeElement('c:chartSpace', {}, [
    makeElement('c:chart', {}, [
      makeTitle(childElement(chart, 'cx:title')),
      value('c:autoTitleDeleted', childElement(chart, 'cx:title') ? 0 : 1),
      makeElement('c:plotArea', {}, [
        makeElement('c:barChart', {}, [
          value('c:barDir', isLying ? 'bar' : 'col'),
          value('c:grouping', steps ? 'stacked' : 'clustered'),
          ...(steps ?? series),
          value('c:gapWidth', isHistogram ? 0 : isLying ? 10 : 50),
          value('c:overlap', steps ? 100 : 0),
          value('c:axId', 1),
          value('c:axId', 2),
        ]),
        makeAxis('c:catAx', across, { id: 1, crossed: 2, isReversed: isLying }),
        makeAxis('c:valAx', up, { id: 2, crossed: 1, isReversed: false }),
      ]),
      legend &&
        makeElement('c:legend', {}, [
          value('c:legendPos', legend.attributes.pos ?? 'r'),
          steps && makeElement('c:legendEntry', {}, [value('c:idx', 0), value('c:delete', 1)]),
        ]),
      value('c:plotVisOnly', 1),
    ]),
    ground && renamed(ground, 'c:spPr'),
  ])
}

/**
 * Makes a shallow copy under another name. The original stays unchanged, and the children keep
 * their own names.
 */
const renamed = (element: XmlElement, name: string): XmlElement => ({ ...element, name })

type CellsOf = (formula: string) => string

/** The cells of such charts go by names that nobody sees, such as "_xlchart.v1.0". */
function readHiddenNames(file: OfficePackage): CellsOf {
  const workbook = file.readXml(file.mainPart)
  const names = workbook ? readWorkbook(file, workbook).names : []
  const formulas = new Map(names.map(({ name, formula }) => [name, formula]))
  // What isn't a known name is taken for a reference itself and returned unchanged.
  return formula => formulas.get(formula) ?? formula
}

function makeAllSeries(
  described: readonly XmlElement[],
  data: XmlElement | undefined,
  file: OfficePackage,
  fill: (chart: XmlElement) => XmlElement,
): XmlElement[] {
  // Should an id occur twice, the later data wins.
  const dataById = new Map(childrenNamed(data, 'cx:data').map(one => [one.attributes.id, one]))
  const cellsOf = readHiddenNames(file)
  return described.flatMap(one => {
    const own = dataById.get(childValue(one, 'cx:dataId'))
    if (!own) return []
    // Cell values must be filled in before binning, since `makeBins` counts only the numbers that
    // the series holds by then and writes them out as literals.
    const filled = fill(makeSeries(one, own, cellsOf))
    const binning = descendant(one, 'cx:layoutPr', 'cx:binning')
    return binning ? makeBins(filled, binning) : filled
  })
}

function makeSeries(series: XmlElement, data: XmlElement, cellsOf: CellsOf): XmlElement {
  const sizes = childrenNamed(data, 'cx:numDim')
  // Numbers of type `colorStr` are taken as values only if the series has no others.
  const values = sizes.find(({ attributes }) => attributes.type !== 'colorStr') ?? sizes[0]
  const labels = childElement(data, 'cx:strDim')
  const name = descendant(series, 'cx:tx', 'cx:txData')
  const look = childElement(series, 'cx:spPr')
  const shown = childElement(series, 'cx:dataLabels')
  // Without a stated visibility the labels still show values, because the flag for these defaults
  // to '1' below.
  const visible = childElement(shown, 'cx:visibility')?.attributes
  return makeElement('c:ser', {}, [
    name &&
      makeElement('c:tx', {}, [
        makeReference('c:strRef', name, cellsOf, childElement(name, 'cx:v')),
      ]),
    look && renamed(look, 'c:spPr'),
    ...childrenNamed(series, 'cx:dataPt').map(({ attributes, children }) =>
      makeElement('c:dPt', {}, [
        value('c:idx', attributes.idx ?? 0),
        ...children.map(child => (typeof child === 'string' ? child : renamed(child, 'c:spPr'))),
      ]),
    ),
    shown &&
      makeElement('c:dLbls', {}, [
        value('c:showVal', readFlag(visible?.value ?? '1') ? 1 : 0),
        value('c:showCatName', readFlag(visible?.categoryName) ? 1 : 0),
        value('c:showSerName', readFlag(visible?.seriesName) ? 1 : 0),
      ]),
    labels && makeElement('c:cat', {}, [makeReference('c:strRef', labels, cellsOf)]),
    values && makeElement('c:val', {}, [makeReference('c:numRef', values, cellsOf)]),
  ])
}

/** `single` is a value that stands for itself. */
function makeReference(
  name: 'c:strRef' | 'c:numRef',
  dimension: XmlElement,
  cellsOf: CellsOf,
  single?: XmlElement,
): XmlElement {
  const formula = childElement(dimension, 'cx:f')
  const level = childElement(dimension, 'cx:lvl')
  // Only the first level is read. A single value becomes one point at index 0, and the level's
  // points keep their stored indexes, so gaps between them survive.
  const points = single
    ? [makePoint(0, ownText(single))]
    : childrenNamed(level, 'cx:pt').map(point =>
        makePoint(readInteger(point.attributes.idx), ownText(point)),
      )
  // The hidden name has to be resolved first, as the columns can only be narrowed in a real
  // reference: Sheet1!$A$2:$B$9 becomes Sheet1!$B$2:$B$9. A range within one row stays whole.
  const cells = formula && lastColumn(cellsOf(ownText(formula)))
  // Without points the cache is left out altogether. An empty one with a count above zero would
  // pass for filled in `fillCaches`, and the cells would not be read.
  return makeElement(name, {}, [
    cells ? makeElement('c:f', {}, [cells]) : undefined,
    points.length
      ? makeElement(name === 'c:strRef' ? 'c:strCache' : 'c:numCache', {}, [
          value('c:ptCount', level?.attributes.ptCount ?? points.length),
          ...points,
        ])
      : undefined,
  ])
}

const makePoint = (idx: number, text: string) =>
  makeElement('c:pt', { idx }, [makeElement('c:v', {}, [text])])

/** Of labels in several columns the last has those of single values. */
const lastColumn = (cells: string): string =>
  cells.replace(
    /\$?[A-Z]{1,3}(\$?\d{1,7}):(\$?[A-Z]{1,3})(\$?\d{1,7})$/,
    (all, top, column, bottom) => (top === bottom ? all : `${column}${top}:${column}${bottom}`),
  )

/** A histogram: how many values lie between two ends each. No cells have that. */
function makeBins(series: XmlElement, binning: XmlElement): XmlElement {
  // Empty cells are dropped rather than counted as zeros, which would swell a bin.
  const values = readNumbers(childElement(series, 'c:val')).filter(value => value !== null)
  const bins = countBins(values, binning)
  const [name] = readLabels(childElement(series, 'c:tx'))
  // These are replaced or dropped. The looks of single points go too, because their indexes refer
  // to the former values and not to bins.
  const own = new Set(['c:tx', 'c:cat', 'c:val', 'c:dPt'])
  return makeElement('c:ser', {}, [
    name ? makeElement('c:tx', {}, [makeElement('c:v', {}, [name])]) : undefined,
    ...elements(series).filter(child => !own.has(child.name)),
    makeElement('c:cat', {}, [
      makeElement(
        'c:strLit',
        {},
        bins.map((bin, at) => makePoint(at, bin.name)),
      ),
    ]),
    makeElement('c:val', {}, [
      makeElement(
        'c:numLit',
        {},
        bins.map(({ count }, at) => makePoint(at, String(count))),
      ),
    ]),
  ])
}

/** A column of a waterfall, which begins where the one before it ends. */
interface Step {
  /**
   * Index of the value in the series, which also places its point in each stack.
   */
  readonly at: number
  /**
   * Signed, so negative for a fall. For a total it is the full height from zero.
   */
  readonly change: number
  /**
   * The lower end, whichever way the step goes: a fall of 4 from 10 has its bottom at 6.
   */
  readonly bottom: number
  /** It begins at zero. */
  readonly isTotal: boolean
}

function readSteps(described: XmlElement, cells: XmlElement | undefined): Step[] {
  const totals = new Set(
    childrenNamed(descendant(described, 'cx:layoutPr', 'cx:subtotals'), 'cx:idx').map(one =>
      readInteger(one.attributes.val),
    ),
  )
  // The running level. The values 10, -4 and 6, the last one a total, end at 10, 6 and 6 with
  // bottoms at 0, 6 and 0. A total starts from zero and sets the level for what follows.
  let height = 0
  return readNumbers(cells).map((number, at) => {
    // A missing value leaves the level as it was but still yields a step, so the indexes stay in
    // line with the labels.
    const change = number ?? 0
    const start = totals.has(at) ? 0 : height
    height = start + change
    return { at, change, bottom: Math.min(start, height), isTotal: totals.has(at) }
  })
}

/** A waterfall, as stacks on what can't be seen. Undefined where it goes below zero. */
function makeSteps(described: XmlElement, series: XmlElement): XmlElement[] | undefined {
  const cells = childElement(series, 'c:val')
  const steps = readSteps(described, cells)
  // The invisible base can only lift a column above zero, so one step that dips below it rules out
  // the whole stack.
  if (steps.some(({ bottom }) => bottom < 0)) return undefined
  // All stacks share these labels. A missing one becomes empty text, which keeps the later ones at
  // their index.
  const labels = makeElement('c:cat', {}, [
    makeElement(
      'c:strLit',
      {},
      readLabels(childElement(series, 'c:cat')).map((label, at) => makePoint(at, label ?? '')),
    ),
  ])
  // The reference is kept for each stack, but the caches below hold computed heights instead of
  // cell values. Filling them from the cells again would undo the split.
  const formula = descendant(cells, 'c:numRef', 'c:f')
  const shown = childElement(series, 'c:dLbls')
  // Order 0 is the base: it has no fill and gets no data labels. Order 2 holds the falls, whose
  // labels need a minus sign.
  const make = (order: number, name: string, heightOf: (step: Step) => number) =>
    makeElement('c:ser', {}, [
      // The colours of the others begin with the first.
      value('c:idx', Math.max(0, order - 1)),
      value('c:order', order),
      makeElement('c:tx', {}, [makeElement('c:v', {}, [name])]),
      order === 0 ? makeElement('c:spPr', {}, [makeElement('a:noFill')]) : undefined,
      order > 0 && shown ? withSign(shown, order === 2) : undefined,
      labels,
      makeElement('c:val', {}, [
        makeElement('c:numRef', {}, [
          formula,
          makeElement('c:numCache', {}, [
            value('c:ptCount', steps.length),
            ...steps.flatMap(step => {
              // A height of zero adds no point, while the count still covers all steps.
              const size = heightOf(step)
              return size ? makePoint(step.at, String(size)) : []
            }),
          ]),
        ]),
      ]),
    ])
  const isUsed = steps.some(({ isTotal }) => isTotal)
  // Of 10, -4 and a total of 6, the base holds 6 at index 1, the increase 10 at index 0, the
  // decrease 4 at index 1 and the total 6 at index 2. A step thus appears in one visible stack at
  // most.
  return [
    make(0, '', ({ bottom }) => bottom),
    make(1, 'Increase', ({ change, isTotal }) => (isTotal ? 0 : Math.max(0, change))),
    make(2, 'Decrease', ({ change, isTotal }) => (isTotal ? 0 : Math.max(0, -change))),
    ...(isUsed ? [make(3, 'Total', ({ change, isTotal }) => (isTotal ? change : 0))] : []),
  ]
}

/** What falls is drawn upwards. */
const withSign = (labels: XmlElement, isFalling: boolean): XmlElement =>
  isFalling
    ? {
        ...labels,
        children: [
          makeElement('c:numFmt', { formatCode: '-#,##0.##', sourceLinked: 0 }),
          ...labels.children,
        ],
      }
    : labels

function makeTitle(title: XmlElement | undefined): XmlElement | undefined {
  // No title at all differs from one without words: the latter still yields a `c:title`, only
  // without text of its own. Formatted text is preferred to plain.
  if (!title) return undefined
  const rich = descendant(title, 'cx:tx', 'cx:rich')
  const text = descendant(title, 'cx:tx', 'cx:txData', 'cx:v')
  const words =
    text &&
    makeElement('a:p', {}, [makeElement('a:r', {}, [makeElement('a:t', {}, [ownText(text)])])])
  const body = rich ? renamed(rich, 'c:rich') : words && makeElement('c:rich', {}, [words])
  return makeElement('c:title', {}, [body && makeElement('c:tx', {}, [body])])
}

function makeAxis(
  name: string,
  axis: XmlElement | undefined,
  place: { readonly id: number; readonly crossed: number; readonly isReversed: boolean },
): XmlElement {
  // An axis that isn't described is written all the same but marked as deleted, since the bar
  // chart and the other axis refer to its id.
  const isHidden = !axis || readFlag(axis.attributes.hidden)
  // An end set to 'auto' is left out below. An end of '0' is kept, as it is text and not an empty
  // value.
  const scale = childElement(axis, 'cx:valScaling')?.attributes
  const format = childElement(axis, 'cx:numFmt')
  const hasLines = childElement(axis, 'cx:majorGridlines') !== undefined
  return makeElement(name, {}, [
    value('c:axId', place.id),
    makeElement('c:scaling', {}, [
      value('c:orientation', place.isReversed ? 'maxMin' : 'minMax'),
      ...(['max', 'min'] as const).map(end =>
        scale?.[end] && scale[end] !== 'auto' ? value(`c:${end}`, scale[end]) : undefined,
      ),
    ]),
    value('c:delete', isHidden ? 1 : 0),
    hasLines ? makeElement('c:majorGridlines') : undefined,
    makeTitle(childElement(axis, 'cx:title')),
    format && renamed(format, 'c:numFmt'),
    value('c:majorTickMark', 'none'),
    value('c:crossAx', place.crossed),
  ])
}

/** The chart that a drawing shows in newer programs, and which others replace by words. */
export function findNewerChart(content: XmlElement): string | undefined {
  // Looks only at the first choice and the first element in it. The result is the id of a
  // relationship, which the caller has to resolve, and undefined for any other content.
  const [choice] = content.name === 'mc:AlternateContent' ? elements(content) : []
  const [frame] = choice ? elements(choice) : []
  const reference = descendant(frame, 'a:graphic', 'a:graphicData', 'cx:chart')
  return reference?.attributes['r:id']
}
