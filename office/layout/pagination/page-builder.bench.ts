/*
 * Times the spreading of 9,000 blocks over pages, with plain moving of the same elements into one
 * holder as the baseline. Both benchmarks share one view and its elements, which each run takes
 * from wherever the last one left them.
 */
import { bench, describe } from 'vitest'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { documentOf } from '#office/schema/testing/document-of.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { EditorView } from '#office/view/core/view/editor-view.ts'
import { pagePlugins, paginatorOf, paragraph } from './testing/paginated-view.ts'

/** Nine fit on a page. */
const blocks = Array.from({ length: 9000 }, (_, index) =>
  paragraph(`${index}`, { paddingBottom: 80 }),
)
const doc = documentOf(...blocks)
const view = new EditorView({ doc, mode: 'viewer', plugins: pagePlugins, place: document.body })
view.flush()

const paginator = paginatorOf(view)
const builder = paginator.getPaginator()
const editArea = paginator.findEditArea()!
const pages = new PmElement(editArea.dom!).childContainer()!
/**
 * Kept in text order, as `append` moves elements and doesn't copy them.
 */
const elements = editArea.getContent().map(({ dom }) => dom!)
const holder = document.createElement('div')
document.body.append(holder)

describe('1,000 pages of blocks', () => {
  bench('appending the blocks to one element', () => {
    for (const element of elements) holder.append(element)
  })
  bench('appending them to the first page and spreading them over all', () => {
    pages.replaceChildren()
    // Gives the builder new pages and clears its footnotes and unsettled pages, so that no run
    // builds on the one before. It returns early unless `isTarget` holds.
    builder.onEditAreaDrawAfterRender(editArea, editArea.dom!, {
      isTarget: () => true,
    } as unknown as DomRenderPass)
    const page = builder.getContainer(0)
    for (const element of elements) page.append(element)
    const context = paginator.createPaginateContext(doc)
    context.setPagesAllDirty()
    builder.paginate(context)
  })
})
