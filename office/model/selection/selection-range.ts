import type { Mappable } from '../maps/mappable.ts'
import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { KindRegistry } from './kind-registry.ts'
import type { MultiSelection, SelectionOptions } from './multi-selection.ts'
import type { SingleSelection } from './single-selection.ts'
import type { TextSelection } from './text-selection.ts'

/** Of a text its anchor and head; of a node its two ends, the second −1 once the node is gone. */
export type PosRange = readonly [number, number]

export interface SelectionJson {
  readonly type: string
  readonly range: PosRange
}

export interface SearchOptions {
  /** passes over selectable nodes */
  readonly text_only?: boolean
  /** passes over table cells that a merged cell hides; else the search may go on in the merged cell */
  readonly hidden_cell?: 'skip'
}

/** A plain flag stands for `text_only`. */
export type SearchOptionsLike = SearchOptions | boolean

/**
 * The search for places where a selection may stand. It builds on the kinds of selections, so
 * `selection-kinds.ts` brings it.
 */
export interface SelectionSearch {
  /** The nearest selection on that side of the position; without a direction forward. */
  findFrom(
    $pos: ResolvedPos,
    direction: number | undefined,
    options: true | { readonly text_only: true },
  ): TextSelection | undefined
  findFrom(
    $pos: ResolvedPos,
    direction?: number,
    options?: SearchOptionsLike,
  ): SingleSelection | undefined
  /**
   * On that side, else on the other one, else, unless `noBoundary`, at the document's start or end. Throws where there
   * is none.
   */
  findNear(
    $pos: ResolvedPos,
    direction: number | undefined,
    options: true | { readonly text_only: true },
    noBoundary?: boolean,
  ): TextSelection
  findNear(
    $pos: ResolvedPos,
    direction?: number,
    options?: SearchOptionsLike,
    noBoundary?: boolean,
  ): SingleSelection
  /** The text from the first to the last place for text in the range. */
  findRange($from: ResolvedPos, $to?: ResolvedPos): TextSelection
  findAtStart(document: Node, options?: SearchOptionsLike): SingleSelection | undefined
  findAtEnd(document: Node, options?: SearchOptionsLike): SingleSelection | undefined
  findAtBoundary(
    document: Node,
    direction: number,
    options?: SearchOptionsLike,
  ): SingleSelection | undefined
  /** The first place for text, or else for any selection, at the start of the document. */
  findInitial(document: Node): MultiSelection
}

export interface SelectionClass {
  selectionName: string
  create(
    document: Node,
    from?: number | null,
    to?: number | null,
    noFallback?: boolean,
  ): SingleSelection | undefined
  mapRange(range: PosRange, mapping: Mappable): PosRange
}

const kinds = new KindRegistry<SelectionClass>('SelectionRange')

/** Lets `SelectionRange` declare the static functions of `SelectionSearch`, which other modules add to it. */
class SelectionBase {}

/**
 * One contiguous range of a document. This class alone can be loaded without the kinds of selections,
 * which come with what changes or marks a document.
 */
export abstract class SelectionRange extends (SelectionBase as typeof SelectionBase &
  SelectionSearch) {
  /** The name in JSON. */
  static selectionName = ''

  abstract readonly from: number
  abstract readonly to: number

  static registerJSONType<C extends SelectionClass>(name: string, type: C): C {
    return kinds.register(name, type)
  }

  static getSelectionType(name: string): SelectionClass | undefined {
    return kinds.get(name)
  }

  static requireSelectionType(name: string): SelectionClass {
    return kinds.require(name)
  }

  /** With `noFallback` it is undefined where the document has nothing of the kind at the range. */
  static fromJSON(
    document: Node,
    { type, range }: SelectionJson,
    noFallback?: boolean,
  ): SingleSelection | undefined {
    return kinds.require(type).create(document, range[0], range[1], noFallback)
  }

  static mapJSON(json: SelectionJson, mapping: Mappable): SelectionJson {
    return { ...json, range: kinds.require(json.type).mapRange(json.range, mapping) }
  }

  static mapRange(_range: PosRange, _mapping: Mappable): PosRange {
    throw new Error('Implement this function.')
  }

  getRange(): PosRange {
    return [this.from, this.to]
  }

  toJSON(): SelectionJson {
    const { selectionName } = this.constructor as typeof SelectionRange
    return { type: selectionName, range: this.getRange() }
  }

  /** The selection in the document after a change. */
  map(document: Node, mapping: Mappable, noFallback?: boolean): SingleSelection | undefined {
    const json = SelectionRange.mapJSON(this.toJSON(), mapping)
    return SelectionRange.fromJSON(document, json, noFallback)
  }

  /** What an editor keeps: the selection as one of the kinds that tell what may be done with it. */
  toMultiSelection(_options?: SelectionOptions | null): MultiSelection | undefined {
    throw new Error('Must override me.')
  }
}
