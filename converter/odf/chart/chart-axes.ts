import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { makeLine } from '../drawing/paint/line.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { writeFormatCode } from '../sheets/format-code.ts'
import type { ChartCells } from './chart-cells.ts'
import type { ChartPlot } from './chart-plot.ts'
import { makeTextLook } from './chart-text.ts'
import { makeChartTitle } from './chart-title.ts'
import { type AxisEnds, endsAcross } from './ends-across.ts'

/** The ids that axes are written with. */
export const axisIds = { primaryX: 1, primaryY: 2, secondaryX: 3, secondaryY: 4 } as const

type AxisId = (typeof axisIds)[keyof typeof axisIds]

/** The axis that each one crosses. */
const acrossIds: Readonly<Record<AxisId, AxisId>> = {
  [axisIds.primaryX]: axisIds.primaryY,
  [axisIds.primaryY]: axisIds.primaryX,
  [axisIds.secondaryX]: axisIds.secondaryY,
  [axisIds.secondaryY]: axisIds.secondaryX,
}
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
  readonly #plot: ChartPlot
  readonly #styles: OdfStyles
  readonly #cells: ChartCells

  constructor(plot: ChartPlot, cells: ChartCells) {
    this.#plot = plot
    this.#styles = plot.styles
    this.#cells = cells
  }

  /** How the numbers along the first axis are written, if that says so. */
  get categoryFormat(): string | undefined {
    return this.#formatOf(this.#plot.axis('primary-x'))
  }

  write(): XmlElement[] {
    const find = (name: string) => this.#plot.axis(name)
    const isScatter = /scatter|bubble/.test(this.#plot.kind ?? '')
    const acrossName = isScatter ? 'c:valAx' : 'c:catAx'
    const isOfTime = find('primary-x')?.attributes['chartooo:axis-type'] === 'date'
    return [
      this.#makeAxis(isOfTime ? 'c:dateAx' : acrossName, axisIds.primaryX, find('primary-x')),
      this.#makeAxis('c:valAx', axisIds.primaryY, find('primary-y')),
      this.#makeAxis(acrossName, axisIds.secondaryX, find('secondary-x')),
      this.#makeAxis('c:valAx', axisIds.secondaryY, find('secondary-y')),
    ]
  }

  #makeAxis(name: string, id: AxisId, axis: XmlElement | undefined): XmlElement {
    const look = this.#plot.lookOf(axis)
    const get = (key: string) => look.get(`chart:${key}`)
    const title = childElement(axis, 'chart:title')
    const grids = childrenNamed(axis, 'chart:grid')
    const hasBars = this.#plot.kind === 'chart:bar'
    const isMinor = ({ attributes }: XmlElement) => attributes['chart:class'] === 'minor'
    const [grid, minor] = [grids.find(one => !isMinor(one)), grids.find(isMinor)]
    const hasNumbersAcross = id === axisIds.primaryX && name === 'c:valAx'
    const { scaling, step } = makeScale(get, () =>
      hasNumbersAcross ? this.#endsAcross() : undefined,
    )
    return makeElement(name, {}, [
      value('c:axId', id),
      scaling,
      value('c:delete', !axis || get('visible') === 'false' ? 1 : 0),
      // "auto" makes it an axis of time if its categories are dates.
      value('c:auto', axis?.attributes['chartooo:axis-type'] === 'auto' ? 1 : 0),
      // At the top, which is told nowhere else: no series belongs to this axis.
      id === axisIds.secondaryX ? value('c:axPos', 't') : undefined,
      step,
      grid && makeElement('c:majorGridlines', {}, [this.#makeLineLook(grid)]),
      minor && makeElement('c:minorGridlines', {}, [this.#makeLineLook(minor)]),
      ...makeCrossing(id, hasBars && id === axisIds.primaryX ? beginBarsAtZero(get) : get),
      id === axisIds.primaryY
        ? value('c:crossBetween', this.#reachesEnds() ? 'midCat' : 'between')
        : undefined,
      axis && this.#makeLineLook(axis),
      title && makeChartTitle(title, this.#styles, this.#cells),
      this.#makeFormat(axis, look),
      makeTextLook(look, this.#styles),
    ])
  }

  #endsAcross(): AxisEnds | undefined {
    // Bubbles need more room.
    if (this.#plot.kind !== 'chart:scatter') return undefined
    const ranges = this.#plot.series.flatMap(one => {
      const domains = childrenNamed(one, 'chart:domain')
      return domains.at(-1)?.attributes['table:cell-range-address'] ?? []
    })
    return endsAcross([...new Set(ranges)].flatMap(range => this.#cells.numbersOf(range)))
  }

  /** Whether the first and the last category stand at the very ends of their axis. */
  #reachesEnds(): boolean {
    const axis = this.#plot.axis('primary-x')
    const look = this.#plot.lookOf(axis)
    const { kind } = this.#plot
    if (kind === 'chart:area' || look.get('chart:tick-mark-position') === 'at-labels') return true
    // Programs that tell kinds of axes apart begin lines there, unless they say how far from it.
    const tellsKinds = axis?.attributes['chartooo:axis-type'] !== undefined
    return kind === 'chart:line' && tellsKinds && !Number(look.get('loext:major-origin'))
  }

  /** `c:spPr` of an axis or a grid */
  #makeLineLook(part: XmlElement): XmlElement {
    return makeElement('c:spPr', {}, [makeLine(this.#plot.lookOf(part), this.#styles, 'shape')])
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
    // Whole numbers look the same without a format, and others would be rounded.
    return code && code !== '0' && code !== 'General' ? code : undefined
  }
}

type LookReader = (key: string) => string | undefined

/** From where to where an axis goes, and in which steps. `findEnds` is asked where the file says nothing of all that. */
function makeScale(get: LookReader, findEnds: () => AxisEnds | undefined) {
  const isLogarithmic = get('logarithmic') === 'true'
  const isOpen = !isLogarithmic && !['minimum', 'maximum', 'interval-major'].some(get)
  const ends = isOpen ? findEnds() : undefined
  const limit = (element: string, key: string, usual: number | undefined) => {
    const text = get(key) ?? usual
    return text === undefined ? undefined : value(element, text)
  }
  const scaling = makeElement('c:scaling', {}, [
    isLogarithmic ? value('c:logBase', 10) : undefined,
    value('c:orientation', get('reverse-direction') === 'true' ? 'maxMin' : 'minMax'),
    limit('c:min', 'minimum', ends?.min),
    limit('c:max', 'maximum', ends?.max),
  ])
  return { scaling, step: limit('c:majorUnit', 'interval-major', ends?.step) }
}

/**
 * Bars grow from their axis in modern files, but from zero in OpenDocument. So an axis at the far end stays at zero, and
 * only its labels stand there.
 */
function beginBarsAtZero(get: LookReader): LookReader {
  if (get('axis-position') !== 'end') return get
  const moved = new Map([
    ['axis-position', '0'],
    ['axis-label-position', 'outside-end'],
  ])
  return (key: string) => moved.get(key) ?? get(key)
}

/** Where an axis stands, and on which side it has its marks and labels. */
function makeCrossing(id: AxisId, get: LookReader): XmlElement[] {
  const place = get('axis-position')
  const end = place === undefined ? 'autoZero' : axisEnds.get(place)
  const isMarked = (side: string) => get(`tick-marks-major-${side}`) === 'true'
  const labelPlace = labelPlaces.get(get('axis-label-position')) ?? 'nextTo'
  const hasNoMarks = get('tick-marks-major-outer') === 'false' && !isMarked('inner')
  return [
    value('c:majorTickMark', isMarked('inner') ? 'in' : hasNoMarks ? 'none' : 'out'),
    value('c:tickLblPos', get('display-label') === 'false' ? 'none' : labelPlace),
    value('c:crossAx', acrossIds[id]),
    end ? value('c:crosses', end) : value('c:crossesAt', Number(place) || 0),
  ]
}
