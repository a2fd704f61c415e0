/*
 * Draws the empty sheet of a page and finds its parts again in the DOM. The sheet has one body,
 * which holds the header, the content, the footer and the page number. Only the content has a hole
 * for child nodes; the other boxes are rendered empty, to be found through `getDecoratorDOM`.
 * Rendering and lookup share the class prefix and the part names, so a part renamed on one side
 * only would no longer be found.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'

/** What the edit area makes its page of (`createPseudoNode`). Lengths in px. */
export interface PageAttrs {
  readonly width: number
  readonly height: number
  readonly marginLeft: number
  readonly marginTop: number
  readonly marginRight: number
  readonly marginBottom: number
  /** the most that a header or footer may take */
  readonly decoratorMaxHeight: number
  /** of the paper; empty for white */
  readonly color: string
  /** as the edit area has it */
  readonly sharesLayers: boolean
}

const pageAttrs = {
  width: AttrSpec.empty,
  height: AttrSpec.empty,
  marginLeft: AttrSpec.empty,
  marginTop: AttrSpec.empty,
  marginRight: AttrSpec.empty,
  marginBottom: AttrSpec.empty,
  decoratorMaxHeight: AttrSpec.empty,
  color: AttrSpec.create({ default: '' }),
  sharesLayers: AttrSpec.create({ default: false }),
} satisfies AttrMap

/** The view knows pages by it, as its `pageClass`. */
const prefix = 'orli-o-doc-pm-page'

/**
 * `draw` and `find` both go by these names, so the keys in `renderContent` and the lookups in
 * `PageType` have to match them.
 */
const contentParts = new DrawnParts('text', 'drawings')

/** The sheet that text is drawn on. No document holds one: the edit area makes it, layout draws it. */
export class PageType extends NonEditableType {
  get isPage(): boolean {
    return true
  }

  get isPseudoType(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return pageAttrs
  }

  /**
   * The body is found by position, its parts by class. An element put before the body in the sheet
   * would break every lookup below.
   */
  getBodyDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  getHeaderDOM(dom: Element): Element | null {
    return this.#getPartDOM(dom, 'header')
  }

  getContentDOM(dom: Element): Element | null {
    return this.#getPartDOM(dom, 'content')
  }

  getFooterDOM(dom: Element): Element | null {
    return this.#getPartDOM(dom, 'footer')
  }

  getPageNumberDOM(dom: Element): Element | null {
    return this.#getPartDOM(dom, 'page-number')
  }

  /**
   * Goes by the whole class name, so the order of the parts doesn't matter. The result is null if
   * the body or the part is missing.
   */
  #getPartDOM(dom: Element, part: string): Element | null {
    const parts = [...(this.getBodyDOM(dom)?.children ?? [])]
    return parts.find(child => child.classList.contains(`${prefix}-${part}`)) ?? null
  }

  /**
   * Takes the `decoratorType` of a decorator's type. Note that "page_num" there is "page-number"
   * in the class. An unknown name throws, while a known part that isn't in the DOM gives null.
   */
  getDecoratorDOM(dom: Element, decoratorType: string): Element | null {
    if (decoratorType === 'header') return this.getHeaderDOM(dom)
    if (decoratorType === 'footer') return this.getFooterDOM(dom)
    if (decoratorType === 'page_num') return this.getPageNumberDOM(dom)
    throw new Error(`Invalid decorator type. (${decoratorType})`)
  }

  /** Where the page's blocks go. */
  getEditableAreaDOM(dom: Element): Element | null {
    // One level below the text part, whose own element only carries the margins. The drawings part
    // has no such wrapper and is returned itself.
    return contentParts.find(this.getContentDOM(dom), 'text')?.firstElementChild ?? null
  }

  /** Where the floating drawings go. */
  getGraphContainerDOM(dom: Element): Element | null {
    return contentParts.find(this.getContentDOM(dom), 'drawings')
  }

  override toRenderDOM(node: Node): RenderSpec {
    const page = node.attrs as unknown as PageAttrs
    const width = px(page.width)
    const paper = page.color ? { 'background-color': page.color } : {}
    // The box is at least as high as the margin it stands in and grows with its content up to the
    // maximum. Should the margin be the larger of the two, it wins, as `min-height` does in CSS.
    const decorator = (part: string, marginHeight: number): RenderSpec => [
      'div',
      {
        class: `${prefix}-decorator ${prefix}-${part}`,
        inline_style: {
          width,
          'min-height': px(marginHeight),
          'max-height': px(page.decoratorMaxHeight),
        },
      },
    ]
    return [
      'div',
      { class: prefix, inline_style: { width, height: px(page.height), ...paper } },
      [
        'div',
        { class: page.sharesLayers ? `${prefix}-body ${prefix}-layers` : `${prefix}-body` },
        decorator('header', page.marginTop),
        renderContent(page),
        decorator('footer', page.marginBottom),
        ['div', { class: `${prefix}-decorator ${prefix}-page-number` }],
      ],
    ]
  }
}

/**
 * The side margins are on the outer element and the container takes the rest of the width: a page
 * of 800 px with margins of 100 and 50 leaves 650 px for text.
 */
function renderContent({ width, marginLeft, marginRight }: PageAttrs): RenderSpec {
  const container = {
    class: `${prefix}-content-container`,
    // For apps, as the next one: nothing here reads them.
    editable: 'true',
    'orli-paginated': 'false',
    orliedit: 'true',
    inline_style: { width: px(width - marginLeft - marginRight) },
  }
  const margins = { 'margin-left': px(marginLeft), 'margin-right': px(marginRight) }
  const parts = contentParts.draw({
    text: [
      'div',
      { class: `${prefix}-content-padding`, inline_style: margins },
      ['div', container, contentHole],
    ],
    drawings: ['div', { class: 'orli-o-doc-graph-container' }],
  })
  return ['div', { class: `${prefix}-content`, inline_style: { width: px(width) } }, ...parts]
}

/**
 * Neither rounds nor checks, so lengths have to be numbers already in px.
 */
function px(length: number): string {
  return `${length}px`
}
