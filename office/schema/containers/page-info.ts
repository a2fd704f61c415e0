import type { Node } from '#office/model/nodes/node.ts'
import { keepTextRect } from '#office/model/schema/editable-type.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_NONE, STATE_REDRAW } from '#office/model/state/ranks.ts'
import { pageState } from '../node-state.ts'
import type { DocumentGlobalState } from './document-global-state.ts'

/** Makes the nodes of a type take the size of pages into their state, and the width of a page's text for their own. */
export function registerPageInfoUpdateMap(type: NodeType): void {
  const map = type.getStateMap()
  if (!map) return
  map.register(map.SELF_START, type.name, 'set_page_info', null, takePageInfo)
  map.register(map.SELF_START, type.name, 'set_text_rect_info', null, setTextRectInfo)
}

/** Gives the node the sizes that the root has worked out. */
export function takePageInfo(node: Node, globalState: GlobalState): number {
  const state = globalState as DocumentGlobalState
  const info = {
    page_size: state.getPageSize(),
    page_padding: state.getPagePadding(),
    page_content_size: state.getPageContentSize(),
    page_decorate_height: state.getPageDecorateHeight(),
  }
  const changes = Object.entries(info).filter(([key, value]) => node.getState(key) !== value)
  for (const [key, value] of changes) node.setState(key, value)
  return changes.length > 0 ? STATE_REDRAW : STATE_NONE
}

function setTextRectInfo(node: Node): void {
  const { page_content_size: content, text_rect_info: before } = pageState(node)
  node.setState('text_rect_info', keepTextRect(before, { left: 0, width: content?.width ?? 0 }))
}
