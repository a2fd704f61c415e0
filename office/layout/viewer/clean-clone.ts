import type { EditorView } from '#office/view/core/view/editor-view.ts'

/** What makes an element one that layout knows. A copy stands for no node. */
const layoutAttrs = ['pm-offset', 'pm-size', 'pm-container']

/** Takes what belongs to the original alone out of a copy, and loads the pictures that both wait for. */
export function cleanClone(view: EditorView, clone: Element): void {
  for (const name of layoutAttrs) {
    clone.removeAttribute(name)
    for (const part of clone.querySelectorAll(`[${name}]`)) part.removeAttribute(name)
  }
  view.getPlugin('indicator')?.clearIndicators(clone)
  void view.getPlugin('image_loader')?.loadDescendant(clone)
}
