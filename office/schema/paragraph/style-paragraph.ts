/*
 * Turns a paragraph into the definition of a style: after each update of such a node, its merged
 * values are published in the document's global state under the level of the style. The same class
 * reads a style back from copied HTML and writes its marks into the HTML that is copied.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import type { DocumentGlobalState } from '../containers/document-global-state.ts'
import { DefaultParagraph } from './default-paragraph.ts'
import { DocumentBaseParagraph, styleLevelOf } from './document-paragraph.ts'
import { headingConfigs } from './heading-configs.ts'

/** One of a document's styles. Paragraphs with the style look like it. */
export class StyleParagraphType extends DefaultParagraph(DocumentBaseParagraph) {
  get isStyleParagraph(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    // This has to run at the end of the node's own update, since it publishes CSS, tab and mark
    // values that earlier steps compute.
    map.register(map.SELF_END, this.name, 'set_paragraph_style', null, (node, state) =>
      this.#publishStyle(node, state),
    )
  }

  #publishStyle(node: Node, globalState: GlobalState): void {
    const state = globalState as DocumentGlobalState
    // The level is the key, so publishing again replaces what the state held for that style. The
    // marks are handed on both as JSON and as instances.
    state.setCustomStyle(styleLevelOf(node), {
      marks_json: node.textMarksJSON,
      marks: node.textMarks,
      css: this.getCssAttrs(node),
      tab: this.getTabAttrValues(node),
    })
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[data-orli-style-paragraph]': (dom, context) => this.parseDOM(dom, context) }
  }

  override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
    const parsed = super.parseAttrsFromDom(attrs, dom, context)
    // A missing attribute gives NaN, which fails the comparison just as 0 does, so neither names a
    // heading. An index without a config leaves the parsed attributes as they are.
    const index = Number.parseInt(dom.getAttribute('data-orli-style-paragraph') ?? '', 10)
    const config = index > 0 ? headingConfigs[index] : undefined
    return config ? { ...parsed, headingId: config.id, headingLevel: config.level } : parsed
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = super.renderAttrsDom(attrs, node, options)
    // The marks are attributes of the paragraph and not of its text, so a copy would lose them
    // unless they became inline CSS.
    const isCopy = options.target === 'clipboard'
    return isCopy ? addInlineStyle(rendered, setToStyle(node.textMarks)) : rendered
  }
}
