import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentOf } from '#office/schema/testing/document-of.ts'
import { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { DocumentLinkPlugin } from '#office/view/plugins/document-link.ts'
import { DocumentDrawPlugin } from '#office/view/plugins/draw.ts'
import { FontPlugin } from '#office/view/plugins/font.ts'
import { DocumentGeometryPlugin } from '#office/view/plugins/geometry.ts'
import { ListPlugin } from '#office/view/plugins/list.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { DocumentLineBreakerPlugin } from '../../lines/document-line-breaker-plugin.ts'
import { PaginatorPlugin } from '../paginator-plugin.ts'

/** The plugins that make pages. */
export const pagePlugins = [
  DocumentDrawPlugin,
  FontPlugin,
  DocumentLinkPlugin,
  ListPlugin,
  DocumentGeometryPlugin,
  DocumentLineBreakerPlugin,
  PaginatorPlugin,
].map(plugin => new PluginSpec(plugin))

export function openPages(...blocks: readonly NodeJson[]): EditorView {
  return openView({ doc: documentOf(...blocks), plugins: pagePlugins })
}

export function paginatorOf(view: EditorView): PaginatorPlugin {
  return view.getPlugin('paginator')!
}

/** The text's line breaks end lines. */
export function paragraph(text = '', attrs: AttrValues = {}): NodeJson {
  const lines = text.split('\n').map(line => (line ? [{ type: 'text', text: line }] : []))
  const content = lines.flatMap((line, index) => (index ? [{ type: 'hard_break' }, ...line] : line))
  return { type: 'paragraph', attrs, content }
}

/** A cell's text may end in a slash and the number of rows that it covers. */
export function table(rows: readonly (readonly string[])[], height: number): NodeJson {
  return {
    type: 'table',
    attrs: { colgroup: rows[0]!.map(() => ({ width: 100 })) },
    content: rows.map(cells => ({
      type: 'table_row',
      attrs: { height },
      content: cells.map(cell => {
        const [text, rowspan = 1] = cell.split('/')
        const attrs = { rowspan: Number(rowspan) }
        return { type: 'table_cell', attrs, content: [paragraph(text)] }
      }),
    })),
  }
}

/** The text on each page. */
export function textsOf({ content }: EditorView): string[] {
  const pages = [...content.querySelectorAll('.orli-o-doc-pm-page-content-container')]
  return pages.map(page => page.textContent)
}
