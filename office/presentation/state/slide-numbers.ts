import type { Node } from '#office/model/nodes/node.ts'
import { STATE_NONE, STATE_PASSING, STATE_REDRAW, STATE_SCAN } from '#office/model/state/ranks.ts'
import type { PresentationState } from './presentation-state.ts'
import type { SlideUpdates } from './register-updates.ts'

/** Slides are counted while their container is walked. */
export const slideContainer: SlideUpdates = {
  UPDATE_START: {
    init_global_slide_index: (_node, state) => state.setSlideIndex(-1),
    find_changed_page_num_text: findChangedNumbers,
  },
  UPDATE_END: { clear_global_slide_index: (_node, state) => state.setSlideIndex() },
}

export function countSlide(_container: Node, _slide: Node, state: PresentationState): void {
  state.setSlideIndex(state.getSlideIndex()! + 1)
}

export const pageNumber: SlideUpdates = { UPDATE_START: { set_slide_num: setSlideNumber } }

function setSlideNumber(node: Node, state: PresentationState): number {
  const number = state.getSlideNode() ? state.getSlideIndex()! + 1 : undefined
  if (number === node.getState('slide_num')) return STATE_NONE
  node.setState('slide_num', number)
  return STATE_REDRAW
}

/** A slide that came or went moves those after it, which the walk would otherwise skip. */
function findChangedNumbers(container: Node): number {
  const before = container.getState<Node['content']>('numbered_content')
  const { content } = container
  if (before === content) return STATE_NONE
  container.setState('numbered_content', content)
  const isMoved = before && before.childCount !== content.childCount
  if (!isMoved || container.state_rank >= STATE_SCAN) return STATE_NONE

  const slides = content.getContent()
  const firstMoved = slides.findIndex((slide, i) => slide !== before.maybeChild(i))
  return firstMoved !== -1 && markNumbers(slides.slice(firstMoved)) ? STATE_PASSING : STATE_NONE
}

/**
 * Marks the slide numbers inside the nodes to be visited by the walk, where it wouldn't come anyway. Says if there are any.
 */
function markNumbers(nodes: readonly Node[]): boolean {
  let isFound = false
  for (const node of nodes) {
    if (node.state_rank >= STATE_SCAN) continue
    const isNumber = node.is('PageNumText')
    if (!isNumber && !markNumbers(node.getContent())) continue
    node.setMinStateRank(isNumber ? STATE_SCAN : STATE_PASSING)
    isFound = true
  }
  return isFound
}
