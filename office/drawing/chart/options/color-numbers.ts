import type { LabelConfig } from '../config/label.ts'
import { getNumberColor, listNumberColors, type NumberShape } from '../number-shape.ts'
import type { AxisLabels, ShownValue, WrittenLabels } from './library-options.ts'
import { styleText } from './style-text.ts'
import { toTextOptions } from './text-options.ts'

type Write = (shown: ShownValue) => string

/** The formatter of labels whose numbers may be red below zero, as those of cells. */
export function colorNumbers(numbers: NumberShape | null, write: Write): WrittenLabels {
  const colors = listNumberColors(numbers)
  if (colors.length === 0) return { formatter: write }
  const formatter = (shown: ShownValue) => {
    const text = write(shown)
    // The value of a point in a scatter chart is its x and its y.
    const color = getNumberColor([shown.value].flat().at(-1), numbers)
    return (color && styleText(nameOf(color), text)) ?? text
  }
  const rich = Object.fromEntries(colors.map(color => [nameOf(color), { color }]))
  return { formatter, rich }
}

/** Like `colorNumbers`, for the numbers of an axis. */
export function colorSteps(label: LabelConfig): AxisLabels {
  const numbers = label.getNumbers()
  if (listNumberColors(numbers).length === 0) return {}
  const { color: usual } = toTextOptions(label.ensureTextStyle())
  const color = (value?: string | number) => getNumberColor(Number(value), numbers) ?? usual
  return { color }
}

const nameOf = (color: string) => `c${color.slice(1)}`
