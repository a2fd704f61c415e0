/*
 * Ties the kinds of selections to the base classes, which can thus be loaded without them.
 * Importing it is enough: as it loads, it registers the JSON names and adds the members whose code
 * needs concrete kinds. It has to load before selections are read from JSON or converted, since
 * `toMultiSelection` as inherited from `SelectionRange` throws. An editor's first selection comes
 * from `getInitialSelection`, which takes the schema's own function or else `findInitial`.
 */
import './find-selection.ts'
import { mixinClassMembers, mixinMembers } from '../mixins/mixin.ts'
import type { RootNode } from '../nodes/root-node.ts'
import { Schema } from '../schema/schema.ts'
import { MultiCellSelection } from './multi-cell-selection.ts'
import { MultiCustomTextSelection } from './multi-custom-text-selection.ts'
import { MultiFloatingSelection } from './multi-floating-selection.ts'
import { MultiHolderTextSelection } from './multi-holder-text-selection.ts'
import {
  MultiBreakGraphSelection,
  MultiInlineNodeSelection,
  MultiPageNumberSelection,
} from './multi-inline-selection.ts'
import { MultiHolderListSelection, MultiListSelection } from './multi-list-selection.ts'
import { MultiNodeSelection, MultiSpecialNodeSelection } from './multi-node-selection.ts'
import { createMultiSelectionFor, MultiSelection } from './multi-selection.ts'
import { MultiSlideContainerSelection } from './multi-slide-container-selection.ts'
import { MultiSlideContentSelection } from './multi-slide-content-selection.ts'
import { MultiSlideSelection } from './multi-slide-selection.ts'
import { MultiSlideSeparatorSelection } from './multi-slide-separator-selection.ts'
import { MultiTextSelection } from './multi-text-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { SelectionRange, type SelectionSearch } from './selection-range.ts'
import { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'

// All kinds of selections, by their names in JSON. Readers of documents do without: they select with the browser.

declare module '../schema/schema.ts' {
  interface Schema {
    /** Where a person begins in the document. */
    getInitialSelection(root: RootNode): MultiSelection
  }
}

declare module '../schema/schema-spec.ts' {
  interface SpecExtras {
    /**
     * `this: void` because the function is taken off the spec and called without a receiver.
     */
    readonly getInitialSelection?: (this: void, root: RootNode) => MultiSelection
  }
}

// These names are for single ranges. In the JSON of a multi-selection they stand in the inner
// `selections`, while the outer `type` is one of the names registered on `MultiSelection`, so
// `text` and `node` can occur at both levels.
SelectionRange.registerJSONType('text', TextSelection)
SelectionRange.registerJSONType('node', NodeSelection)

// A name ends up as `type` in the JSON, so renaming one cuts off the JSON written before.
MultiSelection.registerJSONType('text', MultiTextSelection)
MultiSelection.registerJSONType('style_text', MultiCustomTextSelection)
MultiSelection.registerJSONType('holder_text', MultiHolderTextSelection)
MultiSelection.registerJSONType('node', MultiNodeSelection)
MultiSelection.registerJSONType('inline_node', MultiInlineNodeSelection)
MultiSelection.registerJSONType('page_num', MultiPageNumberSelection)
MultiSelection.registerJSONType('break_graph', MultiBreakGraphSelection)
MultiSelection.registerJSONType('list', MultiListSelection)
MultiSelection.registerJSONType('holder_list', MultiHolderListSelection)
MultiSelection.registerJSONType('special_node', MultiSpecialNodeSelection)
MultiSelection.registerJSONType('cell', MultiCellSelection)
MultiSelection.registerJSONType('floating', MultiFloatingSelection)
MultiSelection.registerJSONType('slide', MultiSlideSelection)
MultiSelection.registerJSONType('slide_separator', MultiSlideSeparatorSelection)
MultiSelection.registerJSONType('slide_content', MultiSlideContentSelection)
MultiSelection.registerJSONType('slide_container', MultiSlideContainerSelection)

/**
 * `ThisType` lets the compiler treat `this` as the selection that the method is called on, though
 * the method is written in a plain object.
 */
const selectionMembers: Pick<SingleSelection, 'toMultiSelection'> & ThisType<SingleSelection> = {
  toMultiSelection(options) {
    return createMultiSelectionFor(this, options)
  },
}

mixinClassMembers(SingleSelection, selectionMembers)

// `findInitial` is static, so it goes on the class itself. The first search, with `true`, passes
// over selectable nodes, so a picture before the first paragraph doesn't win over the text. The
// `??` in the return also steps in when `toMultiSelection` gives undefined.
mixinMembers(SelectionRange, {
  findInitial(document) {
    const found = SelectionRange.findAtStart(document, true) ?? SelectionRange.findAtStart(document)
    // A document with no place for a selection opens too: its start stands in for one.
    return (
      found?.toMultiSelection() ?? new MultiTextSelection([new TextSelection(document.resolve(0))])
    )
  },
} satisfies Pick<SelectionSearch, 'findInitial'>)

mixinClassMembers(Schema, {
  getInitialSelection(root: RootNode) {
    // `find` is called without a receiver. That works for `findInitial` because it names
    // `SelectionRange` instead of using `this`.
    const find = this.spec.getInitialSelection ?? SelectionRange.findInitial
    return find(root)
  },
})
