import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { InlineStyle } from '#office/model/rendering/styled-elements.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { ListContainer } from '../lists/list-container.ts'
import { pageState } from '../node-state.ts'
import { columnSections } from './column-sections.ts'
import { ContentEditable } from './content-editable.ts'
import type { PageAttrs } from './page.ts'
import { registerPageInfoUpdateMap } from './page-info.ts'

export const editAreaAttrs = {
  /** of the paper; white when it isn't set */
  pageColor: AttrSpec.createOptional({ empty_value: '' }),
  /**
   * A drawing that stands behind the text is also behind the words of headers and footers. Without this it covers them, since
   * the page's text and all its drawings lie in front of headers and footers.
   */
  sharesLayers: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** The space above and below paragraphs ends where a page does, as in word processors; else all of it has to fit. */
  spaceEndsWithPage: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** `linesTogether` of paragraphs that don't say it themselves */
  linesTogether: AttrSpec.createOptional({ normalizer: 'number' }),
  /** Every so many lines have their number beside them. Without it none has. */
  lineNumberStep: AttrSpec.createOptional({ normalizer: 'integer' }),
  /** Lines are counted on from page to page, not anew on each. */
  lineNumbersGoOn: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  columnSections,
  /** The line above footnotes, where it isn't the usual one */
  footnoteLine: AttrSpec.createOptional({
    deep: {
      /** of the text's width */
      share: AttrSpec.create({ default: 1, normalizer: 'number' }),
      /** px */
      thickness: AttrSpec.create({ default: 1, normalizer: 'number' }),
      color: AttrSpec.create({ default: 'currentcolor' }),
      /** at its left, 0, up to its right, 1 */
      place: AttrSpec.create({ default: 0, normalizer: 'number' }),
    },
  }),
} satisfies AttrMap

/** `footnoteLine` with all its values */
export interface FootnoteLine {
  readonly share: number
  readonly thickness: number
  readonly color: string
  readonly place: number
}

/** For the style sheet of pages */
function styleOfLine({ share, thickness, color, place }: FootnoteLine): InlineStyle {
  return {
    '--orli-line-size': `${share * 100}% ${thickness}px`,
    '--orli-line-color': color,
    '--orli-line-place': `${place * 100}%`,
  }
}

const parts = new DrawnParts('pages', 'pageFilling', 'indicators')

/** The body of a document: the text that runs over its pages. */
export class EditAreaType extends ListContainer(ContentEditable(NonEditableType)) {
  get isEditArea(): boolean {
    return true
  }

  /** of pages */
  get pseudoType(): NodeType {
    return this.schema.nodeType('page')
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerPageInfoUpdateMap(this)
    this.registerListContainer(map)
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, ...editAreaAttrs }
  }

  /** The one page that stands for all: layout draws it as often as the text needs. */
  createPseudoNode(node: Node): Node {
    const { page_size: size, page_padding: padding, page_decorate_height: height } = pageState(node)
    return this.pseudoType.create({
      width: size?.width ?? 0,
      height: size?.height ?? 0,
      marginLeft: padding?.left ?? 0,
      marginTop: padding?.top ?? 0,
      marginRight: padding?.right ?? 0,
      marginBottom: padding?.bottom ?? 0,
      decoratorMaxHeight: height ?? 0,
      color: node.getAttrValue('pageColor') ?? '',
      sharesLayers: node.getAttrValue('sharesLayers') ?? false,
    } satisfies PageAttrs)
  }

  /** As high as the text where there are no pages. */
  getPageFillingDOM(dom: Element): Element | null {
    return parts.find(dom, 'pageFilling')
  }

  override getIndicatorWrapperDOM(dom: Element): Element | null {
    return parts.find(dom, 'indicators')
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const prefix = 'orli-o-doc-pm-edit-area'
    const line = node.attrs.footnoteLine as FootnoteLine | undefined
    const inline_style = line ? styleOfLine(line) : undefined
    const children = parts.draw({
      pages: ['div', { class: `${prefix}-page-container` }, contentHole],
      pageFilling: ['div', { class: `${prefix}-page-filling` }],
      indicators: drawingSpecs.createIndicatorWrapper(0, 0),
    })
    return ['div', this.renderAttrs({ orliedit: 'true', inline_style }, node, options), ...children]
  }

  override toCopyDOM(): RenderSpec {
    return ['div', contentHole]
  }
}
