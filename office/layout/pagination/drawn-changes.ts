import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import type { PaginateContext } from './paginate-context.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'

/** Notes in the paginator's context what each drawing of the document changes for its pages. */
export function noteDrawnChanges(paginator: PaginatorPlugin, draw: DrawPlugin): void {
  const onAfterRender = (node: Node, _element: Element, pass: DomRenderPass) => {
    if (pass.isTarget('major')) noteNode(paginator.getPaginateContext(), node)
  }
  for (const checker of ['Document', 'PageDecorate', 'Drawing']) {
    paginator.bindEvent(draw, 'afterRender', onAfterRender, paginator, { checker })
  }
  const onDecoratorChange = (node: Node) => {
    const context = paginator.getPaginateContext()
    context.update_decorators = [...context.update_decorators, node]
  }
  paginator.bindEvent(draw, 'change', onDecoratorChange, paginator, { checker: 'Decorator' })
  const onEditAreaChange = (
    _editArea: Node,
    _element: Element,
    posOrChanged: number | readonly Element[],
    added?: readonly Element[],
  ) => {
    // When the body is drawn for the first time, there is its position, and the block that came later than the body itself.
    // When it is redrawn, there are the pages in which something changed.
    notePagesOf(typeof posOrChanged === 'number' ? added : posOrChanged, paginator)
  }
  paginator.bindEvent(draw, 'change', onEditAreaChange, paginator, { checker: 'EditArea' })
}

function noteNode(context: PaginateContext, node: Node): void {
  if (node.is('Document')) context.update_doc = node
  else if (node.is('PageDecorate')) context.update_page_decorate = node
  else if (partsText(node)) context.collectFloatingDrawings(node)
}

/** Without elements, all of the body has changed. */
function notePagesOf(changed: readonly Element[] | undefined, paginator: PaginatorPlugin): void {
  const context = paginator.getPaginateContext()
  if (context.isPagesAllDirty()) return
  if (!changed) {
    context.setPagesAllDirty()
    return
  }
  for (const element of changed) {
    const index = paginator.findResidingPageIndex(element)
    if (index !== -1) context.addDirtyPages(index)
  }
}

/** Whether the text breaks off above the drawing and goes on below it (`BlockerManager`). */
function partsText(drawing: Node): boolean {
  const config = drawing.getAttrValue<{ readonly alignment?: unknown }>('config')
  return config?.alignment === 'break'
}
