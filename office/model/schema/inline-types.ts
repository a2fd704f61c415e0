import type { Size } from '#common/size.ts'
import type { InlineBorder } from '#common/text/lines/inline-items.ts'
import { filterSet, type MarkSet, noMarks, trimSet } from '../marks/mark-set.ts'
import { mergePair } from '../marks/merge-pair.ts'
import type { Node } from '../nodes/node.ts'
import type { LocalState, NodeBase } from '../nodes/node-base.ts'
import type { RenderAttrs } from '../rendering/render-spec.ts'
import { duplicateInPlace } from '../state/duplicate-in-place.ts'
import { clearInheritFlag } from '../state/inherit-flag.ts'
import { STATE_NONE, STATE_REDRAW, STATE_UPDATE } from '../state/ranks.ts'
import type { StateMap } from '../state/state-map.ts'
import { addInlineStyle } from './add-inline-style.ts'
import { EditableType } from './editable-type.ts'
import type { RenderOptions } from './render-options.ts'

/** Text and what stands among it. The marks in effect are its own and those of the block's text style. */
export class InlineType extends EditableType {
  static override getSelfPropertyName(): string | readonly string[] | null {
    return 'Inline'
  }

  override get isInline(): boolean {
    return true
  }

  override get needHeightCalculating(): boolean {
    return false
  }

  /** The text that stands for the node where only text counts. */
  getAltText(_node: Node): string {
    return ''
  }

  override createDefaultLocalAttrs(node: NodeBase): LocalState {
    const state = super.createDefaultLocalAttrs(node)
    state.cached_marks = noMarks
    return state
  }

  /** What an inline node inherits is worked out anew wherever it is put. */
  override nodeConstructor(node: NodeBase): void {
    node.state = undefined
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.SELF_END, this.name, 'cache_marks', null, cacheMarks)
    map.register(map.FROM_PARENT, this.name, 'inherit_text_marks', 'isMarksBlock', inheritMarks)
    map.register(map.SELF_END, this.name, 'clear_inherit_flag', null, clearInheritFlag)
    map.register(map.SELF_START, this.name, 'merge_marks', null, mergeMarks)
  }

  /**
   * When the node is new or its own marks have changed, drops those without effect: the ones that it inherits anyway, and
   * the ones that turn off what it doesn't inherit. When only the block's style has changed, all stay: bold text in a
   * block that becomes bold is to be bold still when the block no longer is.
   */
  override trimNode(node: Node): Node | null | undefined {
    if (!node.getState('has_new_marks')) return undefined
    const inherited = inheritedMarks(node)
    const own = trimSet(node.marksRaw, inherited) ?? node.marksRaw
    const marks = filterSet(
      own,
      mark => !mark.type.takesAway(mark) || mark.type.isInSet(inherited ?? noMarks) !== null,
    )
    if (marks === node.marksRaw) return undefined
    const trimmed = duplicateInPlace(node, undefined, marks)
    trimmed.setState('cached_marks', marks)
    // The marks in effect (`marks` in the state) still have the dropped ones that turned something off.
    if (marks !== own) trimmed.setState('marks', mergePair(inherited, marks))
    return trimmed
  }
}

export class NonTextInlineType extends InlineType {
  static override getSelfPropertyName(): string | readonly string[] | null {
    return 'NonTextInline'
  }
}

/** px */
export interface ObjectSize extends Size {
  /** how far it reaches below the baseline of its line, in addition to its height */
  readonly depth?: number
}

declare module './kinds.ts' {
  interface KindTypes {
    readonly InlineObject: InlineObjectType
  }
}

/** Pictures and the like, which are selected and moved as a whole. */
export class InlineObjectType extends NonTextInlineType {
  static override getSelfPropertyName(): string | readonly string[] | null {
    return 'InlineObject'
  }

  override get selectable(): boolean {
    return true
  }

  override get draggable(): boolean {
    return true
  }

  /** What the object takes in its line, without its border. */
  getObjectSize(_node: Node): ObjectSize {
    return { width: 0, height: 0 }
  }

  /** On each side of the object, in addition to its size. */
  getObjectBorder(_node: Node): InlineBorder {
    return { left: 0, top: 0, right: 0, bottom: 0 }
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    return addInlineStyle(super.renderAttrsDom(attrs, node, options), {
      display: 'inline-block',
      'white-space': 'nowrap',
    })
  }
}

/** Text that is worked out, such as a page number. */
export class InlineFieldTextType extends NonTextInlineType {
  static override getSelfPropertyName(): string | readonly string[] | null {
    return 'InlineFieldText'
  }

  override get selectable(): boolean {
    return true
  }
}

function inheritedMarks(node: Node): MarkSet | undefined {
  return node.getState<MarkSet>('inherited_text_marks')
}

function inheritMarks(node: Node, parent: Node): number {
  const marks = inheritedMarks(parent)
  if (marks === inheritedMarks(node)) return STATE_NONE
  node.setState('inherited_text_marks', marks)
  node.setState('inherit', true)
  return STATE_UPDATE
}

function mergeMarks(node: Node): number {
  const isNew = node.getState('cached_marks') !== node.marksRaw
  node.setState('has_new_marks', isNew)
  if (!node.getState('inherit') && !isNew) return STATE_NONE
  node.setState('marks', mergePair(inheritedMarks(node), node.marksRaw))
  return STATE_REDRAW
}

function cacheMarks(node: Node): void {
  node.setState('cached_marks', node.marksRaw)
}
