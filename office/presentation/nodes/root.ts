/*
 * Defines the top node of a presentation: the attributes stored on it, the node class that stands
 * for it and what it hands to the shared state. Its updates pass the root node and the page size
 * to `PresentationState`, so code that has the state can work without looking for the root.
 */
import { presentationVersion } from '#common/files/document-versions.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeClass } from '#office/model/schema/node-type.ts'
import { STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { BasicRoot } from '#office/schema/containers/basic-root.ts'
import { PresentationRootNode } from '../slides/presentation-root-node.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import { registerUpdates } from '../state/register-updates.ts'

export const presentationAttrs = {
  schema: AttrSpec.create({ default: presentationVersion }),
  type: AttrSpec.create({ default: 'presentation' }),
  /** px, the size of every slide */
  cx: AttrSpec.create({ default: 960 }),
  cy: AttrSpec.create({ default: 540 }),
} satisfies AttrMap

/** The root of presentations. */
export class PresentationType extends BasicRoot {
  get isPresentation(): boolean {
    return true
  }

  override get classPrefix(): string {
    return 'orli-o-slide-'
  }

  override get attrs(): AttrMap {
    return presentationAttrs
  }

  override get Node(): NodeClass {
    return PresentationRootNode
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, {
      UPDATE_START: { set_global_root_node: (node, state) => state.setRootNode(node) },
      SELF_START: { set_global_page_size: setPageSize },
    })
  }
}

/**
 * Gives the state rank, as update functions do: `STATE_UPDATE` on each run, even if the size is
 * the same as before. With both attributes at their defaults the page becomes 960 by 540, which is
 * 16:9.
 */
function setPageSize({ attrs }: Node, state: PresentationState): number {
  state.setPageSize(attrs.cx as number, attrs.cy as number)
  return STATE_UPDATE
}
