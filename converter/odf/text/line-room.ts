import { solidLineFactor } from '../../fonts/font-lines.ts'
import { fontOf } from '../font-of.ts'
import { readPt, readShare, twipsFromPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'

/** pt that a single line of such a text is high */
export function singleLineHeight(properties: Properties, styles: OdfStyles): number {
  const size = readPt(properties.get('fo:font-size')) ?? usualFontSize
  return size * solidLineFactor(fontOf('', properties, styles) ?? '')
}

/** In 1/20 pt, what lines that stand further apart than single ones leave free below each. */
export function readLineRoom(properties: Properties, styles: OdfStyles): number {
  const share = readShare(properties.get('fo:line-height')) ?? 1
  return share <= 1 ? 0 : twipsFromPt(singleLineHeight(properties, styles) * (share - 1))
}
