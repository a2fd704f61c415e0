import { emptyObject } from './empty.ts'

export interface Grapheme {
  readonly index: number
  /** in code units */
  readonly length: number
}

export interface GraphemeSplitter {
  /** The end of the cluster that starts at `index`. */
  nextBreak(text: string, index: number): number
}

let segmenter: Intl.Segmenter | undefined
let splitter: GraphemeSplitter | undefined

function segment(text: string): Intl.Segments {
  segmenter ??= new Intl.Segmenter('en', { granularity: 'grapheme' })
  return segmenter.segment(text)
}

function createSplitter(): GraphemeSplitter {
  // A text is mostly asked about from end to end, and preparing it takes as long as reading it.
  let text = ''
  let clusters = segment(text)
  return {
    nextBreak(asked, index) {
      if (asked !== text) {
        text = asked
        clusters = segment(text)
      }
      const cluster = clusters.containing(index)
      return cluster ? cluster.index + cluster.segment.length : text.length
    },
  }
}

/** One for all, made when first needed. */
export function getGraphemeSplitter(): GraphemeSplitter {
  splitter ??= createSplitter()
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
  { reversed = false }: { readonly reversed?: boolean } = emptyObject,
): Generator<number, void> {
  if (reversed) {
    yield* [...iterateGraphemeBoundaries(text)].reverse()
    return
  }
  for (const { index, length } of iterateGraphemes(text)) yield index + length
}

/** Finds the end of the cluster around an offset; each part of the text is split once. */
export class GraphemeBreakCache {
  readonly text: string
  /** for each code unit so far, where its cluster ends */
  readonly breakCache: number[] = []

  constructor(text: string) {
    this.text = text
  }

  next(offset: number): number {
    if (offset < 0) return 0
    if (offset >= this.text.length) return this.text.length
    const { breakCache } = this
    while (breakCache.length <= offset) {
      const end = getGraphemeSplitter().nextBreak(this.text, breakCache.length)
      while (breakCache.length < end) breakCache.push(end)
    }
    return breakCache[offset]!
  }
}
