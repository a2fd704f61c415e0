/*
 * Models a run of text by two resolved positions that keep their direction, while the base class
 * gets the same two in document order. `create` turns numbers into positions and hands them to
 * `createResolved`, which decides whether the ends suit a text selection and what to return if
 * not. Collapsing, inverting and expanding leave the instance as it is and return either itself or
 * another one. `getExpandedRange` takes in extendable nodes that hold one end but not the other,
 * and `expand` and `containPos` build on it.
 */
import type { Mappable } from '../maps/mappable.ts'
import type { Node } from '../nodes/node.ts'
import type { ExpandedRange, ResolvedPos } from '../positions/resolved-pos.ts'
import type { NodeType } from '../schema/node-type.ts'
import { emptyObject } from '../values/empty.ts'
import { type PosRange, SelectionRange } from './selection-range.ts'
import { type ContainOptions, type PosComparison, SingleSelection } from './single-selection.ts'

export type SelectionSide = 'from' | 'to' | 'head' | 'anchor'

/**
 * Text from where selecting started, the anchor, to where it ended, the head. Both lie in
 * textblocks.
 */
export class TextSelection extends SingleSelection {
  readonly $anchor: ResolvedPos
  readonly $head: ResolvedPos

  constructor($anchor: ResolvedPos, $head = $anchor) {
    // With anchor 4 and head 2, the base class gets 2 and then 4. Equal positions don't count as
    // inverted.
    const isInverted = $anchor.pos > $head.pos
    super(isInverted ? $head : $anchor, isInverted ? $anchor : $head)
    this.$anchor = $anchor
    this.$head = $head
  }

  static getSelfPropertyName(): string {
    return 'Text'
  }

  static override checkAvailable($pos: ResolvedPos): boolean {
    return $pos.parent.isTextblock
  }

  static override create(
    document: Node,
    anchor?: number | null,
    head?: number | null,
    noFallback?: false,
  ): TextSelection
  static override create(
    document: Node,
    anchor?: number | null,
    head?: number | null,
    noFallback?: boolean,
  ): TextSelection | undefined
  static override create(
    document: Node,
    anchor?: number | null,
    head?: number | null,
    noFallback?: boolean,
  ): TextSelection | undefined {
    // A missing end is passed on unresolved for `createResolved` to fill in. Comparing with null
    // lets position 0 through.
    const $anchor = anchor == null ? anchor : document.resolve(anchor)
    const $head = head == null ? head : document.resolve(head)
    return TextSelection.createResolved($anchor, $head, noFallback)
  }

  /** If an end isn't in text: undefined with `noFallback`, else an empty selection at or near the head. */
  static override createResolved(
    $anchor: ResolvedPos | null | undefined,
    $head?: ResolvedPos | null,
    noFallback?: false,
  ): TextSelection
  static override createResolved(
    $anchor: ResolvedPos | null | undefined,
    $head?: ResolvedPos | null,
    noFallback?: boolean,
  ): TextSelection | undefined
  static override createResolved(
    $anchor: ResolvedPos | null | undefined,
    $head?: ResolvedPos | null,
    noFallback?: boolean,
  ): TextSelection | undefined {
    const $end = $head ?? $anchor
    if (!$end) throw new Error('One should give at least `anchor` or `head`.')
    const $start = $anchor ?? $end
    const isHeadInText = TextSelection.checkAvailable($end)
    if (isHeadInText && TextSelection.checkAvailable($start)) return new TextSelection($start, $end)
    if (noFallback) return undefined
    // A head in text wins over an anchor outside it: the selection collapses there. Only a head
    // outside text starts a search.
    return isHeadInText ? new TextSelection($end) : SelectionRange.findNear($end, 1, true)
  }

  static override mapRange([anchor, head]: PosRange, mapping: Mappable): PosRange {
    return [mapping.map(anchor), mapping.map(head)]
  }

  get anchor(): number {
    return this.$anchor.pos
  }

  get head(): number {
    return this.$head.pos
  }

  get inverted(): boolean {
    return this.anchor > this.head
  }

  override getRange(): PosRange {
    return [this.anchor, this.head]
  }

  getSidePos(side: SelectionSide): ResolvedPos {
    if (side === 'from') return this.$from
    if (side === 'to') return this.$to
    if (side === 'head') return this.$head
    if (side === 'anchor') return this.$anchor
    // For apps that no compiler has checked.
    throw new RangeError(`Invalid side: ${side}`)
  }

  isSpanningTextblock(): boolean {
    return !this.$from.sameParent(this.$to)
  }

  collapse(side: SelectionSide = 'head'): TextSelection {
    return this.empty ? this : new TextSelection(this.getSidePos(side))
  }

  invert(): TextSelection {
    return this.empty ? this : new TextSelection(this.$head, this.$anchor)
  }

  /**
   * With `bias` 0 both ends belong to the range. For 2 to 4, a negative bias leaves out 2 and a
   * positive one 4, so an empty selection contains its own position only with `bias` 0.
   */
  override containPos(pos: number, options: ContainOptions = emptyObject): boolean {
    const { bias = 0, useExpandedRange = false } = options
    const { $from, $to } = useExpandedRange ? this.getExpandedRange() : this
    const isAfterStart = pos > $from.pos || (pos === $from.pos && bias >= 0)
    const isBeforeEnd = pos < $to.pos || (pos === $to.pos && bias <= 0)
    return isAfterStart && isBeforeEnd
  }

  /**
   * Once direction and length are equal, comparing the starts settles the ends too.
   */
  protected override sameRange(other: this, comparison: PosComparison): boolean {
    return (
      this.inverted === other.inverted &&
      this.to - this.from === other.to - other.from &&
      this.$from[comparison](other.$from)
    )
  }

  /** A table that the selection only enters belongs to it whole. */
  override getExpandedRange(): ExpandedRange {
    // Nodes at the common depth or above hold both ends. Starting one deeper leaves out a table
    // that the whole selection lies in.
    const lowest = this.commonDepth() + 1
    const fromDepth = findExtendableDepth(this.$from, lowest)
    const toDepth = findExtendableDepth(this.$to, lowest)
    return {
      $from: fromDepth === undefined ? this.$from : this.$from.shrink(fromDepth - 1),
      $to: toDepth === undefined ? this.$to : this.$to.shrink(toDepth - 1, true),
    }
  }

  /**
   * Moves the ends out of the tables that the selection only enters, to the next place outside:
   * both, or with a negative direction only the anchor, with a positive one only the head.
   */
  expand(direction = 0): TextSelection {
    const { inverted, $anchor, $head } = this
    const { $from, $to } = this.getExpandedRange()
    // The anchor's way out: backwards when it comes first, forwards when the selection is
    // inverted. The head goes the opposite way.
    const outwards = inverted ? 1 : -1
    const $newAnchor = direction <= 0 ? pushOut($anchor, inverted ? $to : $from, outwards) : $anchor
    const $newHead = direction >= 0 ? pushOut($head, inverted ? $from : $to, -outwards) : $head
    // Comparing by identity works because `pushOut` returns the very object it was given when that
    // end needn't move.
    if ($newAnchor === $anchor && $newHead === $head) return this
    // If a new end doesn't lie in text, the selection stays as it was.
    return TextSelection.createResolved($newAnchor, $newHead, true) ?? this
  }
}

interface ExtendableType extends NodeType {
  readonly selectionExtendable: boolean
}

function isExtendable(type: NodeType): boolean {
  return 'selectionExtendable' in type && (type as ExtendableType).selectionExtendable
}

/**
 * Climbs from the deepest node, so of several nested extendable nodes the innermost is found, and
 * none above `lowest`.
 */
function findExtendableDepth($pos: ResolvedPos, lowest: number): number | undefined {
  for (let depth = $pos.deepest(); depth >= lowest; depth--) {
    if (isExtendable($pos.node(depth).type)) return depth
  }
  return undefined
}

/**
 * When the search finds nothing, the expanded position itself is returned, which `expand` still
 * has tested for being in text.
 */
function pushOut($end: ResolvedPos, $expanded: ResolvedPos, direction: number): ResolvedPos {
  if ($expanded.pos === $end.pos) return $end
  return SelectionRange.findFrom($expanded, direction)?.$from ?? $expanded
}
