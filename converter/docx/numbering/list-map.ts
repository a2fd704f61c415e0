import { listTypeOf } from '#office/schema/lists/formats/list-formats.ts'
import { maxStart } from '#office/schema/lists/formats/max-start.ts'
import type { ListLevelJson } from '../../document-json.ts'
import { scriptNumbers } from '../../script-numbers.ts'
import { levelCount } from '../text-limits.ts'
import { isWritten, levelJson, withoutBullets, withSigns } from './level-json.ts'
import type { NumberingDefinition } from './numbering-definitions.ts'
import type { NumberingLevel } from './numbering-level.ts'

/** A list as the engine has it in `listMap`. */
export interface ListJson {
  readonly type: string
  readonly configs: readonly ListLevelJson[]
}

interface List {
  readonly id: string
  readonly configs: readonly ListLevelJson[]
  /** The levels of which the list has but one number, written as a sign. */
  readonly written: ReadonlySet<number>
  /** What the engine gives the next item of each level. */
  readonly next: number[]
}

/**
 * The lists of one text: the body, a header, a text box. The engine counts by itself, simply: up by
 * one, and anew below a higher level. Where the file's numbers go another way, a new list begins
 * with them.
 */
export class ListMap {
  readonly #prefix: string
  readonly #lists = new Map<string, List>()
  readonly #json = new Map<string, ListJson>()

  /** Ids begin with `prefix`. */
  constructor(prefix: string) {
    this.#prefix = prefix
  }

  /** The id of the list in which an item with these numbers comes next */
  listFor(definition: NumberingDefinition, level: number, numbers: readonly number[]): string {
    const lastPlain = definition.levels[level]?.plainNumbers ? level : -1
    const look = `${definition.look}:${lastPlain}`
    const current = this.#lists.get(look)
    const shown = shownLevels(definition.levels[level], level)
    if (current && isNext(current, numbers, shown)) {
      advance(current, level)
      return current.id
    }
    const list = this.#begin(definition, lastPlain, numbers)
    this.#lists.set(look, list)
    advance(list, level)
    return list.id
  }

  /** By id, the lists that were begun here. */
  get json(): ReadonlyMap<string, ListJson> {
    return this.#json
  }

  /** Adds the lists of a text that stands inside this one. */
  takeIn(inner: ListMap): void {
    for (const [id, list] of inner.#json) this.#json.set(id, list)
  }

  /** All levels down to `lastPlain` are counted as 1, 2, 3. It is -1 where each keeps its own format. */
  #begin(definition: NumberingDefinition, lastPlain: number, numbers: readonly number[]): List {
    const id = `${this.#prefix}${this.#json.size + 1}`
    const starts = definition.starts.map((start, index) =>
      Math.min(numbers[index] ?? start, maxStart),
    )
    const signs = definition.levels.map((level, index) =>
      isWritten(level, index <= lastPlain)
        ? scriptNumbers.get(level.format)!(starts[index]!)
        : undefined,
    )
    const configs = definition.levels.map((level, index) => {
      const written = withSigns(withoutBullets(level, definition.levels), signs)
      return levelJson(written, index, starts[index]!, index <= lastPlain, signs[index])
    })
    const first = configs[0]?.format ?? ''
    this.#json.set(id, { type: listTypeOf(first), configs })
    const written = signs.flatMap((sign, index) => (sign === undefined ? [] : index))
    const next = configs.map(({ start }) => start)
    return { id, configs, written: new Set(written), next }
  }
}

/**
 * Whether the engine would show these `numbers` next. Of the item's own level it shows the next number, of those above the
 * last one. A level that has given none counts as having given its start.
 */
function isNext(list: List, numbers: readonly number[], shown: readonly number[]): boolean {
  const own = numbers.length - 1
  return shown.every(level => {
    const next = list.next[level] ?? 0
    const start = list.configs[level]?.start ?? 0
    const given = list.written.has(level) ? start : level === own ? next : Math.max(next - 1, start)
    return given === Math.min(numbers[level] ?? 0, maxStart)
  })
}

function advance(list: List, level: number): void {
  for (let above = 0; above < level; above++) {
    if (list.next[above] === list.configs[above]?.start) list.next[above]!++
  }
  list.next[level]!++
  for (let below = level + 1; below < levelCount; below++) {
    list.next[below] = list.configs[below]?.start ?? 0
  }
}

/** The levels whose numbers an item of `level` shows. */
function shownLevels(definition: NumberingLevel | undefined, level: number): number[] {
  if (!definition || definition.format === 'bullet') return []
  const shown = Array.from(definition.text.matchAll(/%([1-9])/g), match => Number(match[1]) - 1)
  return shown.filter(index => index <= level)
}
