import { newTab } from '#common/markup/new-tab.ts'
import { cleanClone } from '#office/layout/viewer/clean-clone.ts'
import { setAttributes } from '#office/model/dom/elements.ts'
import { svgNS } from '#office/model/dom/node-kinds.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { isAnchor, setLinkTarget } from '#office/view/plugins/link-anchor.ts'

/** Shared by all views of the page, as their copies may stand side by side in it */
let temporaryIdCount = 0

/** By the elements that drawings refer to by id: the attribute that does so, as in `fill="url(#id)"` */
const references = { pattern: 'fill', clipPath: 'clip-path' } as const

/** Makes copies of drawn elements that stand by themselves. */
export class SlideCloneBase extends EditorPlugin {
  static override readonly pluginDependency: readonly PluginName[] = ['image_loader']

  getNodeDom(node: Node): HTMLElement {
    if (!node.dom) {
      throw new Error(`There is no corresponding dom of given node ${node.type.name}.`)
    }
    return node.dom as HTMLElement
  }

  /** Gives the new value. */
  changeId(element: Element, name = 'id'): string {
    const id = `${element.getAttribute(name) ?? ''}-orli-temp-${temporaryIdCount++}`
    element.setAttribute(name, id)
    return id
  }

  /**
   * Gives the patterns and clip paths of a copy ids of their own. Otherwise it would use those of the original, which may be
   * hidden.
   */
  protected renewIds(copy: Element): void {
    for (const [tag, attribute] of Object.entries(references)) {
      for (const target of copy.querySelectorAll(tag)) {
        const old = `url(#${target.id})`
        const renewed = `url(#${this.changeId(target)})`
        // Its own group stands beside those of what uses it.
        const drawing = target.parentElement?.parentElement
        for (const user of drawing?.querySelectorAll(`[${attribute}]`) ?? []) {
          if (user.getAttribute(attribute) === old) user.setAttribute(attribute, renewed)
        }
      }
    }
  }

  /** Loads the pictures that are missing in a copy, and removes what only the original may have. */
  protected loadImage(copy: Element): void {
    cleanClone(this.pm, copy)
  }

  protected applyLinkHref(copy: Element): void {
    const link = this.pm.getPlugin('link')
    for (const anchor of copy.querySelectorAll('a[orlihref]')) {
      const href = link?.parseLinkValue(anchor.getAttribute('orlihref')!).href
      if (href && isAnchor(anchor)) setLinkTarget(anchor, href)
    }
    for (const box of [copy, ...copy.querySelectorAll('[data-orli-link]')]) {
      const href = box.getAttribute('data-orli-link')
      const svg = href && box.querySelector('svg')
      if (svg) linkDrawing(svg, href)
    }
  }
}

/**
 * Puts all that is drawn into a link. The invisible edges that make thin lines easy to hit become half as wide: a line is to
 * be hit still, but a click well beside it mustn't follow the link. Unlike with `setLinkTarget`, links to slides open beside
 * this page, too: apps are promised that.
 */
function linkDrawing(svg: SVGElement, href: string): void {
  const anchor = svg.ownerDocument.createElementNS(svgNS, 'a')
  setAttributes(anchor, { href, ...newTab })
  anchor.append(...svg.childNodes)
  svg.append(anchor)
  for (const edge of svg.querySelectorAll('.orli-o-slide-pm-svg-element-trigger')) {
    const width = Number.parseInt(edge.getAttribute('stroke-width') ?? '', 10)
    if (width) edge.setAttribute('stroke-width', String(width / 2))
  }
}
