import type { Node } from '#office/model/nodes/node.ts'

export type HolderTypeName = 'title' | 'sub_title' | 'body' | 'page_num' | 'date_time'

/**
 * Whether a placeholder is the one with that `type_id`, which tells several of one kind on a layout or slide apart. Those
 * of masters have none and match every id.
 */
export function matchesTypeId(holder: Node, typeId: string | null | undefined): boolean {
  const own = holder.attrs.type_id
  return typeId == null || own == null || own === typeId
}

/** Nothing for other objects. `HolderType` has it, which builds on this file and so can't be named here. */
export function holderTypeOf({ type }: Node): HolderTypeName | undefined {
  return 'holderType' in type ? (type.holderType as HolderTypeName) : undefined
}
