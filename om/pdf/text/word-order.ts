import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'

/** Letters of Hebrew, Arabic and the scripts beside them */
export const fromRight = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/
/** Keep two numbers together, as in 12.5 or 10:30. */
const numberJoint = /^[.,:/٫٬-]$/

/** What a piece is: from the right, from the left, a number, or a sign that goes with its neighbours. */
type Kind = 'right' | 'left' | 'number' | 'sign'

export function kindOf({ str }: TextItem): Kind {
  if (fromRight.test(str)) return 'right'
  if (/\p{L}/u.test(str)) return 'left'
  return /\p{N}/u.test(str) ? 'number' : 'sign'
}

/** Puts the pieces of a line, which go on to the right, in the order in which they are read. */
export function inWordOrder(
  pieces: readonly TextItem[],
  isFromRight = beginsAtRight(pieces),
): readonly TextItem[] {
  return isFromRight ? readFromRight(pieces) : readFromLeft(pieces)
}

/** What stands at both ends is of the line's own language, or else what there is more of. */
function beginsAtRight(pieces: readonly TextItem[]): boolean {
  if (pieces.every(piece => kindOf(piece) === 'sign')) return true
  const isWord = (piece: TextItem) => /left|right/.test(kindOf(piece))
  const ends = [pieces.find(isWord), pieces.findLast(isWord)].map(piece => piece && kindOf(piece))
  if (ends[0] === ends[1]) return ends[0] === 'right'
  const letters = textOf(pieces).match(/\p{L}/gu) ?? []
  return letters.filter(letter => fromRight.test(letter)).length * 2 >= letters.length
}

export const textOf = (pieces: readonly TextItem[]): string => pieces.map(({ str }) => str).join('')

/** Passages from the right lie between their first and their last word from there. */
function readFromLeft(pieces: readonly TextItem[]): readonly TextItem[] {
  const read: TextItem[] = []
  let passage: TextItem[] = []
  const endPassage = () => {
    const end = passage.findLastIndex(piece => kindOf(piece) === 'right') + 1
    read.push(...readFromRight(passage.slice(0, end)), ...passage.slice(end))
    passage = []
  }
  for (const piece of pieces) {
    const kind = kindOf(piece)
    if (kind === 'left') endPassage()
    if (kind === 'right' || passage.length > 0) passage.push(piece)
    else read.push(piece)
  }
  endPassage()
  return read
}

/** Words from the left and numbers stay as they are. */
function readFromRight(pieces: readonly TextItem[]): readonly TextItem[] {
  const groups: TextItem[][] = []
  let words: TextItem[] | null = null
  let lastKind: Kind = 'sign'
  let signs: TextItem[] = []
  for (const piece of pieces.flatMap(withSignsApart)) {
    const kind = kindOf(piece)
    if (kind === 'sign') {
      signs.push(piece)
      continue
    }
    if (words && areJoined(lastKind, signs, kind)) {
      words.push(...signs, piece)
    } else {
      words = [piece]
      groups.push(...signs.map(turned), words)
    }
    lastKind = kind
    signs = []
  }
  groups.push(...signs.map(turned))
  return groups.reverse().flat()
}

/** What ends a sentence is drawn before its last number, mostly in one piece with it. */
function withSignsApart(piece: TextItem): readonly TextItem[] {
  const [signs] = /^[.,:;!?]+(?=\p{N})/u.exec(piece.str) ?? []
  if (!signs || kindOf(piece) !== 'number') return [piece]
  return [
    { ...piece, str: signs },
    { ...piece, str: piece.str.slice(signs.length) },
  ]
}

const turned = (sign: TextItem) => [{ ...sign, str: Array.from(sign.str).reverse().join('') }]

/** Dots between a title and its page */
const leader = /([.…·_-])(?:\s*\1){3}/

function areJoined(before: Kind, signs: readonly TextItem[], after: Kind): boolean {
  if (before === 'right' || after === 'right' || leader.test(textOf(signs))) return false
  if (signs.length === 0 || before === 'left' || after === 'left') return true
  return signs.length === 1 && numberJoint.test(signs[0]!.str)
}
