import { clamp } from 'es-toolkit'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ShiftPosMap } from '#office/model/maps/shift-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { DepthInfo } from '#office/model/positions/depth-info.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { PathStep } from './path-step.ts'
import type { PreparedStep, Step, StepJson, StepOutcome } from './step.ts'

/** Moves a node to another place among its siblings. */
export class OrderNodeStep extends PathStep {
  /** the node's index after the move; one past the end is the end */
  readonly index: number
  /**
   * Where the sibling starts that the node is to stand before, or where the one ends that it is to stand
   * after. By the time that the step is applied, others may have changed what is at the index.
   */
  readonly next: number | undefined
  readonly previous: number | undefined
  /**
   * what the document's attributes say, by place, about the siblings that the move passes (`placesBetween`); only steps that
   * undo others have it
   */
  readonly places: AttrValues | undefined

  constructor(
    from: number,
    to: number,
    index: number,
    next?: number,
    previous?: number,
    places?: AttrValues,
  ) {
    super(from, to)
    this.index = index
    this.next = next
    this.previous = previous
    this.places = places
  }

  static override fromJSON(_schema: Schema, json: StepJson): OrderNodeStep {
    return new OrderNodeStep(
      json.from as number,
      json.to as number,
      json.index as number,
      json.next as number | undefined,
      json.previous as number | undefined,
      json.places as AttrValues | undefined,
    )
  }

  /** Works out `index`, since others who get the step may go by that alone. */
  override doPrepare(doc: RootNode): PreparedStep {
    const place = this.next ?? this.previous
    const $pos = place === undefined ? null : this.checkResolvedPos(doc, this.from, this.to)
    return { step: $pos ? this.with({ index: this.#indexAt(doc, place!, $pos) }) : this }
  }

  #indexAt(doc: RootNode, place: number, $pos: ResolvedPos): number {
    const own = $pos.index()
    // The node has come into another parent, where it stays as it is.
    if (place < $pos.start() || place > $pos.end()) return own
    const $place = doc.resolve(place)
    // What was before the node has come into another parent, and no longer tells where the node was.
    if (this.next === undefined && $place.depth > $pos.depth) return this.index
    const index = $place.index($pos.depth)
    return index > own ? index - 1 : index
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return 'No valid node in given from.'
    const { oldIndex, newIndex } = this.#indexesOf(info)
    if (oldIndex === newIndex) return doc

    const { $pos, node } = info
    const { parent } = $pos
    // Nodes that are new get their derived state worked out, also those that are mere copies. The moved node needs that, as
    // its state may depend on what stands before it.
    const content = parent.content
      .replaceChild(oldIndex, node.copy(node.content))
      .moveTo(oldIndex, newIndex)
    if (!parent.type.validContent(content, parent.attrs)) {
      return `Invalid order of content for node ${parent.name}`
    }
    const first = Math.min(oldIndex, newIndex)
    const end = Math.max(oldIndex, newIndex) + 1
    const start = $pos.start()
    // `count` is how many siblings there were: what the places say is only true if no other one has come in between.
    const places = this.places?.count === end - first ? this.places : undefined
    const moved = Slice.from(content.cutByIndex(first, end)).withPlaces(places)
    return doc.replace(start + parent.offsetAt(first), start + parent.offsetAt(end), moved)
  }

  #indexesOf({ $pos }: DepthInfo): { readonly oldIndex: number; readonly newIndex: number } {
    const last = $pos.parent.childCount - 1
    return { oldIndex: $pos.index(), newIndex: clamp(this.index, 0, last) }
  }

  protected override doCreatePosMap(doc: RootNode): StepMap {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return ShiftPosMap.empty
    const { oldIndex, newIndex } = this.#indexesOf(info)
    if (oldIndex === newIndex) return ShiftPosMap.empty

    const { $pos, node, pos } = info
    const target =
      oldIndex < newIndex
        ? $pos.parent.offsetAt(newIndex + 1) - node.nodeSize
        : $pos.parent.offsetAt(newIndex)
    return new ShiftPosMap([pos, node.nodeSize, $pos.start() + target])
  }

  protected override doInvert(doc: RootNode): Step | null {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return null
    const posMap = this.posMap(doc)
    const { from, to } = this.mapNodeResult(posMap, this.from, this.to)
    const { oldIndex, newIndex } = this.#indexesOf(info)
    const { parent } = info.$pos
    const previous = posMap.mapNode(this.from, -1)
    const start = info.$pos.start()
    const places = doc.type.placesBetween(
      doc,
      start + parent.offsetAt(Math.min(oldIndex, newIndex)),
      start + parent.offsetAt(Math.max(oldIndex, newIndex) + 1),
    )
    return new OrderNodeStep(from, to, oldIndex, undefined, previous, places)
  }

  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = this.mapNodeResult(mapping, this.from, this.to)
    const next = this.next === undefined ? undefined : mapping.mapNode(this.next, 1)
    const previous = this.previous === undefined ? undefined : mapping.mapNode(this.previous, -1)
    return deleted ? null : this.with({ from, to, next, previous })
  }
}

OrderNodeStep.register('orderNode')
