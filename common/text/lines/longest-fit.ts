import { getGraphemeSplitter, plainLetters } from '#common/text/graphemes.ts'

interface Measured {
  readonly metrics: { readonly width: number }
}

/** Guesses from widths before it falls back to halving, which is sure to end soon. */
const guessedSteps = 8

/**
 * The widest leading part that fits, cut between clusters; undefined when not even the first one does.
 * `expected` is how many units fit at most, roughly: a longer text is measured no further than needed,
 * so that a word over many lines costs no more than its lines.
 */
export function findLongestFit<M extends Measured>(
  text: string,
  width: number,
  expected: number,
  measure: (end: number) => M,
): M | undefined {
  let best: M | undefined
  let from = 0
  let fromWidth = 0
  let to = findClusterEnd(text, Math.min(expected, text.length) - 1)
  let tooWide = measure(to)
  while (tooWide.metrics.width <= width) {
    best = tooWide
    if (to === text.length) return best
    from = to
    fromWidth = best.metrics.width
    to = findClusterEnd(text, Math.min(to * 2, text.length) - 1)
    tooWide = measure(to)
  }

  // What ends at `from` fits, what ends at `tooWideEnd` doesn't, nor does a cluster around `to` or later.
  let tooWideEnd = to
  let toWidth = tooWide.metrics.width
  for (let step = 0; from < to; step++) {
    const share = step < guessedSteps ? (width - fromWidth) / (toWidth - fromWidth) : 0.5
    const probe = Math.min(from + Math.floor((to - from) * share || 0), to - 1)
    const end = findClusterEnd(text, probe)
    if (end >= tooWideEnd) {
      to = probe
      continue
    }
    const part = measure(end)
    if (part.metrics.width <= width) {
      best = part
      from = end
      fromWidth = part.metrics.width
    } else {
      to = probe
      tooWideEnd = end
      toWidth = part.metrics.width
    }
  }
  return best
}

/**
 * How far around a unit its cluster is looked for: more than clusters usually reach. Splitting the
 * text from its start each time would cost the square of its length.
 */
const spareUnits = 64

/**
 * Where what a reader sees as one character ends, given any unit of it. A mark that only turns the text's direction
 * belongs to what follows, and the Arabic letters lam and alef are a ligature.
 */
export function findClusterEnd(text: string, offset: number): number {
  let first = offset
  while (isDirectionMark(text.charCodeAt(first)) && first + 1 < text.length) first++
  const end = findGraphemeEnd(text, first)
  return text[end - 1] === lam && alefs.includes(text[end] ?? ' ') ? end + 1 : end
}

const lam = '\u0644'
const alefs = '\u0622\u0623\u0625\u0627'
const isDirectionMark = (unit: number) => unit === 0x200e || unit === 0x200f

function findGraphemeEnd(text: string, offset: number): number {
  const next = offset + 1
  if (next >= text.length) return text.length
  if (isPlain(text.charCodeAt(offset)) && isPlain(text.charCodeAt(next))) return next
  if (plainLetters.test(text.slice(offset, next + 1))) return next
  for (let spare = spareUnits; ; spare *= 8) {
    // The same part for all that are close to each other: it is only prepared once.
    const place = offset - (offset % spareUnits)
    const from = Math.max(place - spare, 0)
    const to = Math.min(place + spareUnits + spare, text.length)
    const end = from + getGraphemeSplitter().nextBreak(text.slice(from, to), offset - from)
    // A cluster that reaches the end of the part may go on behind it.
    if (end < to || to === text.length) return end
  }
}

/** ASCII never joins a cluster, but for the carriage return with its line feed. */
function isPlain(unit: number): boolean {
  return unit <= 127 && unit !== 0x0d
}
