import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { LinkPlugin } from './link.ts'
import { localLinkPrefix } from './link-values.ts'

/** Editors bring it along. */
interface TextAction {
  /** gives nothing when there is no such heading */
  selectHeadingId(selection: unknown, id: string): unknown
}

/** In a document, local links lead to headings. */
export class DocumentLinkPlugin extends LinkPlugin {
  /** Where the last link leads, until that is drawn or the reader goes elsewhere. */
  #awaitedId = ''

  override bindEvents(): void {
    super.bindEvents()
    if (this.draw.getDrawTarget() !== 'viewer') return
    this.bindEvent(this.draw, 'render', this.onHeadingDrawRender, this, { checker: 'HeadingBlock' })
    // After the listeners that put what is new on its pages and decorate these
    this.bindEvent(this.pm, 'drawProgressive', this.#showAwaited, this, { priority: -200 })
    this.bindEvent(this.pm.content, 'pointerdown', this.#stopWaiting, this)
    // Keys scroll, too, and so does the wheel beside the pages.
    for (const event of ['keydown', 'wheel'] as const) {
      this.bindEvent(this.pm.root, event, this.#stopWaiting, this)
    }
  }

  #showAwaited(): void {
    if (this.#awaitedId && this.showElement(this.#awaitedId)) this.#awaitedId = ''
  }

  #stopWaiting(): void {
    this.#awaitedId = ''
  }

  onHeadingDrawRender(element: Element, heading: Node, pass: DomRenderPass): Element {
    const block = element.firstElementChild
    if (block && pass.isTarget('viewer')) {
      block.id = heading.getAttrValue<string>('headingId') ?? ''
    }
    return element
  }

  override getAbsoluteLocalLinkById(id: string): string {
    return `${this.getSourceOfficeUrl()}#heading_id=${id}`
  }

  override checkLocalLinkValueValid(value: string): boolean {
    if (!value.startsWith(localLinkPrefix)) return super.checkLocalLinkValueValid(value)
    const action = this.pm.getAction('text') as TextAction | undefined
    return Boolean(action?.selectHeadingId(this.pm.multiSelection, value.slice(1)))
  }

  override openLocalLink(value: string): boolean {
    if (!value.startsWith(localLinkPrefix)) return super.openLocalLink(value)
    const navigate = this.pm.getPlugin('navigate')
    if (navigate) {
      navigate.navigateById(value.slice(1))
      return true
    }
    if (this.draw.getDrawTarget() !== 'viewer') return false
    // True even without such a heading: the link then leads nowhere, as one in a web page does.
    this.#awaitedId = value.slice(1)
    this.#showAwaited()
    return true
  }
}
