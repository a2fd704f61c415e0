import { partitionPoint } from '#common/partition-point.ts'

/** What goes into a line whole, unless a word has to be cut. */
export interface TextChunk {
  readonly from: number
  readonly to: number
  /** the line ends after it */
  readonly forceBreak: boolean
  /** the line ends after it, but the paragraph's text goes on as if there was no room for more */
  readonly endsLine?: boolean
}

/** The chunks of a text so far. They cover it from its start on, without gaps. */
export class ChunkList {
  readonly #chunks: TextChunk[] = []

  /** Ends a chunk there, if it has anything in it. */
  close(to: number, forceBreak = false): void {
    const from = this.#chunks.at(-1)?.to ?? 0
    if (to > from) this.#chunks.push({ from, to, forceBreak })
  }

  /** Cuts the chunk around the offset in two, and has the line end there. */
  endLine(at: number): void {
    const index = partitionPoint(this.#chunks, ({ to }) => to < at)
    const chunk = this.#chunks[index]
    if (!chunk || at <= chunk.from || (chunk.forceBreak && chunk.to === at)) return
    const rest = at < chunk.to ? [{ ...chunk, from: at }] : []
    this.#chunks.splice(
      index,
      1,
      { from: chunk.from, to: at, forceBreak: false, endsLine: true },
      ...rest,
    )
  }

  values(): IterableIterator<TextChunk> {
    return this.#chunks.values()
  }
}
