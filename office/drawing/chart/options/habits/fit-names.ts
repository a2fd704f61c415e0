import type { Size } from '#common/size.ts'
import { toRadians } from '../../../math/angles.ts'
import type { AxisConfig } from '../../config/axis.ts'
import { isNumber } from '../../values.ts'
import { belowPlot, besidePlot, cornerGap } from '../axis-look.ts'
import type { AxisLabels } from '../library-options.ts'
import {
  breakLines,
  countRows,
  cutLines,
  getTextWidth,
  getWidest,
  getWidestWord,
} from '../measure-lines.ts'
import { splitLevels } from '../name-levels.ts'
import { type TextOptions, toTextOptions } from '../text-options.ts'
import type { NamesBeside } from './axis-layout.ts'
import { leastNameWidth, mostNamesShare, pickLongNames, writeNameLines } from './name-lines.ts'

/** px between the names of two categories */
const labelGap = 2
/** px between the names of two categories that have others left out between them */
const thinnedGap = 6
/** The height of a line of leaning names, in sizes of its text */
const letterHeight = 0.8
/** Names are long from this width on, in sizes of their text. */
const longName = 3

/**
 * How the names below the plot area are drawn: in several lines if every word has room, else leaning, or only some of
 * them. Where the file has only each second or tenth name written, that one may also take the room of those left out.
 * `room` is as wide as one category, and as high as the chart.
 */
export function fitNamesBelow(
  axis: AxisConfig,
  categories: readonly unknown[],
  room: Size,
): AxisLabels | undefined {
  const step = getStep(axis)
  if (step === 1) return fitNames(axis, categories, room)
  const written = categories.filter((_, place) => place % step === 0)
  const fitted = fitNames(axis, written, { ...room, width: room.width * step })
  return { ...fitted, interval: countToNextName(fitted) * step - 1 }
}

/** How many categories it is from one written name to the next: 1 where all are written. */
export const countToNextName = ({ interval }: AxisLabels = {}): number =>
  isNumber(interval) ? interval + 1 : 1

function fitNames(
  axis: AxisConfig,
  categories: readonly unknown[],
  room: Size,
): AxisLabels | undefined {
  const label = axis.ensureLabel()
  const style = toTextOptions(label.ensureTextStyle())
  const named = axis.getNamed()
  if (Array.isArray(named)) {
    const { every, ...look } = label.getRotate()
      ? { every: 1 }
      : fitNamed(named, categories, style, room)
    const places = new Set(named.filter((_, at) => at % every === 0))
    return { ...look, interval: (place: number) => places.has(place) }
  }
  if (label.getRotate()) return undefined
  const width = room.width - labelGap
  const names = pickLongNames(categories.map(name => splitLevels(name).inner))
  const first = splitLevels(categories[0] ?? '').inner
  const longest = getWidest(names, style)
  // Too many for all to be written. Those that are written lean only if they are long; the first one stands for all.
  if (width < leastNameWidth && getTextWidth(first, style) < longName * style.fontSize) {
    // Each second or tenth name, at equal distances, rather than all that happen to have room.
    const every = Math.max(1, Math.ceil((longest + thinnedGap) / room.width))
    return { margin: belowPlot.margin + cornerGap, interval: every - 1, hideOverlap: false }
  }
  if (getWidestWord(names, style) > width) {
    const { every, ...look } = leanNames(longest, room, style)
    return { ...look, interval: every - 1 }
  }
  // The lines of a name stand close: each is as high as the size of its text.
  const mostRows = Math.max(1, Math.floor((room.height * mostNamesShare) / style.fontSize))
  return writeNameLines(names, name => cutLines(breakLines(name, style, width), mostRows))
}

/** How leaning names are drawn, and which: `every` is 2 for each second one. `room.width` is px from one to the next. */
function leanNames(longest: number, room: Size, style: TextOptions) {
  const mostWidth = room.height * mostNamesShare * Math.SQRT2
  return {
    rotate: 45,
    // The library places a leaning name by the middle of its end, and half of the last letter reaches above that.
    margin: belowPlot.margin + style.fontSize / 3,
    every: Math.ceil((letterHeight * style.fontSize) / (room.width * Math.SQRT1_2)),
    hideOverlap: false,
    ...(longest > mostWidth && { width: mostWidth, overflow: 'truncate' as const }),
  }
}

/** Where the file lists the categories (`named`) whose names are written. These lean only if they have no room otherwise. */
function fitNamed(
  named: readonly unknown[],
  categories: readonly unknown[],
  style: TextOptions,
  room: Size,
): { readonly every: number } {
  const names = pickLongNames(named.map(place => String(categories[Number(place)] ?? '')))
  const longest = getWidest(names, style)
  const distance = (room.width * categories.length) / named.length
  return longest + thinnedGap <= distance
    ? { every: 1 }
    : leanNames(longest, { ...room, width: distance }, style)
}

/** px that the names below a plot area take up, by the options with which they are drawn. */
export function getNamesHeight(
  axis: AxisConfig,
  categories: readonly unknown[],
  labels: AxisLabels = {},
): number {
  const { show, rotate = 0, margin = 0, width, formatter } = labels
  if (!show) return 0
  const style = toTextOptions(axis.ensureLabel().ensureTextStyle())
  const every = countToNextName(labels)
  const names = pickLongNames(categories.filter((_, index) => index % every === 0).map(String))
  const angle = toRadians(rotate)
  const [sine, cosine] = [Math.abs(Math.sin(angle)), Math.abs(Math.cos(angle))]
  const heights = names.map(name => {
    const lines = (formatter?.(name) ?? name).split('\n')
    const longest = sine ? getWidest(lines, style) : 0
    return Math.min(longest, width ?? longest) * sine + lines.length * style.fontSize * cosine
  })
  return margin + Math.max(0, ...heights)
}

/** px from one written name to the next below it, where others between them are left out, in sizes of their text */
const thinnedHeight = 1.2

/**
 * Which of the names above each other are written: 2 for each second one. Where their letters just fit, that is all of
 * them, while the library would leave some out. `height` is that of one category.
 */
function writeEvery(axis: AxisConfig, { fontSize }: TextOptions, height: number): number {
  const step = getStep(axis)
  if (fontSize <= height * step) return step
  return step * Math.ceil((thinnedHeight * fontSize) / (height * step))
}

/** Files may say that only each second or tenth name is written. */
const getStep = (axis: AxisConfig): number => Math.max(1, Math.round(Number(axis.getStep())) || 1)

/** px between names and an axis that has little room beside it */
const leastMargin = 2

/**
 * How the names beside the plot area are drawn. `room` is as high as one category, and as wide as the names may be with
 * their distance from the axis. That distance shrinks before a word is broken.
 */
export function fitNamesBeside(
  axis: AxisConfig,
  categories: readonly unknown[],
  room: Size,
): NamesBeside {
  const label = axis.ensureLabel()
  if (label.getHidden()) return { axisLabel: undefined, width: 0 }
  const style = toTextOptions(label.ensureTextStyle())
  const names = pickLongNames(categories.map(String))
  const longest = getWidest(names, style)
  const usual = besidePlot.margin
  const written = { interval: writeEvery(axis, style, room.height) - 1, hideOverlap: false }
  if (longest <= room.width - usual || label.getRotate()) {
    return { axisLabel: written, width: longest }
  }
  const margin = Math.min(usual, Math.max(leastMargin, room.width - getWidestWord(names, style)))
  const mostWidth = room.width - margin
  const mostRows = countRows(room.height, style)
  const formatter = (name: unknown) =>
    cutLines(breakLines(String(name), style, mostWidth), mostRows).join('\n')
  return { axisLabel: { ...written, formatter, margin }, width: Math.min(longest, mostWidth) }
}
