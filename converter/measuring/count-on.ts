import { type CountedLevel, countListItem } from '#office/schema/lists/formats/list-items.ts'
import type { ListLevelJson, NodeJson } from '../document-json.ts'

export interface StoredList {
  readonly type: string
  /** by level */
  readonly configs: readonly Partial<ListLevelJson>[]
}

/** A list while its items are counted. */
interface Count {
  readonly levels: readonly CountedLevel[]
  /** the list that goes on with its numbers, once there is one */
  goingOn?: { readonly id: string; readonly level: number }
}

/**
 * The paragraphs of a text that began elsewhere, as in the column before, with the numbers that follow those of `earlier`.
 * Each text counts the items in it alone: so new lists are added to `lists`, which begin with these numbers.
 */
export function countOn<List extends StoredList>(
  paragraphs: readonly NodeJson[],
  earlier: readonly NodeJson[],
  lists: Map<string, List>,
): readonly NodeJson[] {
  const counts = new Map<unknown, Count>()
  for (const { attrs } of earlier) {
    const list = lists.get(String(attrs?.listId))
    if (!list) continue
    const count = counts.get(attrs!.listId) ?? { levels: levelsOf(list) }
    counts.set(attrs!.listId, count)
    countListItem(count.levels, levelOf(attrs))
  }
  if (counts.size === 0) return paragraphs
  return paragraphs.map(paragraph => {
    const { attrs } = paragraph
    const count = counts.get(attrs?.listId)
    if (!count) return paragraph
    const level = levelOf(attrs)
    // Below a higher level than those so far, deeper ones begin anew: their numbers mustn't go on there, so it takes a
    // list of its own. None is higher than 0: from there on, nobody asks for the numbers any more.
    if (!count.goingOn || level < count.goingOn.level) {
      const id = String(attrs!.listId)
      count.goingOn = { id: addList(id, countListItem(count.levels, level), lists), level }
    } else if (count.goingOn.level > 0) countListItem(count.levels, level)
    return { ...paragraph, attrs: { ...attrs, listId: count.goingOn.id } }
  })
}

const levelOf = (attrs: NodeJson['attrs']): number => Number(attrs?.listLevel ?? 0)

const levelsOf = ({ configs }: StoredList): CountedLevel[] =>
  configs.map(({ start = 1 }, level) => ({ level, start, index: start }))

/** Adds a copy of a list whose first item has these numbers, from level 0 on, and gives its id. */
function addList<List extends StoredList>(
  id: string,
  numbers: readonly number[],
  lists: Map<string, List>,
): string {
  const list = lists.get(id)!
  const configs = list.configs.map((config, level) => {
    const start = numbers[level]
    return start === undefined ? config : { ...config, start }
  })
  // A text may run through thousands of boxes: names that grew with each would fill the memory.
  const name = `${id.replace(/-on\d+$/, '')}-on${lists.size}`
  lists.set(name, { ...list, configs })
  return name
}
