/*
 * Makes text selections from positions or other selections, derives changed ones from the current
 * range, and turns that range into a slice for copying. Changes go through `replaceRange`, which
 * leaves the old object untouched and returns it when nothing differs. Copying works on the
 * current range alone.
 */
import type { Node } from '../nodes/node.ts'
import { Slice } from '../nodes/slice.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { isListBlockType } from '../schema/list-block-type.ts'
import type {
  MultiSelection,
  MultiSelectionClass,
  SelectionOptions,
  SelectionSource,
} from './multi-selection.ts'
import { MultiTextSelectionBase } from './multi-text-selection-base.ts'
import { createAdaptedText, selectEach, selectTextAt } from './select-sources.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'

/** Selected text, with how it is found, changed and copied. */
export class MultiTextSelection extends MultiTextSelectionBase {
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return selection instanceof TextSelection
  }

  static override _createResolved(
    positions: readonly ResolvedPos[],
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const selections = selectEach(positions, selectTextAt)
    // One position without a result discards the rest too; undefined lets `createResolved` go on
    // to `_createAdapted`, unless fallback is off.
    if (selections.length < positions.length) return undefined
    return this._createSelected(selections, options)
  }

  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] {
    // Never null, so `adaptTextSelection` yields two sources for a text selection, the head's
    // first.
    return [SelectionRange.findNear($pos, 1, undefined, true)]
  }

  static override _createAdapted(
    sources: readonly SelectionSource[],
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return createAdaptedText(this, sources, options)
  }

  replaceRange(selection?: TextSelection | null): MultiSelection {
    if (!selection || selection.eq(this.selection())) return this
    const type = this.constructor as MultiSelectionClass
    // No options are passed, so the bias isn't carried over but worked out anew from the new
    // range. Other ranges are dropped, and a refused selection leaves this one in place.
    return type.createSelected([selection], true) ?? this
  }

  collapse(): MultiSelection {
    return this.replaceRange(this.selection().collapse())
  }

  invert(): MultiSelection {
    return this.replaceRange(this.selection().invert())
  }

  expand(direction?: number): MultiSelection {
    return this.replaceRange(this.selection().expand(direction))
  }

  /**
   * Text of a single block is copied with the block, so that pasting it can keep the block's
   * format.
   */
  override contentToSlice(): Slice {
    const selection = this.selection()
    if (selection.empty) return Slice.empty
    const { $from, $to } = selection.getExpandedRange()
    const slice = selection.root.slice(leaveFinishedNodes($from), $to.pos)
    const block = slice.possibleParent
    if (!block?.isTextblock) return slice

    // In a block "abc", copying "b" is a part and clears the list attributes, while copying all
    // three letters keeps them.
    const isPart = $from.sameParent($to) && !($from.atStart && $to.atEnd)
    const copy = block.copy(slice.content, isPart ? withoutList(block) : undefined)
    // The added block is one more level at both ends: a slice open by 0 and 0 becomes open by 1
    // and 1.
    return new Slice(copy, slice.openLeft + 1, slice.openRight + 1)
  }
}

/** The position behind all nodes at whose end this one is. Otherwise empty pieces of them would be copied. */
function leaveFinishedNodes($from: ResolvedPos): number {
  let { pos } = $from
  // With depth 2, `end(2)` 5 and `end(1)` 6, position 5 moves to 6 and then 7. Depth 0 is left out
  // because nothing lies behind the root.
  for (let depth = $from.depth; depth > 0 && pos === $from.end(depth); depth--) pos++
  return pos
}

/** A part of a list item is no list item. */
function withoutList({ type }: Node): Record<string, null> | undefined {
  if (!isListBlockType(type)) return undefined
  return Object.fromEntries(type.listAttrsList.map(name => [name, null]))
}
