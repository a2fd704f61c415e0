import { isRecord } from '#office/model/values/records.ts'
import type { LinePieceJson } from '../chart-json.ts'
import { colorOr, parseHexColor } from '../colors.ts'
import type { SeriesConfig } from '../config/series.ts'
import type { Unchecked } from '../values.ts'
import type { SeriesOptions } from './library-options.ts'
import { getDash } from './line-dash.ts'

/** Each is a series of its own for the chart library. What comes after them looks like the whole line. */
const mostPieces = 50

interface PiecedLine {
  readonly line: SeriesOptions
  /** the parts of the line, each as it looks */
  readonly pieces: readonly SeriesOptions[]
}

/**
 * A line that doesn't look the same from end to end, such as one that is dashed where it tells the future. The library
 * knows one look for each. `categories` has the source places of the points.
 */
export function cutIntoPieces(
  line: SeriesOptions,
  config: SeriesConfig,
  categories: readonly number[],
): PiecedLine {
  const looks = config.getLinePieces()
  if (!Array.isArray(looks) || line.type !== 'line' || line.stack || line.areaStyle) {
    return { line, pieces: [] }
  }
  const data = line.data ?? []
  /** of the stretch that leads to the point */
  const lookAt = (at: number): unknown => looks[categories[at]!] ?? null
  const pieces: SeriesOptions[] = []
  let start = 0
  const drawTo = (end: number, look: unknown) => {
    const values = data.map((value, place) => (place >= start && place <= end ? value : null))
    pieces.push(drawPiece(line, values, look, config))
    start = end
  }
  for (let at = 1; at < data.length && pieces.length < mostPieces; at++) {
    const look = lookAt(at)
    if (at + 1 < data.length && isSame(look, lookAt(at + 1))) continue
    drawTo(at, look)
  }
  if (start < data.length - 1) drawTo(data.length - 1, null)
  return { line: { ...line, lineStyle: { ...line.lineStyle, width: 0 } }, pieces }
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

function drawPiece(
  { lineStyle, yAxisIndex, xAxisIndex, connectNulls, smooth }: SeriesOptions,
  data: readonly unknown[],
  look: unknown,
  config: SeriesConfig,
): SeriesOptions {
  const usual = parseHexColor(colorOr('#000000', config.getColor()))
  const hasLook = isRecord(look)
  const { color, type, width }: Unchecked<LinePieceJson> = hasLook ? look : {}
  const size = Number(width ?? lineStyle?.width) || 0
  return {
    type: 'line',
    data,
    symbol: 'none',
    silent: true,
    tooltip: { show: false },
    yAxisIndex,
    xAxisIndex,
    connectNulls,
    smooth,
    itemStyle: { color: usual },
    lineStyle: {
      ...lineStyle,
      color: hasLook ? parseHexColor(colorOr(usual, color)) : usual,
      width: size,
      ...(hasLook && { type: getDash(type, size) }),
    },
  }
}
