import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { firstSegment } from '#office/view/core/pm-element/segments.ts'
import { isSameSpace } from './fit.ts'

/** For what space a block was cut, and how */
export interface CutSpace {
  /** px */
  readonly space: number
  /** The page was empty, so some of the block had to stay. */
  readonly forced: boolean
  /** It was cut where the space ends, whatever is to stand together. */
  readonly endsAnywhere: boolean
  /** how many of its footnotes were drawn: further ones take room from it */
  readonly footnotes: number
}

interface KnownCut extends CutSpace {
  /** See `versionOf`. */
  readonly version: number
}

/** The spaces that blocks were cut for: each stays as it is when it is to fill the same space again. */
export class KnownCuts {
  readonly #cuts = new WeakMap<Element, KnownCut>()

  has(block: Element, { space, forced, endsAnywhere, footnotes }: CutSpace): boolean {
    const cut = this.#cuts.get(block)
    return (
      cut !== undefined &&
      cut.forced === forced &&
      cut.endsAnywhere === endsAnywhere &&
      cut.footnotes === footnotes &&
      cut.version === versionOf(block) &&
      isSameSpace(cut.space, space)
    )
  }

  add(block: Element, cut: CutSpace): void {
    this.#cuts.set(block, { ...cut, version: versionOf(block) })
  }
}

/**
 * Grows with each change after which the block has to be cut anew. Rows that only came below its others leave the cuts above as
 * they are (`GrowingTable`).
 */
function versionOf(block: Element): number {
  const record = peekRecord(firstSegment(block))
  return (record?.version ?? 0) - (record?.data?.table_appended_count ?? 0)
}
