import type { Node } from '../nodes/node.ts'
import { STATE_NONE, STATE_UPDATE } from '../state/ranks.ts'
import type { StateMap } from '../state/state-map.ts'
import { NodeType } from './node-type.ts'

/** The room that text has in a node, in px from the node's left edge. */
export interface TextRectInfo {
  readonly left: number
  readonly width: number
}

const noTextRect: TextRectInfo = Object.freeze({ left: 0, width: 0 })

/** What people write and put into a document: blocks, their parts, and what stands in them. */
export class EditableType extends NodeType {
  static getSelfPropertyName(): string | readonly string[] | null {
    return 'EditableType'
  }

  override get needHeightCalculating(): boolean {
    return true
  }

  /** The room that the parent leaves to its children. Types that take some of it away, as by indents, override this. */
  getTextRectInfo(node: Node): TextRectInfo {
    return node.getState<TextRectInfo>('parent_text_rect_info') ?? noTextRect
  }

  setStateTextRectInfo(node: Node): number {
    const before = node.getState<TextRectInfo>('text_rect_info')
    node.setState('text_rect_info', keepTextRect(before, this.getTextRectInfo(node)))
    return STATE_UPDATE
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.FROM_PARENT, this.name, 'set_parent_text_rect_info', null, takeParentTextRect)
    map.register(map.SELF_START, this.name, 'set_text_rect_info', null, node =>
      this.setStateTextRectInfo(node),
    )
  }
}

/** The rectangle; the very record from before when it is still the same, so that no child is updated. */
export function keepTextRect(before: TextRectInfo | undefined, rect: TextRectInfo): TextRectInfo {
  return before?.left === rect.left && before.width === rect.width ? before : rect
}

function takeParentTextRect(node: Node, parent: Node): number {
  const rect = parent.getState('text_rect_info')
  if (!rect || rect === node.getState('parent_text_rect_info')) return STATE_NONE
  node.setState('parent_text_rect_info', rect)
  return STATE_UPDATE
}
