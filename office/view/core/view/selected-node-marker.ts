import { NodeSelection } from '#office/model/selection/node-selection.ts'
import type { StateView } from '../view-state/state-view.ts'

const selectedNodeClass = 'DocEngine-selectednode'

/** Keeps a class on the element of the node that is selected as a whole. */
export function markSelectedNode(view: StateView): void {
  let marked: Element | null = null
  view.addEventListener('flush', () => {
    const { selection } = view
    const selected = selection instanceof NodeSelection ? selection.node.dom : null
    if (selected === marked) return
    marked?.classList.remove(selectedNodeClass)
    selected?.classList.add(selectedNodeClass)
    marked = selected
  })
}
