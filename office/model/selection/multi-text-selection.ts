import type { Node } from '../nodes/node.ts'
import { Slice } from '../nodes/slice.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { isListBlockType } from '../schema/list-block-type.ts'
import { signOf } from '../values/numbers.ts'
import {
  MultiSelection,
  type MultiSelectionClass,
  type MultiSelectionJson,
  type MutableSelectionOptions,
  resolveStored,
  type SelectionOptions,
  type SelectionSource,
} from './multi-selection.ts'
import { adaptSources, selectEach, selectTextAt } from './select-sources.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'
import { UntouchableMixin } from './untouchable-selection.ts'

export class MultiTextSelectionBase extends MultiSelection {
  declare readonly ranges: readonly TextSelection[]
  /** Where a line ends at the head: −1 draws the caret at its end, 1 at the start of the next line. */
  readonly bias: number

  constructor(selections: readonly SingleSelection[], options?: SelectionOptions | null) {
    super(selections, options)
    this.bias = findHeadBias(this.selection(), options?.bias)
  }

  static override fromJSONFailed(
    document: Node,
    { selections, options }: MultiSelectionJson,
  ): MultiSelection | undefined {
    const head = selections.at(-1)?.range[1] ?? 0
    return this.createFailed(resolveStored(document, head), options)
  }

  get isMultiTextSelection(): boolean {
    return true
  }

  override get defaultOptions(): SelectionOptions {
    return { bias: this.bias }
  }

  $anchor(index?: number): ResolvedPos {
    return this.selection(index).$anchor
  }

  $head(index?: number): ResolvedPos {
    return this.selection(index).$head
  }

  anchor(index?: number): number {
    return this.selection(index).anchor
  }

  head(index?: number): number {
    return this.selection(index).head
  }

  /**
   * A selection that leaves or enters a table can't be typed over: its ends move out of the tables.
   */
  override getTypableSelection(): MultiSelection | null {
    const { $from, $to, empty } = this.selection()
    if (empty || $from.findPos('TableCell') === $to.findPos('TableCell')) return this
    const $start = moveOutOfTables($from, -1)
    const $end = moveOutOfTables($to, 1)
    return new TextSelection($start, $end).toMultiSelection() ?? null
  }
}

/**
 * Behind a line break, the caret can only be on the next line. Otherwise it is where `given` says, or else beside the
 * selected text: at the end of the line, unless text was selected backwards.
 */
function findHeadBias({ $head, empty, inverted }: TextSelection, given?: number): number {
  if ($head.atNodeBoundary && $head.nodeBefore?.is('HardBreak')) return 1
  if (given !== undefined) return signOf(given)
  return empty || inverted ? 1 : -1
}

/** An end stays where it is if there is no text outside on its side. */
function moveOutOfTables($end: ResolvedPos, direction: 1 | -1): ResolvedPos {
  const depth = $end.findDepth('Table', { reversed: true })
  if (Number.isNaN(depth)) return $end
  const $outside = $end.shrink(depth - 1, direction > 0)
  return SelectionRange.findFrom($outside, direction, true)?.$from ?? $end
}

export function createAdaptedText(
  type: MultiSelectionClass,
  sources: readonly SelectionSource[],
  options?: SelectionOptions | null,
): MultiSelection | undefined {
  return type._createSelected(adaptSources(type, sources, selectTextAt), options)
}

export class MultiTextSelection extends MultiTextSelectionBase {
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return selection instanceof TextSelection
  }

  static override _createResolved(
    positions: readonly ResolvedPos[],
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const selections = selectEach(positions, selectTextAt)
    if (selections.length < positions.length) return undefined
    return this._createSelected(selections, options)
  }

  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] {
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

    const isPart = $from.sameParent($to) && !($from.atStart && $to.atEnd)
    const copy = block.copy(slice.content, isPart ? withoutList(block) : undefined)
    return new Slice(copy, slice.openLeft + 1, slice.openRight + 1)
  }
}

/** The position behind all nodes at whose end this one is. Otherwise empty pieces of them would be copied. */
function leaveFinishedNodes($from: ResolvedPos): number {
  let { pos } = $from
  for (let depth = $from.depth; depth > 0 && pos === $from.end(depth); depth--) pos++
  return pos
}

/** A part of a list item is no list item. */
function withoutList({ type }: Node): Record<string, null> | undefined {
  if (!isListBlockType(type)) return undefined
  return Object.fromEntries(type.listAttrsList.map(name => [name, null]))
}

/** Text in the previews of styles. */
export class MultiCustomTextSelection extends UntouchableMixin(MultiTextSelection) {
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return selection instanceof TextSelection && selection.$from.parent.is('StyleParagraph')
  }

  static override filterSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    const filtered = super.filterSelections(selections, options)
    return filtered.map(selection =>
      selection instanceof TextSelection ? selection.collapse() : selection,
    )
  }

  get isMultiCustomTextSelection(): boolean {
    return true
  }
}

/** Text that tells what belongs in an empty placeholder. */
export class MultiHolderTextSelection extends UntouchableMixin(MultiTextSelection) {
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return (
      selection instanceof TextSelection &&
      selection.$from.parent.is('HolderParagraph') &&
      selection.$to.parent.is('HolderParagraph')
    )
  }

  get isMultiHolderTextSelection(): boolean {
    return true
  }

  override getTypableSelection(): null {
    return null
  }
}
