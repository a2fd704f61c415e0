import { colorOr, parseHexColor } from '../colors.ts'
import type { AxisConfig, MajorGridLinesConfig } from '../config/axis.ts'
import { showsTitle, type TitleConfig } from '../config/title.ts'
import { DEFAULT } from '../config/vocabulary.ts'
import { cutName } from './cut-name.ts'
import type { AxisOptions } from './library-options.ts'
import { getDash } from './line-dash.ts'
import { toTextOptions } from './text-options.ts'

/**
 * The px by which the title (`nameGap`) and the labels (`margin`) of an axis stand off: beside the plot area they need
 * more room than below. `sides` are where the axis stands at first, and the one that faces it.
 */
export const besidePlot = { nameGap: 56, margin: 12, sides: ['left', 'right'] } as const
export const belowPlot = { nameGap: 28, margin: 4, sides: ['bottom', 'top'] } as const
export type AxisGaps = typeof besidePlot | typeof belowPlot

/** For an axis that is only there for its scale: the library would keep the labels' room. */
export const unseen = { show: false, axisLabel: { show: false } } as const

/** from line to line of a title, in sizes of its text */
const lineDistance = 1.2

/**
 * px more between an axis and its names where these begin in the very corner of the plot area: the first one would
 * touch the lowest number of the other axis.
 */
export const cornerGap = 5

/** Line, marks, labels, grid and title: what axes of categories and of values have in common. */
export function convertAxis(axis: AxisConfig, { nameGap, margin }: AxisGaps) {
  const label = axis.ensureLabel()
  const title = axis.ensureTitle()
  const name = cutName(title.getText())
  const lineColor = axis.getLineColor()
  const tickMark = axis.getTickMark()
  return {
    axisLine: lineColor
      ? {
          show: true,
          onZero: false,
          lineStyle: { color: parseHexColor(colorOr(DEFAULT.LINE_COLOR, lineColor)), width: 1 },
        }
      : { show: false },
    axisTick: lineColor && tickMark ? { show: true, inside: tickMark === 'in' } : { show: false },
    axisLabel: label.getHidden()
      ? { show: false }
      : {
          show: true,
          rotate: label.getRotate(),
          margin: axis.getReachesEnds() ? margin + cornerGap : margin,
          hideOverlap: true,
          ...toTextOptions(label.ensureTextStyle()),
        },
    splitLine: convertGridLines(axis.ensureMajorGridLines()),
    ...(showsTitle(title) && {
      name,
      nameTextStyle: getTitleStyle(title, name),
      nameLocation: 'center' as const,
      nameGap,
      // Long labels push the title outwards.
      nameMoveOverlap: true,
    }),
  }
}

/** The library by itself has lines touch each other. */
export function getTitleStyle(title: TitleConfig, name: string) {
  const style = toTextOptions(title.ensureTextStyle())
  return name.includes('\n') ? { ...style, lineHeight: lineDistance * style.fontSize } : style
}

export function getGridColor(lines: MajorGridLinesConfig): string {
  if (lines.getHidden()) return 'transparent'
  return parseHexColor(colorOr(DEFAULT.GRID_COLOR, lines.getColor()))
}

function convertGridLines(lines: MajorGridLinesConfig): AxisOptions['splitLine'] {
  const color = getGridColor(lines)
  const dash = lines.getType()
  if (!dash) return { lineStyle: { color } }
  const width = Number(lines.getWidth()) || 1
  return { show: true, lineStyle: { color, type: getDash(dash, width), width } }
}
