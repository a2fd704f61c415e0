/*
 * Turns the list attributes of a paragraph into the text of its number. The counts live in the
 * levels kept for each list id, so one counter has to see the paragraphs of a text in order,
 * including those whose number nobody needs.
 */
import { isBulletFormat } from '#office/schema/lists/formats/list-formats.ts'
import {
  type CountedLevel,
  countListItem,
  fillListText,
} from '#office/schema/lists/formats/list-items.ts'
import type { ListLevelJson, NodeJson } from '../../document-json.ts'
import type { ListJson } from '../numbering/list-map.ts'

/** Gives list items the numbers that the engine will. */
export class ItemCounter {
  readonly #lists: ReadonlyMap<string, ListJson>
  readonly #counted = new Map<string, readonly (ListLevelJson & CountedLevel)[]>()

  constructor(lists: ReadonlyMap<string, ListJson>) {
    this.#lists = lists
  }

  /** Empty for a paragraph without one. */
  next(attrs: NodeJson['attrs']): string {
    const levels = this.#levelsOf(String(attrs?.listId))
    const level = Number(attrs?.listLevel ?? 0)
    const own = levels[level]
    if (!own) return ''
    // Counts before the check for bullets, so that these move the list on, too.
    const path = countListItem(levels, level)
    return isBulletFormat(own.format)
      ? ''
      : fillListText(own.text, levels, path).trim().replace(/\.$/, '')
  }

  #levelsOf(id: string): readonly (ListLevelJson & CountedLevel)[] {
    const known = this.#counted.get(id)
    if (known) return known
    const configs = this.#lists.get(id)?.configs ?? []
    // Copies, so that `index` begins at the level's own start and the configs stay without it.
    const levels = configs.map((config, level) => ({ ...config, level, index: config.start }))
    this.#counted.set(id, levels)
    return levels
  }
}
