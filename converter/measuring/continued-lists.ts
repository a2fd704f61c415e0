import type { ListLevelJson, NodeJson } from '../document-json.ts'

interface ListJson {
  /** by level */
  readonly configs: readonly ListLevelJson[]
}

/**
 * The lists of a text whose beginning stands elsewhere, as in the column before. Each text counts the items in it alone: so
 * these lists begin with the number that follows their items in `earlier`.
 */
export function continuedLists(
  listMap: Record<string, unknown> | undefined,
  earlier: readonly NodeJson[],
): Record<string, unknown> | undefined {
  if (!listMap || earlier.length === 0) return listMap
  const counts = new Map<unknown, number[]>()
  for (const { attrs } of earlier) {
    const level = Number(attrs?.listLevel ?? 0)
    // What is deeper begins anew.
    const own = (counts.get(attrs?.listId) ?? []).slice(0, level + 1)
    own[level] = (own[level] ?? 0) + 1
    counts.set(attrs?.listId, own)
  }
  const lists = Object.entries(listMap as Record<string, ListJson>).map(([id, list]) => {
    const own = counts.get(id) ?? []
    const configs = list.configs.map((config, level) => ({
      ...config,
      start: config.start + (own[level] ?? 0),
    }))
    return [id, { ...list, configs }] as const
  })
  return Object.fromEntries(lists)
}
