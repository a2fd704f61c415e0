import type { Mappable } from '../maps/mappable.ts'
import type { Node } from '../nodes/node.ts'
import { ResolvedPos } from '../positions/resolved-pos.ts'
import { KindRegistry } from './kind-registry.ts'
import { MultiSelectionBase } from './multi-selection-base.ts'
import { type SelectionJson, SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'

/** What the kinds keep in addition to the selections. Each reads and writes its own. */
export interface SelectionOptions {
  /** of text: the side to which the head leans; of a gap between slides: the side of the selected slide */
  readonly bias?: number
  /** of a list paragraph: it stands for all of its list and level */
  readonly whole?: boolean
  /** of table cells, from the anchor to the head: −1 or 1 */
  readonly dir_col?: number
  readonly dir_row?: number
  /** of table cells: the text position at which selecting started */
  readonly anchor?: number
  /** of a gap between slides: the section that starts there */
  readonly sectionId?: string | null
  /** of slides: leaves out their master and layout */
  readonly skip_master_tracking?: boolean
}

/** The options of a selection in the making, which a kind's filter may add to. */
export type MutableSelectionOptions = {
  -readonly [K in keyof SelectionOptions]: SelectionOptions[K]
}

export interface MultiSelectionJson {
  readonly type: string
  /** the current one last */
  readonly selections: readonly SelectionJson[]
  readonly options: SelectionOptions | null
}

/** A kind can be made from positions, from selections, or from both. */
export type SelectionSource = ResolvedPos | SingleSelection

export type MultiSelectionClass = typeof MultiSelection

const kinds = new KindRegistry<MultiSelectionClass>('MultiSelection')

/** The kinds that a single selection may become; the first one that takes it wins. */
const kindOrder = [
  'cell',
  'holder_list',
  'holder_text',
  'style_text',
  'page_num',
  'inline_node',
  'text',
  'list',
  'floating',
  'slide',
  'slide_container',
  'break_graph',
  'node',
]

/**
 * The base of all kinds, and how each makes its selections. The steps that begin with an underscore
 * are for the kinds to override; the ones without add what is done where a kind can't make any.
 */
export class MultiSelection extends MultiSelectionBase {
  /** The name in JSON. */
  static selectionName = ''

  constructor(selections: readonly SingleSelection[], _options?: SelectionOptions | null) {
    super(selections)
  }

  static registerJSONType<C extends MultiSelectionClass>(name: string, type: C): C {
    return kinds.register(name, type)
  }

  static getSelectionType(name: string): MultiSelectionClass | undefined {
    return kinds.get(name)
  }

  static requireSelectionType(name: string): MultiSelectionClass {
    return kinds.require(name)
  }

  static fromRange(
    selection: SingleSelection,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return createMultiSelectionFor(selection, options)
  }

  /** Selections that no longer fit the document are dropped. */
  static fromJSON(
    document: Node,
    json: MultiSelectionJson,
    noFallback = false,
  ): MultiSelection | undefined {
    const type = MultiSelection.requireSelectionType(json.type)
    const selections = json.selections
      .filter(({ range }) => Math.max(...range) <= document.getContentSize())
      .map(entry => SelectionRange.fromJSON(document, entry, true))
      .filter(selection => selection !== undefined)
    if (selections.length > 0) return type.fromJSONSucc(document, json, selections)
    return noFallback ? undefined : type.fromJSONFailed(document, json)
  }

  static fromJSONSucc(
    document: Node,
    json: MultiSelectionJson,
    selections: readonly SingleSelection[],
  ): MultiSelection | undefined {
    return (
      this.createSelected(selections, true, json.options) ?? this.fromJSONFailed(document, json)
    )
  }

  static fromJSONFailed(_document: Node, _json: MultiSelectionJson): MultiSelection | undefined {
    throw new Error('Implement me.')
  }

  static mapJSON(json: MultiSelectionJson, mapping: Mappable): MultiSelectionJson {
    return MultiSelection.requireSelectionType(json.type)._mapJSON(json, mapping)
  }

  static _mapJSON(json: MultiSelectionJson, mapping: Mappable): MultiSelectionJson {
    const selections = json.selections.map(entry => SelectionRange.mapJSON(entry, mapping))
    return { ...json, selections }
  }

  static checkSelectionAvailable(_selection: SingleSelection): boolean {
    return false
  }

  /** All of the selections or none. */
  static filterSelections(
    selections: readonly SingleSelection[],
    _options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    return selections.every(selection => this.checkSelectionAvailable(selection)) ? selections : []
  }

  static createSelected(
    selections: readonly SingleSelection[],
    noFallback?: boolean,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const created = this._createSelected(selections, options)
    if (created || noFallback) return created
    return this.createAdapted(selections, false, options)
  }

  /** Of the very selections, if the kind takes them (`filterSelections`). */
  static _createSelected(
    selections: readonly SingleSelection[],
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const allowed = this.prototype.supportMulti ? selections : selections.slice(-1)
    const ownOptions = { ...options }
    const filtered = this.filterSelections(allowed, ownOptions)
    return filtered.length > 0 ? new this(filtered, ownOptions) : undefined
  }

  static createResolved(
    positions: readonly ResolvedPos[],
    noFallback?: boolean,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const created = this._createResolved(positions, options)
    if (created || noFallback) return created
    return this.createAdapted(positions, false, options)
  }

  /** Of what the kind can select at the very positions; undefined if there is nothing at one of them. */
  static _createResolved(
    _positions: readonly ResolvedPos[],
    _options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return undefined
  }

  static createAdapted(
    sources: readonly SelectionSource[],
    noFallback?: boolean,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const created = this._createAdapted(sources, options)
    if (created || noFallback) return created
    const last = sources.at(-1)
    if (!last) throw new Error('Given resolved pos array is empty.')
    return this.createFailed(positionOf(last), options)
  }

  /** Of what the kind finds at or around the sources (`adaptContent`). */
  static _createAdapted(
    _sources: readonly SelectionSource[],
    _options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return undefined
  }

  /** What is selected where the kind found nothing for itself. */
  static createFailed(
    $pos: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const isInEditor = $pos.exists('ContentEditable', { excludeSelf: true })
    if ($pos.schema.name !== 'presentation' || isInEditor) {
      return SelectionRange.findNear($pos).toMultiSelection(options)
    }
    return MultiSelection.requireSelectionType('slide_content').createFailed($pos, options)
  }

  /** What the kind can take from the position, or null. */
  static adaptResolvedPos(_$pos: ResolvedPos): readonly SelectionSource[] | null {
    return null
  }

  static adaptTextSelection({ $head, $anchor }: TextSelection): readonly SelectionSource[] | null {
    const ofHead = this.adaptResolvedPos($head)
    const ofAnchor = this.adaptResolvedPos($anchor)
    return ofHead && ofAnchor ? [...ofHead, ...ofAnchor] : (ofHead ?? ofAnchor)
  }

  static adaptNodeSelection({ $from }: SingleSelection): readonly SelectionSource[] | null {
    return this.adaptResolvedPos($from)
  }

  static adaptSelection(selection: SingleSelection): readonly SelectionSource[] | null {
    return selection instanceof TextSelection
      ? this.adaptTextSelection(selection)
      : this.adaptNodeSelection(selection)
  }

  static adaptContent(source: SelectionSource): readonly SelectionSource[] | null {
    return source instanceof ResolvedPos
      ? this.adaptResolvedPos(source)
      : this.adaptSelection(source)
  }

  /** The options as JSON keeps them. */
  get defaultOptions(): SelectionOptions | null {
    return null
  }

  /** The selection that typing would act on. */
  getTypableSelection(): MultiSelection | null {
    return this.typable ? this : null
  }

  /**
   * Adds the selection, or takes it away if it is held already; the last one stays. A selection
   * that the kind doesn't take replaces them all. Whether it goes with the others, as `filterSelections` sees to for new
   * selections, is up to the caller.
   */
  insert(selection: SingleSelection): MultiSelection | undefined {
    const type = this.constructor as MultiSelectionClass
    if (!this.supportMulti || !type.checkSelectionAvailable(selection)) {
      return selection.toMultiSelection(this.defaultOptions)
    }
    const index = this.index(selection)
    const isHeld = Number.isInteger(index)
    if (isHeld && this.single) return this
    const ranges = isHeld ? this.ranges.toSpliced(index, 1) : [...this.ranges, selection]
    return new type(ranges, this.defaultOptions)
  }

  toJSON(): MultiSelectionJson {
    return {
      type: (this.constructor as MultiSelectionClass).selectionName,
      selections: this.ranges.map(selection => selection.toJSON()),
      options: this.defaultOptions,
    }
  }

  /** The selections in the document after a change. */
  map(document: Node, mapping: Mappable, noFallback?: boolean): MultiSelection | undefined {
    return MultiSelection.fromJSON(
      document,
      MultiSelection.mapJSON(this.toJSON(), mapping),
      noFallback,
    )
  }
}

/** The selection as the kind that suits it. Undefined when there is none, or when its filter refuses the selection. */
export function createMultiSelectionFor(
  selection: SingleSelection,
  options?: SelectionOptions | null,
): MultiSelection | undefined {
  const name = kindOrder.find(kind => kinds.get(kind)?.checkSelectionAvailable(selection))
  return name === undefined
    ? undefined
    : kinds.require(name).createSelected([selection], true, options)
}

/** The position, or the document's end if it has become shorter since the position was stored. */
export function resolveStored(document: Node, pos: number): ResolvedPos {
  return document.resolve(Math.min(pos, document.getContentSize()))
}

/** The place that stands for a selection: the end that moves, where text is selected. */
export function positionOf(source: SelectionSource): ResolvedPos {
  if (source instanceof ResolvedPos) return source
  return source instanceof TextSelection ? source.$head : source.$from
}
