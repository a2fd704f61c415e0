import type { MarkedToken, Token } from 'marked'
import type { OffsetSegment } from './offset-segment.ts'
import { OpenElements } from './open-elements.ts'

/** Characters of source in a piece. Some hundred pieces make the largest file. */
const pieceLength = 16_384

/**
 * What would be longer in one piece is cut apart: a table, a text without a break, and an element that
 * the file never closes. Only the largest files have such, and the browser would freeze for seconds
 * over them.
 */
const longestPiece = 8 * pieceLength

/** Rows and items are many elements, which take the browser longer than a text of the same length. */
const longestRowPiece = 2 * pieceLength

/**
 * Runs of top-level tokens, each to be sanitized and laid out for itself. None starts with a
 * heading: a piece keeps its margins, and a heading's would add to that of the block before.
 */
export function splitIntoPieces(
  tokens: readonly Token[],
  segments: Map<Token, OffsetSegment>,
): Token[][] {
  const open = new OpenElements()
  let piece: Token[] = []
  const pieces = [piece]
  let length = 0
  for (const token of tokens.flatMap(token => splitLongToken(token, segments))) {
    const canStart = token.type !== 'heading' && token.type !== 'text' && token.type !== 'space'
    if (canStart && length > (open.isEmpty ? pieceLength : longestPiece)) {
      piece = []
      pieces.push(piece)
      length = 0
    }
    if (token.type === 'html') open.follow(token.raw)
    piece.push(token)
    length += token.raw.length
  }
  return pieces
}

/** Has a long token go on in further ones. Each part of a table has the head again. */
function splitLongToken(token: Token, segments: Map<Token, OffsetSegment>): Token[] {
  const run = token.raw.length > longestPiece && runOf(token as MarkedToken)
  if (!run) return [token]

  const hasRows = token.type === 'table' || token.type === 'list'
  const partLength = hasRows ? longestRowPiece : longestPiece
  const raw = token.raw.slice(0, partLength)
  const partSize = Math.max(1, Math.round((run.length * partLength) / token.raw.length))
  const parts: Token[] = []
  for (let from = 0; from < run.length; from += partSize) {
    const part = { ...token, raw, ...run.slice(from, from + partSize) }
    parts.push(part)
    segments.set(part, segments.get(token)!)
  }
  return parts
}

/** What a token holds one after another, and how a token with some of it differs. */
interface Run {
  readonly length: number
  slice(from: number, to: number): Partial<MarkedToken>
}

function runOf(token: MarkedToken): Run | null {
  if (token.type === 'table') {
    const { rows } = token
    return { length: rows.length, slice: (from, to) => ({ rows: rows.slice(from, to) }) }
  }
  if (token.type === 'list') {
    const { items, start } = token
    return {
      length: items.length,
      slice: (from, to) => ({ items: items.slice(from, to), start: start && start + from }),
    }
  }
  if (token.type === 'paragraph') {
    const tokens = token.tokens.flatMap(cutTextToken)
    return { length: tokens.length, slice: (from, to) => ({ tokens: tokens.slice(from, to) }) }
  }
  if (token.type === 'code') {
    const lines = token.text.split('\n').flatMap(cutText)
    return {
      length: lines.length,
      slice: (from, to) => ({ text: lines.slice(from, to).join('\n') }),
    }
  }
  return null
}

function cutTextToken(token: Token): Token[] {
  if (token.type !== 'text' || token.raw.length <= longestPiece) return [token]
  return cutText(token.raw).map(text => ({ ...token, raw: text, text }))
}

/** The text in parts that are short enough for a piece, cut after a line or a word if it has any. */
function cutText(text: string): string[] {
  const parts: string[] = []
  let rest = text
  while (rest.length > longestPiece) {
    const start = rest.slice(0, longestPiece)
    const end = start.lastIndexOf('\n') + 1 || start.lastIndexOf(' ') + 1 || longestPiece
    parts.push(rest.slice(0, end))
    rest = rest.slice(end)
  }
  return [...parts, rest]
}
