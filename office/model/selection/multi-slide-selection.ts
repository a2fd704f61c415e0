import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { liesInside } from './lies-inside.ts'
import { MultiSpecialNodeSelection } from './multi-node-selection.ts'
import {
  MultiSelection,
  type MultiSelectionClass,
  type MutableSelectionOptions,
  type SelectionOptions,
  type SelectionSource,
} from './multi-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { isPresentationRoot } from './presentation-parts.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'

/** Slides of one container, or the layouts or masters that slides are made from. */
export class MultiSlideSelection extends MultiSpecialNodeSelection {
  /** For editors; nothing here reads it. */
  static readonly type: string = 'slide'

  /** Of the current slide or layout; absent where the document has none. */
  readonly active_master: SingleSelection | undefined
  readonly active_layout: SingleSelection | undefined
  // Selections of both, found when they are first asked for; null where there is none.
  _master_sel: MultiSelection | null | undefined
  _layout_sel: MultiSelection | null | undefined

  constructor(selections: readonly SingleSelection[], options?: SelectionOptions | null) {
    super(selections, options)
    if (options?.skip_master_tracking) return
    const $master = findMaster(this.selection())
    const $layout = findLayout(this.selection())
    this.active_master = $master && NodeSelection.createResolved($master)
    this.active_layout = $layout && NodeSelection.createResolved($layout)
  }

  static override checkNode(node: Node): boolean {
    return node.is('AbstractSlide')
  }

  /** A master is selected alone. */
  static override filterSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    const filtered = super.filterSelections(selections, options)
    if (filtered.length < 2) return filtered
    if (!this.checkSameSlideContainer(filtered)) return []
    return filtered.at(-1)?.$from.self?.is('Master') ? filtered.slice(-1) : filtered
  }

  static checkSameSlideContainer(selections: readonly SingleSelection[]): boolean {
    return liesInside('AbstractSlideContainer', selections)
  }

  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] | null {
    if (!$pos.self && $pos.parent.is('AbstractSlideContainer')) return null
    const $slide = $pos.maybeShrink('AbstractSlide')
    return $slide && [$slide]
  }

  /** The slide at or after the position, or the last one. */
  static override createFailed(
    $pos: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    const container = $pos.findData('AbstractSlideContainer')
    if (!container) return SelectionRange.findNear($pos).toMultiSelection(options)
    const { node, depth } = container
    if (node.childCount === 0) {
      const type = MultiSelection.requireSelectionType('slide_container')
      return type.createAdapted([$pos], false, options)
    }
    // The kind may refuse what this container holds; looking for it there again would never end.
    if (!this.checkNode(node.child(0))) {
      return SelectionRange.findNear($pos).toMultiSelection(options)
    }
    if (depth > $pos.depth) return this.findFirstSlide($pos.extendIndex(0), options)
    const $slide = $pos.shrink(depth)
    if ($slide.self) return this.findNextSlide($slide, options)
    return this.findLastSlide($slide.toSibling(node.childCount - 1), options)
  }

  // These three only differ for gaps between slides, which lie on one side of the slide (`MultiSlideSeparatorSelection`).

  static findNextSlide(
    $slide: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return this.createResolved([$slide], false, options)
  }

  static findFirstSlide(
    $slide: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return this.createResolved([$slide], false, options)
  }

  static findLastSlide(
    $slide: ResolvedPos,
    options?: SelectionOptions | null,
  ): MultiSelection | undefined {
    return this.createResolved([$slide], false, options)
  }

  get isMultiSlideSelection(): boolean {
    return true
  }

  // Other names of the two fields.

  get activeMasterSelection(): SingleSelection | undefined {
    return this.active_master
  }

  get activeLayoutSelection(): SingleSelection | undefined {
    return this.active_layout
  }

  /** The master as a selection of the same kind, alone. */
  findMasterSelection(): MultiSelection | null {
    if (this._master_sel === undefined) {
      this._master_sel = this.#select(findMaster(this.selection()))
    }
    return this._master_sel
  }

  findLayoutSelection(): MultiSelection | null {
    if (this._layout_sel === undefined) {
      this._layout_sel = this.#select(findLayout(this.selection()))
    }
    return this._layout_sel
  }

  #select($slide: ResolvedPos | undefined): MultiSelection | null {
    const type = this.constructor as MultiSelectionClass
    return ($slide && type.createAdapted([$slide], true)) ?? null
  }
}

function findMaster({ node, root }: NodeSelection): ResolvedPos | undefined {
  const hasMaster = node.is('Slide') || node.is('Layout')
  if (!hasMaster || !isPresentationRoot(root)) return undefined
  return resolveFound(root, root.getMasterOffset(node.getState('master_id')))
}

function findLayout({ node, root }: NodeSelection): ResolvedPos | undefined {
  if (!node.is('Slide') || !isPresentationRoot(root)) return undefined
  const offset = root.getLayoutOffset(node.getState('master_id'), node.getState('layout_id'))
  return resolveFound(root, offset)
}

function resolveFound(root: Node, offset: number): ResolvedPos | undefined {
  return Number.isNaN(offset) ? undefined : root.resolve(offset)
}
