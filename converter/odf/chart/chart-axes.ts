import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { makeLine } from '../drawing/paint/line.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { writeFormatCode } from '../sheets/format-code.ts'
import type { ChartCells } from './chart-cells.ts'
import { chartLook } from './chart-look.ts'
import { makeTextLook } from './chart-text.ts'
import { makeChartTitle } from './chart-title.ts'
import { type AxisEnds, endsAcross } from './ends-across.ts'

/** The axis that each one crosses, by the ids that they are written with. */
const acrossIds: ReadonlyMap<number, number> = new Map([
  [1, 2],
  [2, 1],
  [3, 4],
  [4, 3],
])
const axisEnds: ReadonlyMap<string, string> = new Map([
  ['start', 'min'],
  ['end', 'max'],
])
const labelPlaces: ReadonlyMap<string | undefined, string> = new Map([
  ['outside-start', 'low'],
  ['outside-minimum', 'low'],
  ['outside-end', 'high'],
  ['outside-maximum', 'high'],
])

/** Writes the axes of a chart, with their grids and titles. */
export class ChartAxes {
  readonly #kind: string | undefined
  readonly #plot: XmlElement | undefined
  readonly #styles: OdfStyles
  readonly #cells: ChartCells

  constructor(chart: XmlElement, styles: OdfStyles, cells: ChartCells) {
    this.#kind = chart.attributes['chart:class']
    this.#plot = childElement(chart, 'chart:plot-area')
    this.#styles = styles
    this.#cells = cells
  }

  /** How the numbers along the first axis are written, if that says so. */
  get categoryFormat(): string | undefined {
    return this.#formatOf(this.#axisAcross())
  }

  write(): XmlElement[] {
    const axes = childrenNamed(this.#plot, 'chart:axis')
    // Some programs write "secondary-X".
    const find = (name: string) =>
      axes.find(({ attributes }) => attributes['chart:name']?.toLowerCase() === name)
    const isScatter = /scatter|bubble/.test(this.#kind ?? '')
    const acrossName = isScatter ? 'c:valAx' : 'c:catAx'
    const isOfTime = find('primary-x')?.attributes['chartooo:axis-type'] === 'date'
    return [
      this.#makeAxis(isOfTime ? 'c:dateAx' : acrossName, 1, find('primary-x')),
      this.#makeAxis('c:valAx', 2, find('primary-y')),
      this.#makeAxis(acrossName, 3, find('secondary-x')),
      this.#makeAxis('c:valAx', 4, find('secondary-y')),
    ]
  }

  #makeAxis(name: string, id: number, axis: XmlElement | undefined): XmlElement {
    const look = chartLook(axis, this.#styles)
    const get = (key: string) => look.get(`chart:${key}`)
    const title = childElement(axis, 'chart:title')
    const grids = childrenNamed(axis, 'chart:grid')
    const isLogarithmic = get('logarithmic') === 'true'
    const isMinor = ({ attributes }: XmlElement) => attributes['chart:class'] === 'minor'
    const [grid, minor] = [grids.find(one => !isMinor(one)), grids.find(isMinor)]
    const isOpen = !['minimum', 'maximum', 'interval-major'].some(get) && !isLogarithmic
    const ends = isOpen && id === 1 && name === 'c:valAx' ? this.#endsAcross() : undefined
    const limit = (element: string, key: string, usual?: number) => {
      const text = get(key) ?? usual
      return text === undefined ? undefined : value(element, text)
    }
    return makeElement(name, {}, [
      value('c:axId', id),
      makeElement('c:scaling', {}, [
        isLogarithmic ? value('c:logBase', 10) : undefined,
        value('c:orientation', get('reverse-direction') === 'true' ? 'maxMin' : 'minMax'),
        limit('c:min', 'minimum', ends?.min),
        limit('c:max', 'maximum', ends?.max),
      ]),
      value('c:delete', !axis || get('visible') === 'false' ? 1 : 0),
      // Of dates, it becomes one of time by itself.
      value('c:auto', axis?.attributes['chartooo:axis-type'] === 'auto' ? 1 : 0),
      // It stands there, though no series goes by it.
      id === 3 ? value('c:axPos', 't') : undefined,
      limit('c:majorUnit', 'interval-major', ends?.step),
      grid && makeElement('c:majorGridlines', {}, [this.#makeGridLook(grid)]),
      minor && makeElement('c:minorGridlines', {}, [this.#makeGridLook(minor)]),
      ...makeCrossing(id, id === 1 && this.#kind === 'chart:bar' ? beginBarsAtZero(get) : get),
      id === 2 ? value('c:crossBetween', this.#reachesEnds() ? 'midCat' : 'between') : undefined,
      axis && this.#makeGridLook(axis),
      title && makeChartTitle(title, this.#styles, this.#cells),
      this.#makeFormat(axis, look),
      makeTextLook(look, this.#styles),
    ])
  }

  #endsAcross(): AxisEnds | undefined {
    // Bubbles need more room.
    if (this.#kind !== 'chart:scatter') return undefined
    const series = childrenNamed(this.#plot, 'chart:series').slice(0, mostSeries)
    const ranges = series.flatMap(one => {
      const domains = childrenNamed(one, 'chart:domain')
      return domains.at(-1)?.attributes['table:cell-range-address'] ?? []
    })
    return endsAcross([...new Set(ranges)].flatMap(range => this.#cells.numbersOf(range)))
  }

  /** Whether the first and the last category stand at the very ends of their axis. */
  #reachesEnds(): boolean {
    const axis = this.#axisAcross()
    const look = chartLook(axis, this.#styles)
    if (this.#kind === 'chart:area' || look.get('chart:tick-mark-position') === 'at-labels')
      return true
    // Programs that tell kinds of axes apart begin lines there, unless they say how far from it.
    const tellsKinds = axis?.attributes['chartooo:axis-type'] !== undefined
    return this.#kind === 'chart:line' && tellsKinds && !Number(look.get('loext:major-origin'))
  }

  #axisAcross(): XmlElement | undefined {
    const isAcross = ({ attributes }: XmlElement) => attributes['chart:name'] === 'primary-x'
    return childrenNamed(this.#plot, 'chart:axis').find(isAcross)
  }

  #makeGridLook(grid: XmlElement): XmlElement {
    return makeElement('c:spPr', {}, [makeLine(chartLook(grid, this.#styles), this.#styles, true)])
  }

  #makeFormat(axis: XmlElement | undefined, look: Properties): XmlElement {
    const isLinked = look.get('chart:link-data-style-to-source') === 'true'
    return makeElement('c:numFmt', {
      formatCode: this.#formatOf(axis) ?? 'General',
      sourceLinked: isLinked ? 1 : 0,
    })
  }

  #formatOf(axis: XmlElement | undefined): string | undefined {
    const style = axis?.attributes['chart:style-name']
    const format = this.#styles.attributeOf('chart', style, 'style:data-style-name')
    const code = writeFormatCode(format, this.#styles)
    return code && code !== '0' && code !== 'General' ? code : undefined
  }
}

/** In modern files, bars grow from their axis, here from zero. So only the labels of one at the far end stand there. */
function beginBarsAtZero(get: (key: string) => string | undefined) {
  if (get('axis-position') !== 'end') return get
  const moved = new Map([
    ['axis-position', '0'],
    ['axis-label-position', 'outside-end'],
  ])
  return (key: string) => moved.get(key) ?? get(key)
}

/** Where an axis stands, and on which side it has its marks and labels. */
function makeCrossing(id: number, get: (key: string) => string | undefined): XmlElement[] {
  const place = get('axis-position')
  const end = place === undefined ? 'autoZero' : axisEnds.get(place)
  const isMarked = (side: string) => get(`tick-marks-major-${side}`) === 'true'
  const labelPlace = labelPlaces.get(get('axis-label-position')) ?? 'nextTo'
  const hasNoMarks = get('tick-marks-major-outer') === 'false' && !isMarked('inner')
  return [
    value('c:majorTickMark', isMarked('inner') ? 'in' : hasNoMarks ? 'none' : 'out'),
    value('c:tickLblPos', get('display-label') === 'false' ? 'none' : labelPlace),
    value('c:crossAx', acrossIds.get(id) ?? 0),
    end ? value('c:crosses', end) : value('c:crossesAt', Number(place) || 0),
  ]
}
