import type { TitleComponentOption } from 'echarts/components'
import { clamp } from 'es-toolkit'
import type { TitleConfig } from '../config/title.ts'
import type { ChartModel } from '../model.ts'
import { PLOT_STYLE } from '../plot-style.ts'
import { isNumber } from '../values.ts'
import { cutName } from './cut-name.ts'
import { getTitleGround } from './filling.ts'
import { type ChartFrame, getTitleWidth } from './frame.ts'
import { breakLines, getWidest } from './measure-lines.ts'
import { toTextOptions } from './text-options.ts'

/** Of the chart's height: further down a title would be cut off. */
const lowestTitle = 0.9

/** The title and subtitle of the whole chart. `lineHeight` is in sizes of their texts. */
export function convertTitles(
  model: ChartModel,
  frame: ChartFrame,
  lineHeight: number,
): TitleComponentOption {
  const [title, subtitle] = [model.ensureChartTitle(), model.ensureChartSubtitle()]
  const toStyle = (item: TitleConfig) => {
    const style = toTextOptions(item.ensureTextStyle())
    return { ...style, lineHeight: lineHeight * style.fontSize }
  }
  const text = breakTitle(title, frame)
  return {
    ...placeTitle(title, text, frame),
    itemGap: PLOT_STYLE.titleGap,
    ...(title.getHidden()
      ? { padding: 0 }
      : { ...getTitleGround(title), text, textStyle: toStyle(title) }),
    ...(!subtitle.getHidden() && {
      subtext: breakTitle(subtitle, frame),
      subtextStyle: toStyle(subtitle),
    }),
  }
}

function breakTitle(title: TitleConfig, { width, padding }: ChartFrame): string {
  const style = toTextOptions(title.ensureTextStyle())
  return breakLines(cutName(title.getText()), style, getTitleWidth(width, padding)).join('\n')
}

/** In the middle above the plot area, or where the file has it. */
function placeTitle(
  title: TitleConfig,
  text: string,
  { width, height, padding }: ChartFrame,
): TitleComponentOption {
  const [left, top] = [title.getLeft(), title.getTop()]
  const vertical = { top: isNumber(top) ? clamp(top, 0, lowestTitle) * height : padding.top }
  if (!isNumber(left)) return { ...vertical, left: 'center' }
  const style = toTextOptions(title.ensureTextStyle())
  const widest = getWidest(text.split('\n'), style)
  const start = clamp(left * width, 0, Math.max(0, width - widest))
  // The library takes the middle of centred lines.
  return { ...vertical, textAlign: 'center', left: start + widest / 2 }
}
