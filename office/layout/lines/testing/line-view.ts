/*
 * Builds documents of paragraphs in an area of fixed width, and reads back the lines that a view
 * draws of them. Documents come from `linesDocument` and follow `linesSchema`; the view needs
 * `linePlugins` to break their paragraphs into lines. The other helpers look at the drawn
 * elements, so they depend on the view having been rendered.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { TextLineType } from '#office/schema/paragraph/text-line.ts'
import { areaWidth, paragraphSchema } from '#office/schema/testing/paragraph-schema.ts'
import { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import type { ElementData } from '#office/view/core/pm-element/element-data.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { DocumentLinkPlugin } from '#office/view/plugins/document-link.ts'
import { DocumentDrawPlugin } from '#office/view/plugins/draw.ts'
import { FontPlugin } from '#office/view/plugins/font.ts'
import { ListPlugin } from '#office/view/plugins/list.ts'
import { DocumentLineBreakerPlugin } from '../document-line-breaker-plugin.ts'
// The page loads it for such texts.
import '../line-order.ts'

export const linesSchema = paragraphSchema.copy({
  nodes: {
    text_line: { type: TextLineType, content: 'inline<_>*' },
    area: {
      type: Area =>
        class extends Area {
          /**
           * The width is set last, so it wins over one in the default styles, and lines break at
           * `areaWidth` whatever the page's size.
           */
          override toRenderDOM(): RenderSpec {
            const style = { ...this.schema.getDefaultContentStyles(), width: `${areaWidth}px` }
            return ['div', { inline_style: style }, contentHole]
          }
        },
    },
  },
})

/** The plugins that make lines of paragraphs. */
export const linePlugins = [
  DocumentDrawPlugin,
  FontPlugin,
  DocumentLinkPlugin,
  ListPlugin,
  DocumentLineBreakerPlugin,
].map(plugin => new PluginSpec(plugin))

export function linesDocument(blocks: readonly NodeJson[], attrs?: AttrValues): RootNode {
  // Without `attrs` the key is left out altogether, rather than being there as undefined.
  const area = { type: 'area', ...(attrs && { attrs }), content: blocks }
  return linesSchema.nodeFromJSON({ type: 'doc', content: [area] }) as RootNode
}

export function text(text: string, ...marks: readonly object[]): NodeJson {
  return { type: 'text', text, ...(marks.length > 0 && { marks }) } as NodeJson
}

/**
 * In document order, across all paragraphs. The array is a snapshot: lines drawn later aren't in
 * it.
 */
export function linesOf({ content }: EditorView): HTMLElement[] {
  return [...content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-line')]
}

export function dataOf<Name extends keyof ElementData>(element: Element, name: Name) {
  return new PmElement(element).getData(name)
}

/** What is seen of a text, in the order in which it stands from left to right, but for spaces. */
export function lettersFromLeft(container: Element) {
  // `left` and `bottom` are px in the viewport, so they compare with each other but change when
  // the page scrolls.
  const letters: { readonly letter: string; readonly left: number; readonly bottom: number }[] = []
  const range = document.createRange()
  const walker = document.createTreeWalker(container, NodeFilter.SHOW_TEXT)
  for (let node = walker.nextNode() as Text | null; node; node = walker.nextNode() as Text | null) {
    for (const [at, letter] of [...node.data].entries()) {
      if (!letter.trim()) continue
      range.setStart(node, at)
      range.setEnd(node, at + 1)
      // Measures where the browser drew the letter, which for text from right to left differs from
      // its place in the string: the second letter of a Hebrew word has the smaller `left` and
      // comes out first.
      const { left, bottom } = range.getBoundingClientRect()
      letters.push({ letter, left, bottom })
    }
  }
  // Only `left` counts here, so letters of several lines get mixed; `bottom` can tell them apart.
  return letters.sort((a, b) => a.left - b.left)
}
