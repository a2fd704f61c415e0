import type { Token, Tokens } from 'marked'
import { partitionPoint } from '#common/partition-point.ts'

/** Name of the attribute that ties an element to its place in the source. */
export const offsetAttribute = 'data-om-md-offset'

/**
 * The place of one token in the source. Offsets count UTF-16 code units of the text after its line
 * breaks are normalized; `end` is the token's last character.
 */
export class OffsetSegment {
  /** True until an element carries this segment's attribute: plain text, for one, never gets one. */
  noHTML = true

  constructor(
    readonly start: number,
    readonly end: number,
    readonly children: readonly OffsetSegment[],
  ) {}

  get attr(): string {
    return `${this.start}-${this.end}`
  }
}

/**
 * The segments of tokens that follow one another from `start` on. What a list or a quote puts before
 * its lines isn't part of its inner tokens, so those count from the start of their parent.
 */
export function segmentTokens(
  tokens: readonly Token[],
  start: number,
  segments: Map<Token, OffsetSegment>,
): OffsetSegment[] {
  let offset = start
  return tokens.map(token => {
    const children = segmentTokens(innerTokens(token), offset, segments)
    const segment = new OffsetSegment(offset, offset + token.raw.length - 1, children)
    segments.set(token, segment)
    offset += token.raw.length
    return segment
  })
}

/** Those of a table aren't among them: it has one place as a whole. */
function innerTokens(token: Token): readonly Token[] {
  if (token.type === 'list') return (token as Tokens.List).items
  return ('tokens' in token && token.tokens) || []
}

/**
 * The innermost segment with an element at the offset. When the one there has none, the search goes
 * on forward for the start of a highlight, and backward for its end. It passes over such a segment with all that is in
 * it, while `findSegmentAround` looks inside.
 */
export function findOffsetSegment(
  segments: readonly OffsetSegment[],
  offset: number,
  isStart: boolean,
): OffsetSegment | null {
  let index = lastStartingBy(segments, offset)
  while (segments[index]?.noHTML) index += isStart ? 1 : -1
  const found = segments[index]
  if (!found) return null
  return findOffsetSegment(found.children, offset, isStart) ?? found
}

/** The innermost segment with an element that has all from `start` to just before `end` in it. */
export function findSegmentAround(
  segments: readonly OffsetSegment[],
  start: number,
  end: number,
): OffsetSegment | null {
  const found = segments[lastStartingBy(segments, start)]
  if (!found || found.end + 1 < end) return null
  return findSegmentAround(found.children, start, end) ?? (found.noHTML ? null : found)
}

const lastStartingBy = (segments: readonly OffsetSegment[], offset: number): number =>
  partitionPoint(segments, ({ start }) => start <= offset) - 1
