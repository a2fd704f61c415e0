/*
 * Gives single labels a look of their own through the named rich styles of the chart library. A
 * point with a record in `styles` gets a style named after its index, and the formatter wraps its
 * text in that name. Other points keep the usual formatter.
 */
import { isRecord } from '#office/model/values/records.ts'
import type { OwnLabelJson } from '../chart-json.ts'
import { colorOr, unseenColor } from '../colors.ts'
import { isString, type Unchecked } from '../values.ts'
import { labelPadding } from './filling.ts'
import type { ShownValue, WrittenLabels } from './library-options.ts'
import { styleText } from './style-text.ts'
import { prepareFamilies, type TextOptions } from './text-options.ts'

/** Has single labels look otherwise than all others: `styles` are theirs, by point. */
export function styleSingleLabels(
  labels: WrittenLabels,
  styles: readonly unknown[],
  usual: TextOptions,
  write: (shown: ShownValue) => string,
): WrittenLabels {
  // Places without a record are skipped, but `at` still counts them, so a name matches the
  // `dataIndex` of its point.
  const own = styles.flatMap((style, at) =>
    isRecord(style) ? [[nameOf(at), toOwnStyle(style, usual)] as const] : [],
  )
  if (own.length === 0) return labels
  const rich = { ...labels.rich, ...Object.fromEntries(own) }
  const formatter = (shown: ShownValue) => {
    const text = isRecord(styles[shown.dataIndex]) ? write(shown) : ''
    // An empty text, too, falls through to the usual formatter.
    return (text && styleText(nameOf(shown.dataIndex), text)) || labels.formatter(shown)
  }
  return { formatter, rich }
}

const nameOf = (point: number) => `p${point}`

function toOwnStyle(style: Unchecked<OwnLabelJson>, usual: TextOptions) {
  const borderWidth = Number(style.borderWidth) || 0
  // Padding comes only with a ground or a border, so a label with neither keeps its extent.
  const hasGround = Boolean(style.backgroundColor) || borderWidth > 0
  return {
    fontFamily: isString(style.fontFamily) ? prepareFamilies(style.fontFamily) : usual.fontFamily,
    fontSize: Number(style.fontSize) || usual.fontSize,
    fontWeight: style.bold ? 'bold' : 'normal',
    fontStyle: style.italic ? 'italic' : 'normal',
    color: colorOr(usual.color, style.color),
    ...(hasGround && {
      backgroundColor: colorOr(unseenColor, style.backgroundColor),
      borderColor: colorOr(unseenColor, style.borderColor),
      borderWidth,
      padding: labelPadding,
    }),
  } as const
}
