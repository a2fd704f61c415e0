import { pxFromPt } from '#common/css-units.ts'
import { SheetConstants } from '#sheet/shared/constants.ts'
import { LetterWidths } from '../../fonts/letter-widths.ts'
import { type CellFormat, type FontJson, usualFont, usualSize } from './cell-format.ts'

/** A level of an indent is as wide as three spaces of the workbook's first font, which the engine doesn't know. */
export function sizeIndents(
  formats: readonly CellFormat[],
  { n: name = usualFont, sz: size = usualSize }: FontJson,
): readonly CellFormat[] {
  if (!formats.some(({ alignment }) => alignment.i)) return formats
  const space = Math.round(new LetterWidths(name, pxFromPt(size), false).of(0x20))
  const share = (3 * Math.max(1, space)) / SheetConstants.INDENT
  return formats.map(format => {
    const { i: levels } = format.alignment
    return levels ? { ...format, alignment: { ...format.alignment, i: levels * share } } : format
  })
}
