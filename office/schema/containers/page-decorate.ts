import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { FoundNode } from '#office/model/nodes/content-query.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { STATE_NONE, STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { pageSections } from './page-sections.ts'

export const DECORATOR_TYPES = ['header', 'footer', 'page_num'] as const
export type DecoratorType = (typeof DECORATOR_TYPES)[number]

/** The first page, each second one, and all others. */
export const DECORATOR_PAGE_TYPES = ['cover', 'even', 'normal'] as const
export type DecoratorPageType = (typeof DECORATOR_PAGE_TYPES)[number]

const flag = AttrSpec.create({ default: false })

export const decorateAttrs = {
  /** headers and footers are shown */
  'place-show': flag,
  /** the first page has its own */
  'place-cover': flag,
  /** even pages have their own */
  'place-even': flag,
  /** page numbers are shown */
  'num-show': flag,
  /** the first page shows none */
  'num-cover': flag,
  /** on even pages the number is on the other side */
  'num-even': flag,
  /** what the first page counts as; without it 1, or 0 where it shows no number */
  'num-first': AttrSpec.createOptional({ normalizer: 'integer' }),
  /** "t" or "b" for the top or the bottom, then "l" or "r" */
  'num-pos': AttrSpec.create({ default: 'br' }),
  sections: pageSections,
} satisfies AttrMap

const flagNames = Object.entries(decorateAttrs).flatMap(([name, spec]) =>
  spec === flag ? [name] : [],
)

/** Holds the headers, footers and the number that pages are drawn with, and says which appear. */
export class PageDecorateType extends NonEditableType {
  get isPageDecorate(): boolean {
    return true
  }

  override get printable(): boolean {
    return false
  }

  override get attrs(): AttrMap {
    return decorateAttrs
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.FROM_PARENT, this.name, 'set_page_content_size', null, takePageContentSize)
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    const matcher: NodeMatcher = dom => ({
      ...Object.fromEntries(flagNames.map(name => [name, dom.getAttribute(name) === 'true'])),
      'num-pos': dom.getAttribute('num-pos') || 'br',
      // Where none is set this is no number, which the attribute's normalizer drops.
      'num-first': Number.parseInt(dom.getAttribute('num-first') ?? '', 10),
    })
    return { 'div[orlidecorate]': matcher }
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const { sections: _sections, ...plain } = node.attrs
    const attrs = Object.entries(plain).map(([name, value]) => [name, String(value)])
    const given = {
      class: 'orli-o-doc-pm-decorator-container',
      orlidecorate: 'true',
      ...Object.fromEntries(attrs),
    }
    return ['div', this.renderAttrs(given, node, options), contentHole]
  }
}

/** The number that the first page of the `page_decorate` node's document has, shown or not. */
export function firstPageNumber({ attrs }: Node): number {
  return (attrs['num-first'] as number | undefined) ?? (attrs['num-cover'] ? 0 : 1)
}

function takePageContentSize(node: Node, parent: Node): number {
  const size = parent.getState('page_content_size')
  if (size === node.getState('page_content_size')) return STATE_NONE
  node.setState('page_content_size', size)
  return STATE_UPDATE
}

/** `parent` is the root or the `page_decorate` node. The offset counts from the start of its content. */
export function findPageDecorator(
  parent: Node,
  decoratorType: DecoratorType,
  pageType: string,
): FoundNode {
  const path = pathToDecorators(parent)
  if (decoratorType === 'page_num') return parent.query(`${path}/page_num`, true)!
  // Those of later sections stand behind the document's own, so the first match is the right one.
  const found = parent
    .queryAll(`${path}/HeaderFooter`)
    .find(
      ({ node }) =>
        node.is('HeaderFooter') &&
        node.type.decoratorType === decoratorType &&
        node.attrs.type === pageType,
    )
  if (found) return found
  throw new RangeError(`There is no matched node. name: ${decoratorType}, type: ${pageType}`)
}

function pathToDecorators(parent: Node): string {
  if (parent.is('RootType')) return '/page_decorate'
  if (parent.is('PageDecorate')) return ''
  throw new RangeError(`Invalid parent node: ${parent.type.name}`)
}
