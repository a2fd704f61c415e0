import type { SingleSelection } from '#office/model/selection/single-selection.ts'
import type { EditorView } from './editor-view.ts'

const selectedNodeClass = 'DocEngine-selectednode'

/** Keeps a class on the element of the node that is selected as a whole. */
export function markSelectedNode(
  view: EditorView,
  getSelection: () => SingleSelection | null,
): void {
  let marked: Element | null = null
  view.addEventListener('flush', () => {
    const selection = getSelection()
    const selected = selection?.is('Node') ? selection.$from.self!.dom : null
    if (selected === marked) return
    marked?.classList.remove(selectedNodeClass)
    selected?.classList.add(selectedNodeClass)
    marked = selected
  })
}
