import type { AxisConfig } from '../config/axis.ts'
import { isNumber } from '../values.ts'
import { belowPlot, cornerGap } from './axis-look.ts'
import type { AxisOptions } from './library-options.ts'
import { breakLines, countRows, cutLines, getTextWidth } from './measure-lines.ts'
import { splitLevels } from './name-levels.ts'
import { type TextOptions, toTextOptions } from './text-style.ts'

/** px between the names of two categories */
const labelGap = 6
const importedLabelGap = 2
/** Of the size of a font, with some air. */
const letterHeight = 0.8
/** px; less has room for a letter or two */
const leastLabelWidth = 16
/** No chart has room for more. */
const mostMeasuredNames = 500
/** Of the height or width of the plot area with its names. */
const mostNamesShare = 0.5

/** px */
interface NameRoom {
  /** of each category */
  readonly width: number
  /** of the plot area with its labels */
  readonly height: number
}

/** Names beside lying bars. */
export interface NamesBeside {
  readonly axisLabel: AxisOptions['axisLabel'] | undefined
  /** px of the longest line */
  readonly width: number
}

interface NamesLabel extends TextOptions {
  readonly show: boolean
  readonly rotate?: number
  readonly margin?: number
  readonly width?: number
  readonly interval?: number | 'auto'
  readonly formatter?: (name: unknown) => string
}

/**
 * Names whose words all have room go on in a second line, others lean: else some of them would be left
 * out. `isImported` says that the chart comes from an office file.
 */
export function fitNames(
  axis: AxisConfig,
  categories: readonly unknown[],
  room: NameRoom,
  isImported: boolean,
): AxisOptions['axisLabel'] | undefined {
  const step = axis.getStep()
  if (step && step > 1) return { interval: Math.round(step) - 1 }
  const width = room.width - (isImported ? importedLabelGap : labelGap)
  const label = axis.ensureLabel()
  const isNarrow = width < leastLabelWidth
  if (label.getRotate() || (isNarrow && !isImported)) return undefined
  const style = toTextOptions(label.ensureTextStyle())
  const names = categories.slice(0, mostMeasuredNames).map(name => splitLevels(name).inner)
  const widths = names.map(name => getTextWidth(name, style))
  const longest = widths.reduce((most, one) => Math.max(most, one), 0)
  /** Each second or tenth name, at equal distances, rather than all that happen to have room. */
  const thinOut = () => {
    const every = Math.max(1, Math.ceil((longest + labelGap) / room.width))
    return { interval: every - 1, hideOverlap: false }
  }
  // So many that most are left out anyway: the others lean only where they are long.
  if (isNarrow && (widths[0] ?? 0) < 3 * style.fontSize) {
    return { margin: belowPlot.margin + cornerGap, ...thinOut() }
  }
  const isWide = (word: string) => getTextWidth(word, style) > width
  if (names.some(name => name.split(/\s/).some(isWide))) {
    if (!isImported) return longest < room.height * mostNamesShare ? { rotate: 45 } : undefined
    const distance = room.width * Math.SQRT1_2
    const mostWidth = room.height * mostNamesShare * Math.SQRT2
    return {
      rotate: 45,
      // The end of a name is as high as its letters.
      margin: belowPlot.margin + style.fontSize / 3,
      interval: Math.ceil((letterHeight * style.fontSize) / distance) - 1,
      hideOverlap: false,
      ...(longest > mostWidth && { width: mostWidth, overflow: 'truncate' }),
    }
  }
  const mostRows = isImported ? countRows(room.height * mostNamesShare, style) : names.length
  const breakName = (name: string) => cutLines(breakLines(name, style, width), mostRows)
  const rows = Math.max(...names.map(name => breakName(name).length))
  const formatter = (name: unknown) => {
    const { inner, outer } = splitLevels(name)
    const lines = breakName(inner)
    if (!outer.length) return lines.join('\n')
    return [
      ...lines,
      ...new Array<string>(Math.max(0, rows - lines.length)).fill(''),
      ...outer,
    ].join('\n')
  }
  return { formatter, interval: 0, hideOverlap: false }
}

/** px that the names below a plot area take up, by the options with which they are drawn. */
export function getNamesHeight(
  label: AxisOptions['axisLabel'],
  categories: readonly unknown[],
): number {
  const { show, rotate = 0, margin = 0, width, interval, formatter, ...style } = label as NamesLabel
  if (!show) return 0
  const every = isNumber(interval) ? interval + 1 : 1
  const names = categories.slice(0, mostMeasuredNames).filter((_, index) => index % every === 0)
  const [sine, cosine] = [Math.sin, Math.cos].map(of => Math.abs(of((rotate * Math.PI) / 180)))
  const heights = names.map(name => {
    const lines = (formatter?.(name) ?? String(name)).split('\n')
    const longest = sine ? Math.max(...lines.map(line => getTextWidth(line, style))) : 0
    return Math.min(longest, width ?? longest) * sine! + lines.length * style.fontSize * cosine!
  })
  return margin + Math.max(0, ...heights)
}

/** `room` is that of each category, and of all names across. */
export function fitNamesBeside(
  axis: AxisConfig,
  categories: readonly unknown[],
  room: NameRoom,
): NamesBeside {
  const label = axis.ensureLabel()
  if (label.getHidden()) return { axisLabel: undefined, width: 0 }
  const style = toTextOptions(label.ensureTextStyle())
  const mostWidth = room.width * mostNamesShare
  const names = categories.slice(0, mostMeasuredNames).map(String)
  const longest = names.reduce((most, name) => Math.max(most, getTextWidth(name, style)), 0)
  if (longest <= mostWidth || label.getRotate()) return { axisLabel: undefined, width: longest }
  const mostRows = countRows(room.height, style)
  const formatter = (name: unknown) =>
    cutLines(breakLines(String(name), style, mostWidth), mostRows).join('\n')
  return { axisLabel: { formatter }, width: mostWidth }
}
