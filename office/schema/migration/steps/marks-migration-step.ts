/*
 * Collects the positions of nodes whose marks the subclass's hooks would change, then rewrites
 * those nodes from the last to the first. A node is rewritten in one go with its direct inline
 * children, its own text and list marks and its list map. Identity stands for "unchanged" at every
 * level, so a hook that returns an equal but new set causes a needless replacement. Hooks run once
 * to find a node and again to replace it, so they must give the same result both times.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { ListInfo, ListMap } from '../../lists/list-map.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

/** Rewrites marks, wherever a document holds them. */
export abstract class MarksMigrationStep extends MigrationStep {
  /** Of inline nodes; nothing when they stay. */
  protected migrateMarks(_marks: MarkSet, _node: Node): MarkSet | undefined {
    return undefined
  }

  /** The marks that blocks and lists hold as JSON; nothing when they stay. */
  protected migrateJsonMarks(_marks: MarkJsonSet, _node: Node): MarkJsonSet | undefined {
    return undefined
  }

  override applyMigration(doc: RootNode): RootNode {
    const positions: number[] = []
    doc.descendants((node, pos) => {
      // Only the position is kept, not the rewritten node: nodes inside it may be replaced first,
      // and an earlier copy would bring their old content back.
      if (this.#migrate(node) !== node) positions.push(pos)
    })
    return this.performReplacement(doc, positions, (current, pos) =>
      replaceNodeAt(current, pos, node => this.#migrate(node)),
    )
  }

  /** With its inline children: a replacement for each would make one inside another. */
  #migrate(node: Node): Node {
    // Holds just the attributes that changed, so no keys means none did.
    const attrs = { ...this.#migrateListMap(node), ...this.#migrateBlock(node) }
    const isBlock = !node.isInline
    const children = isBlock ? node.getContent().map(child => this.#migrateInline(child)) : []
    const isSame =
      Object.keys(attrs).length === 0 && children.every((child, i) => child === node.child(i))
    // An inline node keeps its content, since its children weren't looked at.
    return isSame ? node : node.copy(isBlock ? children : node.content, attrs)
  }

  #migrateInline(node: Node): Node {
    const marks = node.isInline ? this.migrateMarks(node.marksRaw, node) : undefined
    // Block children come back untouched here; the walk reaches them on their own.
    return marks && marks !== node.marksRaw ? node.mark(marks) : node
  }

  #migrateBlock(node: Node): AttrValues {
    if (!node.is('isMarksBlock')) return {}
    return {
      ...this.#migrateJson('textMarks', node.textMarksRawJSON, node),
      ...(node.is('isListBlock') && this.#migrateJson('listMarks', node.listMarksRawJSON, node)),
    }
  }

  #migrateJson(name: string, marks: MarkJsonSet, node: Node): AttrValues {
    const migrated = this.migrateJsonMarks(marks, node)
    return migrated && migrated !== marks ? { [name]: migrated } : {}
  }

  #migrateListMap(node: Node): AttrValues {
    const listMap = node.is('isListContainer') ? node.getAttrValue<ListMap>('listMap') : null
    if (!listMap) return {}
    const lists = Object.entries(listMap).map(
      ([id, info]) => [id, this.#migrateList(info, node)] as const,
    )
    // Entries are compared with the old map by id, so one changed list is enough for a new map.
    const isSame = lists.every(([id, info]) => info === listMap[id])
    return isSame ? {} : { listMap: Object.fromEntries(lists) }
  }

  #migrateList(info: ListInfo | null, node: Node): ListInfo | null {
    if (!info?.configs) return info
    const configs = info.configs.map(config => {
      // A level without marks is offered to the hook as an empty set, so a hook can add marks
      // there; an empty level stays empty.
      const changed = config && this.#migrateJson('marks', config.marks ?? [], node)
      return changed && Object.keys(changed).length > 0 ? { ...config, ...changed } : config
    })
    return configs.every((config, i) => config === info.configs![i]) ? info : { ...info, configs }
  }
}
