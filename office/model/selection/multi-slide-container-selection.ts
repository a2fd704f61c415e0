/*
 * Selects the node that holds the slides as a single unit, and gives way to the slide kind as soon
 * as that node has children. The switch happens in `fromJSONSucc`, which `map` also reaches
 * because it goes through JSON, so inserting a first slide moves the selection onto it.
 */
import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { MultiSpecialNodeSelection } from './multi-node-selection.ts'
import {
  MultiSelection,
  type MultiSelectionJson,
  type SelectionOptions,
  type SelectionSource,
} from './multi-selection.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'

/** The place for slides, while it has none. */
export class MultiSlideContainerSelection extends MultiSpecialNodeSelection {
  static override checkNode(node: Node): boolean {
    return node.is('SlideContainer')
  }

  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] | null {
    const $container = $pos.maybeShrink('SlideContainer')
    return $container && [$container]
  }

  /** Once there are slides, the first one is selected instead. */
  static override fromJSONSucc(
    document: Node,
    json: MultiSelectionJson,
    selections: readonly SingleSelection[],
  ): MultiSelection | undefined {
    const $container = selections.at(-1)?.$from
    const container = $container?.self
    if (!container || !this.checkNode(container) || container.childCount === 0) {
      return super.fromJSONSucc(document, json, selections)
    }
    const type = MultiSelection.requireSelectionType('slide')
    // The false lets `createResolved` go on to adapting if nothing can be selected at index 0.
    return type.createResolved([$container.extendIndex(0)], false, json.options)
  }

  static override createFailed(
    $pos: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    // `MultiSlideSelection.createFailed` sends an empty container to this kind. Handing over to
    // the slide kinds from here, as `MultiSelection.createFailed` can do, might therefore go round
    // without end.
    return SelectionRange.findNear($pos).toMultiSelection(options)
  }

  get isMultiSlideContainerSelection(): boolean {
    return true
  }

  override get supportMulti(): boolean {
    return false
  }

  override get copyable(): boolean {
    return false
  }
}
