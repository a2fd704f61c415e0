import type { Node } from '#office/model/nodes/node.ts'
import type { PageRange } from '#office/view/plugins/page-range.ts'
import type { EditorPlugin } from './editor-plugin.ts'
import type { ListenerTarget, TypedTarget } from './listener-target.ts'

/** A table that was pasted, with the lists in it. */
interface ParsedTable {
  readonly node: Node
  readonly listMap?: object
}

interface EditorInput extends EditorPlugin, ListenerTarget {
  parseTable(element: Element, listMap: unknown): Promise<ParsedTable | undefined>
}

interface EditorInputListeners {
  doubleClick: (event: { readonly target: EventTarget | null }) => void
}

/**
 * The plugins that a view may have, by their names. Each plugin of the engine adds itself beside its class.
 * Those here are brought along by editors alone, with the little that the engine asks of them.
 */
export interface ViewPlugins {
  /** offers the colours that the document uses */
  readonly color: EditorPlugin & { addColors(colors: readonly string[]): void }
  readonly input: EditorPlugin & { hasFocus(): boolean; focus(): void }
  readonly 'input:editor': EditorInput & TypedTarget<EditorInputListeners>
  readonly input_data_transfer: EditorPlugin
  readonly navigate: EditorPlugin & { jump(word: string): void; navigateById(id: string): void }
  readonly operator: EditorPlugin & {
    readonly operators: Readonly<Record<string, object>>
    getOperator(name: string): object | undefined
    getAction(name: string): object | undefined
  }
  /** draws only the pages in view */
  readonly page_display: EditorPlugin & {
    showPageByChild(element: Element): boolean
    getPageView(): PageRange
  }
  readonly permission: EditorPlugin & { isPermission(name: string): boolean }
  readonly revision: EditorPlugin & { isRevising(): boolean }
  /** shows one slide at a time */
  readonly slide_view: EditorPlugin & { getSlideIndex(): number }
  /** knows what the selected text has in common, by the names of the marks */
  readonly status: EditorPlugin & { getFormat(): Readonly<Record<string, unknown>> }
}

export type PluginName = keyof ViewPlugins
