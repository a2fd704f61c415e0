import type { Mark } from '#office/model/marks/mark.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { sanitizeLink } from '#office/schema/marks/link.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import type { EditorView } from '../core/view/editor-view.ts'
import { isAnchor, openLinkByAnchor, setLinkTarget } from './link-anchor.ts'
import {
  driveLinkPrefix,
  findLinkType,
  type LinkType,
  linkTypes,
  localLinkPrefix,
  type UrlOption,
  urlSupplier,
} from './link-values.ts'
import './link.css'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly link: LinkPlugin
  }
}

export interface LinkPluginOptions {
  /** the page that opens this document; links into it lead there once they are copied out */
  readonly sourceOfficeUrl?: UrlOption
  /** what the paths of drive links follow; the page's own site when absent */
  readonly baseDriveUrl?: UrlOption
}

export interface ParsedLink {
  readonly type: LinkType
  readonly href: string
  /** as it stands in the document, made safe */
  readonly value: string
}

/** Turns the links of a document into anchors that work. */
export class LinkPlugin extends EditorPlugin<LinkPluginOptions> {
  static override readonly pluginName: string = 'link'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly draw = this.pm.getPlugin('draw')!
  readonly getSourceOfficeUrl: () => string
  readonly #getBaseDriveUrl: () => string

  constructor(view: EditorView, options: LinkPluginOptions) {
    super(view, options)
    this.getSourceOfficeUrl = urlSupplier(options.sourceOfficeUrl)
    this.#getBaseDriveUrl = urlSupplier(options.baseDriveUrl)
  }

  override bindEvents(): void {
    this.bindEvent(this.draw, 'markRender', this.onLinkDrawMarkRender, this, { checker: 'Link' })
    if (this.draw.getDrawTarget() === 'viewer') {
      this.bindEvent(this.pm.content, 'click', this.onContentClick, this)
    }
    if (this.pm.getPlugin('input_data_transfer')) {
      this.bindEvent(this.pm, 'transformPastedDOM', this.onTransformPastedDOM, this)
    }
  }

  /**
   * The address goes into `href`, and beside it into "orlihref" what the document says. Editors open links by themselves:
   * for them "orlihref" has the address.
   */
  onLinkDrawMarkRender(element: Element, mark: Mark, pass: DomRenderPass): void {
    const value = mark.getValue<string>()
    // The address wasn't safe, so the mark has none.
    if (!value) return
    const isCopied = pass.isTarget('clipboard')
    const { type, href } = this.parseLinkValue(value, isCopied)
    if (!isCopied && !pass.isTarget('viewer')) {
      element.setAttribute('orlihref', href)
      return
    }
    if (isAnchor(element)) setLinkTarget(element, href)
    // In copies, external links do without: their `href` says the same.
    if (!isCopied || type !== linkTypes.external) element.setAttribute('orlihref', value)
  }

  /** Here and not on each link, because pages show copies of headers, footers and floating drawings. */
  onContentClick(event: MouseEvent): void {
    const link = (event.target as Element).closest('a[href][orlihref]')
    if (!link || event.defaultPrevented) return
    event.preventDefault()
    this.onViewerLinkClick(event, link.getAttribute('orlihref')!)
  }

  onViewerLinkClick(_event: Event, value: string): void {
    this.openLink(value)
  }

  /** Links that lead nowhere from here keep only their text. */
  onTransformPastedDOM(dom: Element): Element {
    for (const anchor of dom.querySelectorAll('a[orlihref]')) {
      if (!this.checkLinkValid(anchor.getAttribute('orlihref')!)) anchor.removeAttribute('orlihref')
    }
    return dom
  }

  parseLinkValue(given: string, forClipboard = false): ParsedLink {
    const value = sanitizeLink(given)
    const type = findLinkType(value)
    if (type === linkTypes.drive) return { type, value, href: this.getAbsoluteDriveLink(value) }
    // Outside of the document, a local link has to name the document, too.
    const needsDocument = type === linkTypes.local && forClipboard
    return { type, value, href: needsDocument ? this.getAbsoluteLocalLink(value) : value }
  }

  getAbsoluteDriveLink(value: string): string {
    const path = value.slice(driveLinkPrefix.length)
    return `${this.#getBaseDriveUrl()}${path.startsWith('/') ? '' : '/'}${path}`
  }

  getAbsoluteLocalLink(value: string): string {
    return value.startsWith(localLinkPrefix) ? this.getAbsoluteLocalLinkById(value.slice(1)) : ''
  }

  getAbsoluteLocalLinkById(_id: string): string {
    return ''
  }

  /** The link for use outside the document. */
  getLink(value: string): string {
    return value && this.parseLinkValue(value, true).href
  }

  checkLinkValid(value: string): boolean {
    const isLocal = this.parseLinkValue(value).type === linkTypes.local
    return !isLocal || this.checkLocalLinkValueValid(value)
  }

  checkLocalLinkValueValid(_value: string): boolean {
    return false
  }

  /** False when there was nowhere to go. */
  openLink(value: string): boolean {
    const { type, href } = this.parseLinkValue(value)
    if (!href) return false
    return type === linkTypes.local ? this.openLocalLink(value) : openLinkByAnchor(href)
  }

  /** Opens the link of the selected text, which only editors know. */
  openLinkBySelection(): boolean {
    const link = this.pm.getPlugin('status')?.getFormat().link
    return typeof link === 'string' && this.openLink(link)
  }

  openLocalLink(_value: string): boolean {
    return false
  }

  /** Looks for the id in the document alone: it comes from there, and might also name something else on the page. */
  protected showElement(id: string): boolean {
    const element = id && this.pm.content.querySelector(`#${CSS.escape(id)}`)
    if (!element || !this.pm.ensureDOMVisible(element, true)) return false
    this.pm.getPlugin('resting_pages')?.showPageOf(element)
    element.scrollIntoView({ block: 'start' })
    return true
  }
}
