import type { Node } from '#office/model/nodes/node.ts'

export type HolderTypeName = 'title' | 'sub_title' | 'body' | 'page_num' | 'date_time'

/**
 * Whether a holder is the one that is meant among several of its kind. Those of masters have no id, and
 * stand for all.
 */
export function matchesTypeId(holder: Node, typeId: string | null | undefined): boolean {
  const own = holder.attrs.type_id
  return typeId == null || own == null || own === typeId
}
