export interface Grapheme {
  readonly index: number
  /** in code units */
  readonly length: number
}

export interface GraphemeSplitter {
  /** The end of the cluster that starts at `index`, or holds it. */
  nextBreak(text: string, index: number): number
}

let segmenter: Intl.Segmenter | undefined
let splitter: GraphemeSplitter | undefined

function segment(text: string): Intl.Segments {
  segmenter ??= new Intl.Segmenter('en', { granularity: 'grapheme' })
  return segmenter.segment(text)
}

/**
 * Texts in which each code unit is a character of its own, whatever stands beside it. Most are such texts, and finding clusters
 * takes long.
 */
export const plainLetters =
  /^[\x20-\u02ff\u0370-\u0482\u048a-\u0590\u05d0-\u05ea\u0620-\u064a\u0660-\u066f\u0671-\u06d5\u2010-\u2027\u3000-\u3029\u3041-\u3096\u30a0-\u30ff\u4e00-\u9fff\uac00-\ud7a3]*$/

/**
 * One for all, made when first needed. Each look-up prepares the whole text, if it isn't that of the one before: hand it
 * short ones. What is prepared takes memory that browsers don't count, and so are slow to free.
 */
export function getGraphemeSplitter(): GraphemeSplitter {
  if (splitter) return splitter
  let prepared = ''
  let clusters = segment(prepared)
  splitter = {
    nextBreak(text, index) {
      if (text !== prepared) {
        prepared = text
        clusters = segment(text)
      }
      const cluster = clusters.containing(index)
      return cluster ? cluster.index + cluster.segment.length : text.length
    },
  }
  return splitter
}

/** What a reader sees as one character each. */
export function* iterateGraphemes(text: string): Generator<Grapheme, void> {
  for (const cluster of segment(text)) {
    yield { index: cluster.index, length: cluster.segment.length }
  }
}

/** The end of each cluster; never 0. */
export function* iterateGraphemeBoundaries(
  text: string,
  { reversed = false }: { readonly reversed?: boolean } = {},
): Generator<number, void> {
  if (reversed) {
    yield* [...iterateGraphemeBoundaries(text)].reverse()
    return
  }
  for (const { index, length } of iterateGraphemes(text)) yield index + length
}

/** Finds the end of the cluster around an offset; the text is split only as far as it is asked about. */
export class GraphemeBreakCache {
  readonly text: string
  /** for each code unit so far, where its cluster ends */
  readonly breakCache: number[] = []
  readonly #boundaries: Iterator<number, void>

  constructor(text: string) {
    this.text = text
    this.#boundaries = iterateGraphemeBoundaries(text)
  }

  next(offset: number): number {
    if (offset < 0) return 0
    const { breakCache, text } = this
    while (breakCache.length <= offset) {
      const end = this.#boundaries.next().value
      if (end === undefined) return text.length
      while (breakCache.length < end) breakCache.push(end)
    }
    return breakCache[offset]!
  }
}
