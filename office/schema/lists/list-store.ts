import { isEqual } from 'es-toolkit'
import { randomId } from '#common/random-id.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import { listTypeOf } from './formats/list-formats.ts'
import { type ListLevelJson, listConfigAttrs } from './level-attrs.ts'
import type { ListInfo } from './list-map.ts'
import { listMaxLevel } from './list-max-level.ts'

/** The look of a list that may still gain levels: always an entry for each. */
export interface GrowingListInfo extends ListInfo {
  readonly configs: (ListLevelJson | null)[]
}

export interface StoredList<N> {
  readonly node: N
  /** px. None here: a derived store may give it to a list, and those inside have it, too. */
  readonly indent: number
  readonly level: number
  readonly id: string
  /** of the paragraphs that are its items */
  readonly attrs: { readonly listId: string; readonly listLevel: number }
  readonly info: GrowingListInfo
}

/** Within it, lists that stand in each other are levels of one list. */
export interface ListWrapper<N> {
  /** null when no node was met */
  readonly node: N | null
  /** those that are open, the outermost first */
  readonly lists: StoredList<N>[]
}

export interface ListContainerRecord<N> {
  readonly node: N | null
  readonly wrappers: ListWrapper<N>[]
  readonly map: Record<string, ListInfo | null>
  has_list: boolean
  /** of the container's node; the map is the same and complete once the walk is over */
  readonly attrs: { readonly listMap: Record<string, ListInfo | null> }
}

type Kind = 'container' | 'wrapper' | 'list' | (string & {})

/**
 * Follows a walk over nested lists and turns them into what documents have: list ids and levels for
 * paragraphs, and the lists' looks for their container.
 */
export abstract class ListStore<N> {
  #container: ListContainerRecord<N> | null = null

  /** Nodes of other kinds don't matter. */
  protected abstract getNodeType(node: N): Kind
  protected abstract getListType(node: N): 'ol' | 'ul'
  /** How the list looks at its level, if it says so. */
  protected abstract createListConfig(node: N, level: number): ListLevelJson | null

  /** Called when the walk enters a node. */
  add(node: N): void {
    const kind = this.getNodeType(node)
    if (kind === 'container') this.addContainer(node)
    else if (kind === 'wrapper') this.addWrapper(node)
    else if (kind === 'list') this.addList(node)
  }

  /** Called when the walk leaves it again. */
  remove(node: N): void {
    const kind = this.getNodeType(node)
    if (kind === 'container') this.removeContainer(node)
    else if (kind === 'wrapper') this.removeWrapper(node)
    else if (kind === 'list') this.removeList(node)
  }

  getContainer(): ListContainerRecord<N> | null {
    return this.#container
  }

  getWrapper(): ListWrapper<N> | null {
    return this.#container?.wrappers.at(-1) ?? null
  }

  getList(): StoredList<N> | null {
    return this.getWrapper()?.lists.at(-1) ?? null
  }

  /** The first container counts for the whole walk. */
  addContainer(node: N | null): void {
    this.#container ??= this.createContainer(node)
  }

  removeContainer(node: N): void {
    if (this.#container?.node === node) this.#container = null
  }

  addWrapper(node: N | null): void {
    this.addContainer(null)
    this.#container!.wrappers.push(this.createWrapper(node))
  }

  removeWrapper(node: N): void {
    if (this.getWrapper()?.node === node) this.#container!.wrappers.pop()
  }

  /** Lists that are nested deeper than there are levels don't count. */
  addList(node: N): void {
    if (!this.getWrapper()) this.addWrapper(null)
    const { lists } = this.getWrapper()!
    if (lists.length >= listMaxLevel) return
    const list = this.createList(node, lists.length, lists.at(-1) ?? null)
    lists.push(list)
    this.storeList(list)
  }

  removeList(node: N): void {
    if (this.getList()?.node === node) this.getWrapper()!.lists.pop()
  }

  /** A list inside another goes on with it as its next level, unless that level already looks different. */
  protected createList(node: N, level: number, parent: StoredList<N> | null): StoredList<N> {
    const config = this.#normalConfig(node, level)
    if (!parent) {
      return createStoredList(node, level, null, randomId(), {
        type: this.#typeOf(node, config),
        configs: fillLevels([config]),
      })
    }
    const { id, info } = parent
    const existing = info.configs[level]
    if (existing && config && !isEqual(existing, config)) {
      const configs = fillLevels([...info.configs.slice(0, level), config])
      return createStoredList(node, level, parent, randomId(), { ...info, configs })
    }
    info.configs[level] ??= config
    return createStoredList(node, level, parent, id, info)
  }

  #normalConfig(node: N, level: number): ListLevelJson | null {
    const config = this.createListConfig(node, level)
    return AttrSpec.normalizeAttrValues(listConfigAttrs, config) ?? null
  }

  #typeOf(node: N, config: ListLevelJson | null): 'ol' | 'ul' {
    if (!config?.format) return this.getListType(node)
    return listTypeOf(config.format)
  }

  protected storeList({ id, info }: StoredList<N>): void {
    const container = this.#container!
    if (Object.hasOwn(container.map, id)) return
    container.map[id] = info
    container.has_list = true
  }

  protected createContainer(node: N | null): ListContainerRecord<N> {
    const map = Object.create(null)
    return { node, wrappers: [], map, has_list: false, attrs: { listMap: map } }
  }

  protected createWrapper(node: N | null): ListWrapper<N> {
    return { node, lists: [] }
  }
}

export function createStoredList<N>(
  node: N,
  level: number,
  parent: StoredList<N> | null,
  id: string,
  info: GrowingListInfo,
): StoredList<N> {
  const attrs = { listId: id, listLevel: level }
  return { node, indent: parent?.indent ?? 0, level, id, attrs, info }
}

/**
 * Gives one entry for each level, null for those without a look of their own. Containers take over this very array while
 * the walk may still fill in levels. Were it shorter, they would normalise it, and keep a copy.
 */
export function fillLevels(configs: NonNullable<ListInfo['configs']>): (ListLevelJson | null)[] {
  return Array.from({ length: listMaxLevel }, (_, level) => configs[level] ?? null)
}
