import { isInSection, type MoveSections } from './move-sections.ts'

/** Neighbouring rows or columns, both ends inside. */
export interface Span {
  readonly from: number
  readonly to: number
}

/** All lines of the spans, in ascending order. Spans that overlap or touch become one. */
export function joinSpans(spans: readonly Span[]): Span[] {
  const joined: { from: number; to: number }[] = []
  for (const { from, to } of [...spans].sort((a, b) => a.from - b.from)) {
    const last = joined.at(-1)
    if (last && from <= last.to + 1) last.to = Math.max(last.to, to)
    else joined.push({ from, to })
  }
  return joined
}

/** Whether lines inserted at the place fall between lines of the span. */
export function expandsOnInsert(from: number, to: number, pos: number): boolean {
  return from < pos && pos <= to
}

/**
 * New lines that are made like the line `templateIndex` join the span if that line is in it, even at its edge.
 * Without such a line (-1) they join only between two lines of the span.
 */
export function spanAfterInsert(
  from: number,
  to: number,
  pos: number,
  count: number,
  templateIndex = -1,
): Span {
  const joins =
    templateIndex === -1
      ? expandsOnInsert(from, to, pos)
      : from <= templateIndex && templateIndex <= to
  if (joins) return { from, to: to + count }
  return from >= pos ? { from: from + count, to: to + count } : { from, to }
}

/** Null when nothing is left. */
export function spanAfterRemove(from: number, to: number, pos: number, count: number): Span | null {
  if (pos > to) return { from, to }
  const last = pos + count - 1
  if (last < from) return { from: from - count, to: to - count }
  const first = Math.max(pos, from)
  const inside = Math.min(last, to) - first + 1
  if (inside > to - from) return null
  const before = first - pos
  return { from: from - before, to: to - before - inside }
}

/**
 * Where a line of the span is after the move. A span that reaches from one block into the other keeps
 * the part that others moved past and loses the moved block.
 */
export function indexAfterMove(index: number, span: Span, moved: MoveSections): number {
  const [first, second] = moved.sec
  if (isInSection(index, first)) {
    const losesMoved = !moved.isBackward && isInSection(span.to, second)
    return losesMoved ? first.start : index + second.amount
  }
  if (isInSection(index, second)) {
    const losesMoved = moved.isBackward && isInSection(span.from, first)
    return losesMoved ? second.end : index - first.amount
  }
  return index
}

export function spanAfterMove(from: number, to: number, moved: MoveSections): Span {
  const span = { from, to }
  return { from: indexAfterMove(from, span, moved), to: indexAfterMove(to, span, moved) }
}
