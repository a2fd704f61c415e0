import type { DomParser } from '../dom/dom-parser.ts'
import type { DomRenderer } from '../dom/dom-renderer.ts'
import type { RootNode } from '../nodes/root-node.ts'
import type { MultiSelection } from '../selection/multi-selection.ts'

/**
 * Members of schemas whose code itself builds on schemas and nodes. The modules that know how install
 * them on `SchemaBase` with `mixinClassMembers` as they load.
 */
export interface SchemaMembers {
  createDomParser(): DomParser
  createDomRenderer(): DomRenderer
  /** The first place for text at the start of the document. */
  findInitialSelection(root: RootNode): MultiSelection
}
