import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { signOf } from '../values/numbers.ts'
import {
  MultiSelection,
  type MultiSelectionJson,
  resolveStored,
  type SelectionOptions,
} from './multi-selection.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'

/** Selected text: where it begins and ends, and where its caret is drawn. Apps know it beside `MultiTextSelection`. */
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
