import { clamp } from 'es-toolkit'
import { colorOr, parseHexColor } from '../colors.ts'
import type { ValueTableConfig } from '../config/value-table.ts'
import { DEFAULT } from '../config/vocabulary.ts'
import type { ChartFrame } from './frame.ts'
import type { SeriesOptions } from './library-options.ts'
import { getWidest } from './measure-lines.ts'
import { type TextOptions, toTextOptions } from './text-options.ts'
import { cellPadding, lineHeight, rowGap, TableHeads } from './value-table-heads.ts'

/** What the table has of one series. */
export interface ValueRow {
  readonly name: string
  readonly values: readonly string[]
  readonly color: string
  readonly isLine: boolean
}

/** A table with more can't be read. */
export const mostCells = 400

// In sizes of the text.
const keyWidth = 1.6
/** The key of a series is a square, that of a line a piece of it. */
const squareKey = 0.6
const lineKeyWidth = 1.2

/** px */
const lineKeyHeight = 2
/** Of a column's width, that numbers may take. */
const mostNumberShare = 0.95
/** Of the chart's width, that the names of the series may take. */
const mostNamesShare = 0.3
/** Of the chart's height: tables with more rows are written smaller. */
const mostHeightShare = 0.7
/** px of letters that can still be read from close by */
const leastLetters = 4
/** Numbers that are wider than their column are written smaller, down to this share of their size. */
const leastShrinking = 0.6

/** px, from the left and the top */
interface Rectangle {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** px */
interface TableMeasures {
  /** where the names of the series begin */
  readonly left: number
  /** the height of the names above the columns */
  readonly head: number
  /** the width of a column */
  readonly column: number
  /** where the last row ends */
  readonly bottom: number
}

/** The values of a chart, below its plot area: a column below each category, a row for each series. */
export class ValueTable {
  readonly #look: ValueTableConfig
  readonly #categories: readonly string[]
  readonly #rows: readonly ValueRow[]
  readonly #style: TextOptions
  readonly #heads: TableHeads

  constructor(
    look: ValueTableConfig,
    categories: readonly string[],
    rows: readonly ValueRow[],
    { height }: ChartFrame,
  ) {
    this.#look = look
    this.#categories = categories
    this.#rows = rows
    const style = toTextOptions(look.ensureTextStyle())
    const mostRowHeight = (height * mostHeightShare) / (rows.length + 1)
    const fontSize = Math.min(style.fontSize, mostRowHeight / (lineHeight + rowGap))
    this.#style = { ...style, fontSize }
    this.#heads = new TableHeads(categories, this.#style, height)
  }

  /** Each column has room for two digits at least. */
  canBeRead({ width, bound }: ChartFrame): boolean {
    const { fontSize } = this.#style
    const room = width - bound.left - bound.right - this.getNamesWidth(width)
    return fontSize >= leastLetters && room >= this.#categories.length * fontSize
  }

  /** px that the names of the series take beside the plot area */
  getNamesWidth(chartWidth: number): number {
    const names = this.#rows.map(({ name }) => name)
    const longest = getWidest(names, this.#style)
    const around = 2 * cellPadding + (this.#look.getHasKeys() ? keyWidth : 0)
    return Math.min(longest + around * this.#style.fontSize, mostNamesShare * chartWidth)
  }

  /** px; `column` is the width of each */
  getHeight(column: number): number {
    return this.#heads.over(column).height + this.#rows.length * this.#rowHeight
  }

  /** The library tells where the plot area is only while it draws, and its types don't know of that place. */
  toSeries(chartWidth: number): SeriesOptions {
    const namesWidth = this.getNamesWidth(chartWidth)
    return {
      type: 'custom',
      // A single item: the library asks `renderItem` once for each.
      data: [[0, null]],
      silent: true,
      renderItem: params => {
        const plot = params.coordSys as unknown as Rectangle
        return { type: 'group', children: this.#draw(plot, namesWidth) }
      },
    }
  }

  get #rowHeight(): number {
    return (lineHeight + rowGap) * this.#style.fontSize
  }

  #draw(plot: Rectangle, namesWidth: number) {
    const column = plot.width / Math.max(1, this.#categories.length)
    const top = plot.y + plot.height
    const { height: head, isUpright, texts } = this.#heads.over(column)
    const left = plot.x - namesWidth
    const middleOf = (at: number) => plot.x + (at + 0.5) * column
    const heads = texts.map((text, at) => {
      const [x, y] = [middleOf(at), top + head / 2]
      if (!isUpright) return this.#write(text, { x, y, width: column })
      return { ...this.#write(text, { x: 0, y: 0, width: head }), x, y, rotation: Math.PI / 2 }
    })
    const rows = this.#rows.flatMap(({ name, values, color, isLine }, index) => {
      const y = top + head + (index + 0.5) * this.#rowHeight
      const widest = Math.max(1, getWidest(values, this.#style))
      const scale = clamp((mostNumberShare * column) / widest, leastShrinking, 1)
      return [
        ...this.#drawName({ name, color, isLine }, { x: left, y, width: namesWidth }),
        ...values.map((value, at) =>
          this.#write(value, { x: middleOf(at), y, width: column }, scale),
        ),
      ]
    })
    const bottom = top + head + this.#rows.length * this.#rowHeight
    return [...this.#drawLines(plot, { left, head, column, bottom }), ...heads, ...rows]
  }

  #drawName(
    { name, color, isLine }: Omit<ValueRow, 'values'>,
    { x, y, width }: Omit<Rectangle, 'height'>,
  ) {
    const { fontSize } = this.#style
    const start = x + cellPadding * fontSize
    if (!this.#look.getHasKeys()) {
      return [this.#write(name, { x: x + width / 2, y, width: width - cellPadding * fontSize })]
    }
    const height = isLine ? lineKeyHeight : squareKey * fontSize
    const key = {
      x: start,
      y: y - height / 2,
      width: (isLine ? lineKeyWidth : squareKey) * fontSize,
      height,
    }
    const room = width - (keyWidth + cellPadding) * fontSize
    // A name that fills its room ends half a padding before the columns.
    const middle = start + keyWidth * fontSize + room / 2 - (cellPadding * fontSize) / 2
    return [
      { type: 'rect' as const, shape: key, style: { fill: parseHexColor(color) } },
      this.#write(name, { x: middle, y, width: room }),
    ]
  }

  /** `x` and `y` are the middle. */
  #write(text: string, { x, y, width }: Omit<Rectangle, 'height'>, scale = 1) {
    const { fontStyle, fontWeight, fontFamily, fontSize, color } = this.#style
    const size = fontSize * scale
    return {
      type: 'text' as const,
      style: {
        text,
        x,
        y,
        width,
        fill: color,
        font: `${fontStyle} ${fontWeight} ${size}px ${fontFamily}`,
        lineHeight: lineHeight * size,
        align: 'center' as const,
        verticalAlign: 'middle' as const,
        overflow: 'truncate' as const,
      },
    }
  }

  #drawLines(plot: Rectangle, { left, head, column, bottom }: TableMeasures) {
    const look = this.#look
    const top = plot.y + plot.height
    const right = plot.x + plot.width
    const stroke = parseHexColor(colorOr(DEFAULT.LINE_COLOR, look.getLineColor()))
    const draw = (x1: number, y1: number, x2: number, y2: number) => ({
      type: 'line' as const,
      shape: { x1, y1, x2, y2 },
      style: { stroke, lineWidth: 1 },
    })
    const across = look.getHasRowLines() ? this.#rows : []
    const down = look.getHasColumnLines() ? this.#categories.slice(1) : []
    return [
      ...across.map((_, at) => {
        const y = top + head + at * this.#rowHeight
        return draw(left, y, right, y)
      }),
      ...down.map((_, at) => {
        const x = plot.x + (at + 1) * column
        return draw(x, top, x, bottom)
      }),
      ...(look.getHasColumnLines() ? [draw(plot.x, top, plot.x, bottom)] : []),
      ...(look.getHasOutline()
        ? [
            draw(left, bottom, right, bottom),
            draw(left, top + head, left, bottom),
            draw(right, top, right, bottom),
            // around the empty corner above the series' names
            ...(look.getHasRowLines() ? [] : [draw(left, top + head, plot.x, top + head)]),
            ...(look.getHasColumnLines() ? [] : [draw(plot.x, top, plot.x, top + head)]),
          ]
        : []),
    ]
  }
}
