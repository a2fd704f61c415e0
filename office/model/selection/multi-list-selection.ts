/*
 * Selects list paragraphs as nodes and reads id, level and marker settings from the current one.
 * With `whole` the held node speaks for the matching paragraphs of its editable area, which
 * `forEachList` looks up at each call instead of storing them. Typing goes on in the text that a
 * forward search finds, except in the holder kind, which has no such place.
 */
import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { isListBlockType, listIdOf, listLevelOf } from '../schema/list-block-type.ts'
import { MultiNodeSelection } from './multi-node-selection.ts'
import type { MultiSelection, SelectionOptions, SelectionSource } from './multi-selection.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { UntouchableMixin } from './untouchable-selection.ts'

/** How a list marks the paragraphs of one of its levels. */
export interface ShownLevel {
  readonly type?: string
  readonly [key: string]: unknown
}

export interface SelectedList {
  readonly id: string
  readonly level: number
  readonly type: string | undefined
  readonly config: ShownLevel | undefined
}

/** A list paragraph by its marker. */
export class MultiListSelection extends MultiNodeSelection {
  /** It stands for every paragraph of the same list and level in the editable area. */
  readonly whole: boolean

  constructor(selections: readonly SingleSelection[], options?: SelectionOptions | null) {
    super(selections, options)
    // Without options the selection stands for its own paragraph. The field is set after `super`,
    // so nothing that the base constructor calls may rely on it.
    this.whole = options?.whole ?? false
  }

  /**
   * A fitting node type is not enough: the type must also accept this very node.
   */
  static override checkNode(node: Node): boolean {
    return isListBlockType(node.type) && node.type.isValidListBlock(node)
  }

  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] | null {
    // The walk goes outwards, so the innermost list paragraph wins. The root at depth 0 is not
    // tested.
    for (let depth = $pos.deepest(); depth > 0; depth--) {
      const node = $pos.node(depth)
      // Tested before the list check, so that a list paragraph around the editable area is not
      // taken for a position inside it.
      if (node.is('ContentEditable')) return null
      if (this.checkNode(node)) return [$pos.shrink(depth - 1)]
    }
    return null
  }

  get isMultiListSelection(): boolean {
    return true
  }

  override get copyable(): boolean {
    return false
  }

  override get pastable(): boolean {
    return false
  }

  /**
   * Carries `whole` in the form in which the constructor reads it.
   */
  override get defaultOptions(): SelectionOptions {
    return { whole: this.whole }
  }

  get listId(): string {
    // The replacement for a missing id must be the same as in `forEachList`, or a paragraph
    // without an id would not match itself.
    return listIdOf(this.node()) ?? ''
  }

  get listLevel(): number {
    return listLevelOf(this.node())
  }

  get listConfig(): ShownLevel | undefined {
    return this.node().getState('list_config')
  }

  get listConfigs(): readonly ShownLevel[] | undefined {
    return this.node().getState('list_configs')
  }

  getListInfo(): SelectedList {
    const config = this.listConfig
    return { id: this.listId, level: this.listLevel, type: config?.type, config }
  }

  override getTypableSelection(): MultiSelection | null {
    // The search starts before the paragraph and runs forwards, so it enters this paragraph first.
    return SelectionRange.findFrom(this.$from(), 1)?.toMultiSelection() ?? null
  }

  /** Every paragraph that the selection stands for; a truthy result ends the walk. */
  forEachList(visit: (node: Node, pos: number) => unknown, receiver?: unknown): void {
    const area = this.whole ? this.$editor : null
    // Without an editable area even a `whole` selection visits just its own paragraph.
    if (!area?.self) {
      visit.call(receiver, this.node(), this.pos())
      return
    }
    const { listId, listLevel } = this
    // Taken from the instance, so a subclass applies its own `checkNode`: the holder kind visits
    // holder paragraphs only.
    const type = this.constructor as typeof MultiListSelection
    const isSameList = (node: Node) =>
      type.checkNode(node) && (listIdOf(node) ?? '') === listId && listLevelOf(node) === listLevel
    // Any truthy answer becomes true, which ends the walk; undefined lets it go on. The area's
    // content starts one behind its position, so with the area at 0 the first paragraph is visited
    // as 1.
    area.self.descendants(
      (node, pos) => (isSameList(node) && visit.call(receiver, node, pos) ? true : undefined),
      { preset: 'editor', start: area.pos + 1 },
    )
  }
}

/** The marker of an empty placeholder. */
export class MultiHolderListSelection extends UntouchableMixin(MultiListSelection) {
  /**
   * `adaptResolvedPos` asks this check too, so it passes over list paragraphs that are no holders.
   */
  static override checkNode(node: Node): boolean {
    return super.checkNode(node) && node.is('HolderParagraph')
  }

  get isMultiHolderListSelection(): boolean {
    return true
  }

  override getTypableSelection(): null {
    return null
  }
}
