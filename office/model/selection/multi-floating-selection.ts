/*
 * Holds selected objects of a slide and keeps the set consistent. Two or more are admitted only
 * from one slide; then they stand as members of one group or are replaced by their outermost
 * groups. The walks over objects start at `iterateFloatings`, which also enters groups, and
 * `forEachBox` builds on `forEachFloating`. The second class adds the place where typing goes on,
 * and JSON with absolute transforms.
 */
import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import type { Node } from '../nodes/node.ts'
import type { SliceJson } from '../nodes/node-json.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { visitEach } from '../values/visit-each.ts'
import { liesInside } from './lies-inside.ts'
import { MultiSpecialNodeSelection } from './multi-node-selection.ts'
import {
  MultiSelection,
  type MutableSelectionOptions,
  type SelectionOptions,
  type SelectionSource,
} from './multi-selection.ts'
import type { PlacedObject } from './placed-object.ts'
import { isObjectGroup, isTableBox, type SlideJsonOptions } from './presentation-parts.ts'
import { selectEach, selectNode } from './select-sources.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'

type ObjectVisitor<R> = (node: Node, pos: number) => R

/** Objects that lie on a slide. */
export class MultiFloatingSelectionBase extends MultiSpecialNodeSelection {
  static override checkNode(node: Node): boolean {
    return node.is('FloatingObject')
  }

  static override filterSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    const filtered = super.filterSelections(selections, options)
    // A lone object skips the checks below, so a single member of a group stays selected as it is.
    if (filtered.length < 2) return filtered
    // Objects from different slides give an empty list: the whole set is refused, and no slide is
    // preferred.
    return this.checkSameSlide(filtered) ? this.filterSelectionsInsideGroup(filtered, options) : []
  }

  static checkSameSlide(selections: readonly SingleSelection[]): boolean {
    return liesInside('AbstractSlide', selections)
  }

  /**
   * Members are selected together only within one group; else their outermost groups take their
   * place.
   */
  static filterSelectionsInsideGroup(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions = {},
  ): readonly SingleSelection[] {
    // The depth is taken from the first object and used for all. An empty list gives undefined
    // here; that and a NaN depth leave the selections as they are.
    const container = selections[0]?.$from.findDepth('ContentContainer', { excludeSelf: true })
    if (container === undefined || Number.isNaN(container)) return selections
    const isTopLevel = ({ $from }: SingleSelection) => $from.depth === container
    if (selections.every(isTopLevel)) return selections

    // Cut down to the container's depth, a position becomes that of the outermost object around
    // it. A top-level object keeps its own.
    const $objects = selections.map(({ $from }) => $from.shrink(container))
    // Equal outermost positions are not enough: a group selected along with its own member also
    // gives them. Since the group is top-level, the set then goes on to the last line, where the
    // group takes the member's place.
    const isOneGroup =
      !selections.some(isTopLevel) && $objects.every(({ pos }) => pos === $objects[0]!.pos)
    if (isOneGroup) return this.flattenGroupSelections(selections, options)
    // Two members of one group and an object beside it give the group's position twice; the
    // inherited filter keeps one of them. Calling `this.filterSelections` instead would lead back
    // into this method.
    return super.filterSelections(selectEach($objects, selectNode), options)
  }

  /** A group inside a group is selected by its boxes. */
  static flattenGroupSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions = {},
  ): readonly SingleSelection[] {
    const flattened = selections.flatMap(selection => {
      const { $from } = selection
      const { self: group, parent } = $from
      // A group is opened only if its parent is a group too; boxes and outermost groups pass
      // through unchanged.
      if (!group || !isObjectGroup(group) || !isObjectGroup(parent)) return [selection]
      const $boxes: ResolvedPos[] = []
      group.forEachBox((_box, offset) => {
        $boxes.push($from.extend(offset))
      })
      return selectEach<SingleSelection>($boxes, selectNode)
    })
    // An inner group may have been selected together with one of its boxes, which then occurs
    // twice until this filter has run.
    return super.filterSelections(flattened, options)
  }

  /**
   * A position somewhere inside an object is moved out to the object; without one around it there
   * is nothing to adapt.
   */
  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] | null {
    const $object = $pos.maybeShrink('FloatingObject')
    return $object && [$object]
  }

  static override createFailed(
    $pos: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return MultiSelection.requireSelectionType('slide_content').createFailed($pos, options)
  }

  get isMultiFloatingSelection(): boolean {
    return true
  }

  /** Each object, and after a group everything in it. */
  *iterateFloatings(): Generator<PlacedObject, void> {
    for (const { node, from } of this.ranges) {
      yield { node, pos: from }
      if (!isObjectGroup(node)) continue
      // The callback cannot yield for the generator, so the members are gathered first.
      const members: PlacedObject[] = []
      node.forEachFloating((member, offset) => {
        // `from` lies before the group and its content starts one further: a member at offset 3 of
        // a group at 10 is at 14.
        members.push({ node: member, pos: from + 1 + offset })
      })
      yield* members
    }
  }

  /** With `stopOnResult` the first result other than null or undefined ends the walk. */
  forEachFloating<R>(
    visit: ObjectVisitor<R>,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    // The list is complete before the first visit, so stopping on a result spares visits, not the
    // gathering.
    const objects = Array.from(this.iterateFloatings(), ({ node, pos }) => [node, pos] as const)
    return visitEach(objects, visit, receiver, stopOnResult)
  }

  /** Like `forEachFloating`, without the groups themselves. */
  forEachBox<R>(visit: ObjectVisitor<R>, receiver?: unknown, stopOnResult = false): R | undefined {
    // The receiver is applied here, as `forEachFloating` gets none. A group answers undefined,
    // which doesn't count as a result, so the walk goes on to its members even with
    // `stopOnResult`.
    const visitBox = (node: Node, pos: number) =>
      isObjectGroup(node) ? undefined : visit.call(receiver, node, pos)
    return this.forEachFloating(visitBox, undefined, stopOnResult)
  }
}

/** The same, with what editors do with it: apps know both classes. */
export class MultiFloatingSelection extends MultiFloatingSelectionBase {
  /** For editors; nothing here reads it. In JSON the kind is "floating". */
  static readonly type = 'floating_object'

  override get typable(): boolean {
    const node = this.node()
    return (
      this.single && node.is('WithTextBox') && !node.is('MasterHolder') && !node.is('LayoutHolder')
    )
  }

  /** The end of the object's text; in a table that of its first row. */
  override getTypableSelection(): MultiSelection | null {
    if (!this.typable) return null
    const { node, $from, $to } = this.selection()
    const $end = isTableBox(node)
      ? $from.extend(node.getTextBlockData().offset).extendIndex([0, 0]).plusOne()
      : $to
    // The search runs backwards, so from behind an object it meets the end of the content first.
    return SelectionRange.findFrom($end, -1, true)?.toMultiSelection() ?? null
  }

  /** Where the objects lie on the slide, not in their group. */
  override contentToJSON(options?: JsonConversionOptions): SliceJson | null {
    // The flag comes after the spread, so it wins over a value in `options`.
    const absolute: SlideJsonOptions = { ...options, use_abs_transform: true }
    return super.contentToJSON(absolute)
  }
}
