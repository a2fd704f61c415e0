/*
 * Defines the root of a document and feeds its page setup into the state that the nodes below
 * read. `DocumentRootNode` creates a `DocumentGlobalState`, and `DocumentType` registers two
 * update functions that fill it: one stores the root node, the other derives size, padding,
 * content size and header height from `page_setup`. After an edit, `keepPlaces` and
 * `placesBetween` hand over to the section helpers, since sections name their blocks by place.
 */
import { isEqual } from 'es-toolkit'
import { documentVersion } from '#common/files/document-versions.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import type { NodeClass } from '#office/model/schema/node-type.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { BasicRoot } from './basic-root.ts'
import { DocumentGlobalState } from './document-global-state.ts'
import { moveSections } from './move-sections.ts'
import { takePageInfo } from './page-info.ts'
import { PageSetup, type PageSetupRecord, pageSetupAttrs } from './page-setup.ts'
import { sectionsBetween } from './restored-sections.ts'

export class DocumentRootNode extends RootNode {
  override createGlobalState(): DocumentGlobalState {
    return new DocumentGlobalState()
  }
}

export const documentAttrs = {
  schema: AttrSpec.create({ default: documentVersion }),
  type: AttrSpec.create({ default: 'document' }),
  page_setup: AttrSpec.create({ deep: pageSetupAttrs }),
} satisfies AttrMap

/** The root of word-processing documents. */
export class DocumentType extends BasicRoot {
  get isDocument(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return documentAttrs
  }

  override get Node(): NodeClass {
    return DocumentRootNode
  }

  /**
   * `places` is what `placesBetween` gave for blocks that an undone deletion brings back. `after`
   * itself is returned where there are no sections to move or the change reaches outside the edit
   * area.
   */
  override keepPlaces(
    before: RootNode,
    after: RootNode,
    from: number,
    to: number,
    { places }: Slice,
  ): RootNode {
    return moveSections(before, after, from, to, places)
  }

  override placesBetween(root: RootNode, from: number, to: number): AttrValues | undefined {
    return sectionsBetween(root, from, to)
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.UPDATE_START, this.name, 'set_global_root_node', null, setGlobalRootNode)
    map.register(map.SELF_START, this.name, 'set_page_setup', null, setPageSetup)
  }
}

function setGlobalRootNode(node: Node, state: GlobalState): void {
  state.setRootNode(node)
}

/** The root's own update comes before that of its children, which read the sizes. */
function setPageSetup(node: Node, globalState: GlobalState): number {
  // The cast holds because `DocumentRootNode` creates the state.
  const state = globalState as DocumentGlobalState
  const setup = node.attrs.page_setup as PageSetupRecord
  node.setState('page_setup', setup)
  state.setPageSetup(setup)

  const size = keepEqual(state.getPageSize(), PageSetup.getPageSize(setup))
  const padding = keepEqual(state.getPagePadding(), PageSetup.getPagePadding(setup))
  // Derived from the kept records, so size and padding have to be settled first.
  const contentSize = PageSetup.getPageContentSize(size, padding)
  const content = keepEqual(state.getPageContentSize(), contentSize)
  state.setPageSize(size)
  state.setPagePadding(padding)
  state.setPageContentSize(content)
  state.setPageDecorateHeight(PageSetup.getDecorateMaxHeight(content))
  // Handed the global state, so it runs once the sizes are in it.
  takePageInfo(node, state)
  return STATE_UPDATE
}

/** Another record, even with the same values, would have every page drawn again. */
function keepEqual<T>(before: T | undefined, value: T): T {
  // The first run has no `before` and takes `value`. Later, a new 800 × 1000 record equal to the
  // stored one gives back the stored object, so a check by `===`, as in `takePageContentSize`,
  // sees no change.
  return before !== undefined && isEqual(before, value) ? before : value
}
