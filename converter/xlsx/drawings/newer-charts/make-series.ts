/*
 * Turns described series into usual ones, whose values and labels are references to cells with a
 * copy of the points where the chart has one. Each series finds its data by id, is built, gets
 * missing values from `fill`, and only then is counted into bins if it is a histogram. Formulas
 * are first looked up among the names of the workbook, which are kept for each package for as long
 * as that package lives.
 */
import type { OfficePackage } from '../../../container/office-package.ts'
import { readLabels } from '../../../drawing/chart/category-labels.ts'
import { childValue } from '../../../drawing/chart/child-values.ts'
import { makePoint } from '../../../drawing/chart/make-point.ts'
import { readNumbers } from '../../../drawing/chart/read-cache.ts'
import { readFlag, readInteger } from '../../../drawing/read-values.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import { readWorkbook } from '../../read-workbook.ts'
import { countBins } from './histogram-bins.ts'
import { makeName, makeNames, makeNumbers } from './literals.ts'
import { makeTextLook, renamed } from './text-look.ts'

/**
 * Gives the formula behind a name, or the text itself if no such name is known, so plain
 * references pass through.
 */
type CellsOf = (formula: string) => string

/** The names of each workbook, which are read once for all its charts. */
const hiddenNames = new WeakMap<OfficePackage, ReadonlyMap<string, string>>()

/** The cells of such charts go by names that nobody sees, such as "_xlchart.v1.0". */
function readHiddenNames(file: OfficePackage): CellsOf {
  const formulas = hiddenNames.get(file) ?? readNames(file)
  hiddenNames.set(file, formulas)
  return formula => formulas.get(formula) ?? formula
}

/**
 * Without a readable workbook there are no names, and formulas stay as they are. Of equal names
 * the last one counts.
 */
function readNames(file: OfficePackage): ReadonlyMap<string, string> {
  const workbook = file.readXml(file.mainPart)
  const names = workbook ? readWorkbook(file, workbook).names : []
  return new Map(names.map(({ name, formula }) => [name, formula]))
}

/** `c:ser` for each `cx:series`, whose cells `fill` adds where the chart has no copy of them. */
export function makeAllSeries(
  described: readonly XmlElement[],
  data: XmlElement | undefined,
  file: OfficePackage,
  fill: (chart: XmlElement) => XmlElement,
): XmlElement[] {
  const dataById = new Map(childrenNamed(data, 'cx:data').map(one => [one.attributes.id, one]))
  const cellsOf = readHiddenNames(file)
  // A series without data is left out, so the result can be shorter than `described`, or empty.
  return described.flatMap(one => {
    const own = dataById.get(childValue(one, 'cx:dataId'))
    if (!own) return []
    // Filling must come before the bins: these are counted from the values, and afterwards there
    // is no reference left to fill from.
    const filled = fill(makeSeries(one, own, cellsOf))
    const binning = descendant(one, 'cx:layoutPr', 'cx:binning')
    return binning ? makeBins(filled, binning) : filled
  })
}

function makeSeries(series: XmlElement, data: XmlElement, cellsOf: CellsOf): XmlElement {
  const values = childElement(data, 'cx:numDim')
  const labels = childElement(data, 'cx:strDim')
  const name = descendant(series, 'cx:tx', 'cx:txData')
  const look = childElement(series, 'cx:spPr')
  const shown = childElement(series, 'cx:dataLabels')
  const visible = childElement(shown, 'cx:visibility')?.attributes
  // No index or order is set here: a funnel and a Pareto chart put their own before these
  // children, and a waterfall takes only values, categories and labels from them.
  return makeElement('c:ser', {}, [
    name &&
      makeElement('c:tx', {}, [
        makeReference('c:strRef', name, cellsOf, childElement(name, 'cx:v')),
      ]),
    look && renamed(look, 'c:spPr'),
    ...childrenNamed(series, 'cx:dataPt').map(point => {
      const own = childElement(point, 'cx:spPr')
      return makeElement('c:dPt', {}, [
        value('c:idx', point.attributes.idx ?? 0),
        own && renamed(own, 'c:spPr'),
      ])
    }),
    shown &&
      makeElement('c:dLbls', {}, [
        makeTextLook(shown),
        value('c:showVal', readFlag(visible?.value ?? '1') ? 1 : 0),
        value('c:showCatName', readFlag(visible?.categoryName) ? 1 : 0),
        value('c:showSerName', readFlag(visible?.seriesName) ? 1 : 0),
      ]),
    labels && makeElement('c:cat', {}, [makeReference('c:strRef', labels, cellsOf)]),
    values && makeElement('c:val', {}, [makeReference('c:numRef', values, cellsOf)]),
  ])
}

/** `single` has the one value of a reference that lists no points, such as that of a name. */
function makeReference(
  name: 'c:strRef' | 'c:numRef',
  dimension: XmlElement,
  cellsOf: CellsOf,
  single?: XmlElement,
): XmlElement {
  const formula = childElement(dimension, 'cx:f')
  const level = childElement(dimension, 'cx:lvl')
  // A name has its one text directly in the element, without a level of points, so it becomes
  // point 0. Other points keep their own index, which leaves gaps where cells are empty.
  const points = single
    ? [makePoint(0, ownText(single))]
    : childrenNamed(level, 'cx:pt').map(point =>
        makePoint(readInteger(point.attributes.idx), ownText(point)),
      )
  // "Sheet1!$A$2:$C$6" becomes "Sheet1!$C$2:$C$6", while "Sheet1!$B$1:$F$1" is a single row and
  // stays whole.
  const cells = formula && lastColumn(cellsOf(ownText(formula)))
  // Either part may be absent: a formula without points is left for `fill`, and points without a
  // formula stand for themselves.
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

/** Of labels in several columns only the last has one for each value; the others name groups. */
const lastColumn = (cells: string): string =>
  cells.replace(
    /\$?[A-Z]{1,3}(\$?\d{1,7}):(\$?[A-Z]{1,3})(\$?\d{1,7})$/,
    (all, top, column, bottom) => (top === bottom ? all : `${column}${top}:${column}${bottom}`),
  )

/** A histogram: how many values lie between two ends each. No cells have that. */
function makeBins(series: XmlElement, binning: XmlElement): XmlElement {
  // Empty cells are dropped, or they would be counted as if they had a value.
  const values = readNumbers(childElement(series, 'c:val')).filter(value => value !== null)
  const bins = countBins(values, binning)
  const [name] = readLabels(childElement(series, 'c:tx'))
  // Looks of single points go as well, since their indices count values and not bins. Fill, labels
  // and the rest of the series stay.
  const replaced = new Set(['c:tx', 'c:cat', 'c:val', 'c:dPt'])
  // The values 1, 2, 2, 3, 5, 8, 9 and 10 with a bin size of 3 become three columns, "[1, 4]",
  // "(4, 7]" and "(7, 10]", with heights of 4, 1 and 3.
  return makeElement('c:ser', {}, [
    name ? makeName(name) : undefined,
    ...elements(series).filter(child => !replaced.has(child.name)),
    makeNames(bins.map(bin => bin.name)),
    makeNumbers(bins.map(({ count }) => count)),
  ])
}
