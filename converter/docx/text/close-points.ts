import { findFont } from '#common/fonts/font-table.ts'
import type { MarkJson } from '../../document-json.ts'
import type { SharedMarks } from './shared-marks.ts'
import type { TextPiece } from './text-pieces.ts'

/*
 * East Asian points and brackets are as wide as a letter, half of which is empty. Texts may ask for them to share that room
 * where two follow each other.
 */

const opening = '（「『【〈《〔〖〘〚［｛'
const closing = '）」』】〉》〕〗〙〛］｝、。，．'
const middle = '：；・'

const pairsWith = (openingQuotes: string, closingQuotes: string) => {
  const [left, right] = [opening + openingQuotes, closing + closingQuotes]
  return new RegExp(`([${right}])(?=[${left}${right}${middle}])|([${left}])(?=[${left}])`)
}

const pairs = pairsWith('', '')
/** Quotes are as wide in East Asian fonts alone. */
const pairsWithQuotes = pairsWith('“‘', '”’')

/** Cuts a text behind each sign that another one moves up to. */
export function closePoints(piece: TextPiece, shared: SharedMarks): readonly TextPiece[] {
  const { text, format, marks } = piece
  const pair = marks.some(hasWideQuotes) ? pairsWithQuotes : pairs
  if (!pair.test(text) || !isFullWidth(format.eastAsian.name)) return [piece]
  const closer = shared.spaced(marks, -format.eastAsian.size / 2)
  // `split` also gives both groups of the pattern for each cut, so only every third part is text between the signs.
  return text.split(pair).flatMap((part, at) => {
    if (!part) return []
    return { ...piece, text: part, marks: at % 3 ? closer : marks }
  })
}

const hasWideQuotes = ({ _, hint, value, eastAsia }: MarkJson): boolean =>
  _ === 'font_family' && (hint === 'eastAsia' || value === eastAsia)

/** Other fonts have points without empty halves. */
const isFullWidth = (font: string): boolean => (findFont(font)?.other?.width ?? 1000) === 1000
