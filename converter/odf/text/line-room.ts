import { solidLineFactor } from '../../fonts/font-lines.ts'
import { fontOf } from '../font-of.ts'
import { readPt, readShare, twipsFromPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'

/** In 1/20 pt, what lines that stand further apart than single ones leave free below each. */
export function readLineRoom(properties: Properties, styles: OdfStyles): number {
  const share = readShare(properties.get('fo:line-height')) ?? 1
  if (share <= 1) return 0
  const size = readPt(properties.get('fo:font-size')) ?? usualFontSize
  const line = size * solidLineFactor(fontOf('', properties, styles) ?? '')
  return twipsFromPt(line * (share - 1))
}
