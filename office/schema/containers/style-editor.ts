/*
 * Keeps the paragraphs that define the look of text and headings in a hidden part of the document.
 * The node turns a level into the index of a child, and its lookups of node, offset or both all
 * rest on that one index. The type renders this part without showing it, and passes changes on:
 * when the state is updated and the editor's node has a high enough rank, the root's children
 * after it are marked, since their look may depend on a style.
 */
import { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { NodeClass, NodeMatcher } from '#office/model/schema/node-type.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_NONE, STATE_PASSING } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { headingMaxLevel } from '../paragraph/heading-configs.ts'
import { ContentEditable } from './content-editable.ts'

/** Holds a document's styles: one paragraph for text, and one for each level of headings. */
export class StyleEditorNode extends Node {
  /** Below 0 the level stands for text that is no heading; not-a-number for one that has no style. */
  getStyleParagraphIdx(level: number): number {
    if (level < 0) return 0
    // Child 0 is the text style, so headings stand one place further on: level -1 gives 0, level 0
    // gives 1, and `headingMaxLevel` itself is already out of range.
    return level < headingMaxLevel ? level + 1 : Number.NaN
  }

  getStyleParagraphNode(level: number): Node | null {
    const index = this.getStyleParagraphIdx(level)
    return Number.isNaN(index) ? null : this.child(index)
  }

  getStyleParagraphOffset(level: number): number {
    const index = this.getStyleParagraphIdx(level)
    return Number.isNaN(index) ? index : this.offsetAt(index)
  }

  getStyleParagraphData(level: number): { readonly node: Node; readonly offset: number } | null {
    const node = this.getStyleParagraphNode(level)
    // A level without a style ends here with null, so the not-a-number offset doesn't reach the
    // caller.
    return node && { node, offset: this.getStyleParagraphOffset(level) }
  }
}

/** Nobody sees the styles: they needn't break into lines. */
const textRect = Object.freeze({ left: 0, width: 10000 })

export class StyleEditorType extends ContentEditable(NonEditableType) {
  get isStyleEditor(): boolean {
    return true
  }

  override get printable(): boolean {
    return false
  }

  override get Node(): NodeClass {
    return StyleEditorNode
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.INHERITED_START, this.name, 'force_scan_edit_area', null, scanStyledContent)
    map.register(map.SELF_START, this.name, 'set_text_rect_info', null, node =>
      node.setState('text_rect_info', textRect),
    )
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[data-orli-style-editor]': null }
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const attrs = this.renderAttrs({ 'data-orli-style-editor': 'true' }, node, options)
    // `display` comes last, so that no inline style from the attributes can make the styles
    // visible.
    const inline_style = { ...(attrs.inline_style ?? {}), display: 'none' }
    return ['div', { ...attrs, inline_style }, contentHole]
  }

  /**
   * The copy keeps the attribute that `matchDOMTag` looks for, and stays hidden as well.
   */
  override toCopyDOM(node: Node, options: RenderOptions): RenderSpec {
    return this.toRenderDOM(node, options)
  }
}

/** Any paragraph after the styles may have the one that changed. */
function scanStyledContent(node: Node, state: GlobalState): number {
  const root = state.getRootNode()
  if (!root || node.state_rank < STATE_PASSING) return STATE_NONE
  // Starts behind the editor: where that is child 0 of the root, marking begins at child 1.
  // Content before it isn't marked.
  return StateUpdater.markInheritNodesPath(root.getContent(), root.indexOf(node) + 1)
}
