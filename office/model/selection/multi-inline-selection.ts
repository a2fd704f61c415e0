/*
 * Sorts selected `Inline` nodes by where they stand: outside an `Invisible` parent they are inline
 * nodes, inside one they are break graphs. Both kinds find their place for typing through
 * `findShapeText`. Page numbers are a kind of their own that also accepts the text around them;
 * `filterSelections` turns a lone text selection into a node selection before it is held.
 */
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import type { KindName } from '../schema/kinds.ts'
import { MultiNodeSelection } from './multi-node-selection.ts'
import type {
  MultiSelection,
  MutableSelectionOptions,
  SelectionOptions,
  SelectionSource,
} from './multi-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { createAdaptedText } from './select-sources.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'
import { UntouchableMixin } from './untouchable-selection.ts'

function isIn($pos: ResolvedPos, name: KindName): boolean {
  return $pos.parent.is(name)
}

/** The last place for text inside the shape, where typing goes on. */
function findShapeText({ node, $from }: NodeSelection): MultiSelection | null {
  // `$from` lies before the shape, so extending it by the content size reaches the end of the
  // content, from where the search runs backwards.
  const $end = $from.extend(node.getContentSize())
  const found = SelectionRange.findFrom($end, -1, true)?.toMultiSelection()
  // The search can also end at a selection of another kind, which counts as no place for typing.
  return found?.is('Text') ? found : null
}

/** An object that stands in the text. */
export class MultiInlineNodeSelection extends MultiNodeSelection {
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return (
      selection instanceof NodeSelection &&
      selection.node.is('Inline') &&
      !isIn(selection.$from, 'Invisible')
    )
  }

  get isMultiInlineNodeSelection(): boolean {
    return true
  }

  /**
   * Of several held objects the current one decides; in a schema of another name even a shape
   * takes no typing.
   */
  override get typable(): boolean {
    return this.schema.name === 'document' && this.node().is('Shape')
  }

  override getTypableSelection(): MultiSelection | null {
    return this.typable ? findShapeText(this.selection()) : null
  }
}

/** A page number, also when the text around it is selected. */
export class MultiPageNumberSelection extends UntouchableMixin(MultiInlineNodeSelection) {
  /**
   * Text is let in although the kind holds nodes, because `filterSelections` converts it
   * afterwards.
   */
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    if (isPageNumberText(selection)) return true
    return (
      selection instanceof NodeSelection &&
      selection.node.is('PageNumberText') &&
      !isIn(selection.$from, 'Invisible')
    )
  }

  static override filterSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    const [first, ...others] = selections
    const isText = first && others.length === 0 && isPageNumberText(first)
    // Text is selected right before or behind the page number, because the block around it holds nothing else.
    const nodes = isText ? [NodeSelection.createResolved(first.$from.minusOne())] : selections
    // Several selections pass only if all of them are nodes; a single text among them empties the
    // whole list.
    return nodes.every(selection => selection instanceof NodeSelection)
      ? super.filterSelections(nodes, options)
      : []
  }

  /**
   * Takes the place of the inherited step, which works with `selectNode` alone, as this kind
   * accepts text too.
   */
  static override _createAdapted(
    sources: readonly SelectionSource[],
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return createAdaptedText(this, sources, options)
  }

  get isMultiPageNumberSelection(): boolean {
    return true
  }
}

/**
 * Both ends are checked, so text that starts in the block and runs out of it doesn't count.
 */
function isPageNumberText(selection: SingleSelection): selection is TextSelection {
  return (
    selection instanceof TextSelection &&
    isIn(selection.$from, 'PageNumberBlock') &&
    isIn(selection.$to, 'PageNumberBlock')
  )
}

/** An object that is bound to a page, not to the text: the document's "invisible" node holds all of these. */
export class MultiBreakGraphSelection extends MultiNodeSelection {
  /**
   * The same nodes as for `MultiInlineNodeSelection` with the opposite demand on the parent, so no
   * selection passes both checks.
   */
  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return (
      selection instanceof NodeSelection &&
      selection.node.is('Inline') &&
      isIn(selection.$from, 'Invisible')
    )
  }

  get isMultiBreakGraphSelection(): boolean {
    return true
  }

  override get pastable(): boolean {
    return false
  }

  override get spellCheckable(): boolean {
    return false
  }

  /**
   * This also keeps the base constructor from looking for an editable area, so `$editor` is null.
   */
  override get insideEditor(): boolean {
    return false
  }

  /**
   * A shape is enough here, whatever the schema is called.
   */
  override get typable(): boolean {
    return this.node().is('Shape')
  }

  override getTypableSelection(): MultiSelection | null {
    return this.typable ? findShapeText(this.selection()) : null
  }
}
