import type { EditorView } from '#office/view/core/view/editor-view.ts'

/** The attributes by which layout finds the elements of nodes. A copy isn't one of these. */
const layoutAttrs = ['pm-offset', 'pm-size', 'pm-container']

/** Removes what only the original may have from a copy, and loads the pictures that are still missing in it. */
export function cleanClone(view: EditorView, clone: Element): void {
  for (const name of layoutAttrs) {
    clone.removeAttribute(name)
    for (const part of clone.querySelectorAll(`[${name}]`)) part.removeAttribute(name)
  }
  view.getPlugin('indicator')?.clearIndicators(clone)
  void view.getPlugin('image_loader')?.loadDescendant(clone)
}
