import { own } from '#common/own.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { listIdOf } from '#office/model/schema/list-block-type.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { STATE_SCAN } from '#office/model/state/ranks.ts'
import { type ListLevelJson, listConfigAttrs } from '#office/schema/lists/level-attrs.ts'
import { isListContainerType, storedListMap } from '#office/schema/lists/list-container.ts'
import { type ListInfo, type ListMap, listInfoAttrs } from '#office/schema/lists/list-map.ts'
import { listMaxLevel } from '#office/schema/lists/list-max-level.ts'
import { PositionStep, rootOf } from '../steps/position-step.ts'
import { Step, type StepJson } from '../steps/step.ts'
import { UnmappedStep } from '../steps/unmapped-step.ts'

// Changes of the lists that a container holds. Its content stays, so no position moves.

const noLists: ListMap = Object.freeze(Object.create(null))

/** Also has the container number its items anew. */
function replaceListMap(root: RootNode, pos: number, container: Node, listMap: ListMap): RootNode {
  const changed = container.duplicateWithAttrs({ listMap })
  return root.replace(pos, pos + container.nodeSize, Slice.from(changed), STATE_SCAN)
}

abstract class ListMapStep extends PositionStep {
  static override checkNode(node: Node): boolean {
    return isListContainerType(node.type)
  }

  /** Gives the map itself when there is nothing to change. */
  protected abstract applyListMap(listMap: ListMap): ListMap

  protected override applyAtPos($pos: ResolvedPos): RootNode {
    const container = $pos.self!
    const before = storedListMap(container) ?? noLists
    const after = this.applyListMap(before)
    return after === before
      ? rootOf($pos)
      : replaceListMap(rootOf($pos), $pos.pos, container, after)
  }
}

/** Lists that the container already has stay as they are. Undoing leaves the new ones: without paragraphs, a list isn't seen. */
export class AddListMapStep extends ListMapStep {
  readonly infos: ListMap

  constructor(pos: number, infos: ListMap) {
    super(pos)
    this.infos = infos
  }

  static override fromJSON(_schema: Schema, json: StepJson): AddListMapStep {
    return new AddListMapStep(json.pos as number, json.infos as ListMap)
  }

  protected override applyListMap(listMap: ListMap): ListMap {
    const added = Object.entries(this.infos).filter(
      ([id, info]) => info !== undefined && own(listMap, id) === undefined,
    )
    if (added.length === 0) return listMap
    return Object.fromEntries([...Object.entries(listMap), ...added])
  }
}

/** Adds lists to several containers at once. */
class AddListMapsStep extends Step {
  readonly additions: readonly AddListMapStep[]

  constructor(additions: readonly AddListMapStep[]) {
    super()
    this.additions = additions
  }

  static override fromJSON(schema: Schema, json: StepJson): Step {
    const additions = json.additions as readonly StepJson[]
    return new AddListMapsStep(additions.map(step => AddListMapStep.fromJSON(schema, step)))
  }

  override toJSON(): StepJson {
    return { stepType: this.stepType, additions: this.additions.map(step => step.toJSON()) }
  }

  protected override doApply(doc: RootNode, commentStore: CommentStore): RootNode {
    return this.additions.reduce((root, step) => this.relay(root, commentStore, step).doc, doc)
  }

  protected override doMap(mapping: Mappable): Step | null {
    const additions = this.additions.flatMap(step => (step.map(mapping) as AddListMapStep) ?? [])
    return additions.length > 0 ? new AddListMapsStep(additions) : null
  }
}

interface TrimmedContainer {
  readonly pos: number
  readonly container: Node
  readonly listMap: ListMap
  readonly used: ListMap
}

/** Drops the lists that no paragraph is in, from every container that isn't inside another. */
export class TrimListMapStep extends UnmappedStep {
  static override fromJSON(): Step {
    return new TrimListMapStep()
  }

  protected override doApply(doc: RootNode): RootNode {
    return findTrimmed(doc).reduceRight(
      (trimmed, { pos, container, used }) => replaceListMap(trimmed, pos, container, used),
      doc,
    )
  }

  protected override doInvert(doc: RootNode): Step | null {
    const [first, ...others] = findTrimmed(doc).map(({ pos, listMap, used }) => {
      const dropped = Object.entries(listMap).filter(([id]) => !Object.hasOwn(used, id))
      return new AddListMapStep(pos, Object.fromEntries(dropped))
    })
    if (!first) return null
    // Older apps know only the step for one container.
    return others.length > 0 ? new AddListMapsStep([first, ...others]) : first
  }
}

function findTrimmed(doc: RootNode): readonly TrimmedContainer[] {
  const trimmed: TrimmedContainer[] = []
  doc.descendants((node, pos) => {
    if (!isListContainerType(node.type)) return undefined
    const listMap = storedListMap(node)
    const used = listMap && usedLists(node, listMap)
    if (used && used !== listMap) trimmed.push({ pos, container: node, listMap, used })
    return false
  })
  return trimmed
}

function usedLists(container: Node, listMap: ListMap): ListMap {
  const used = new Map<string, ListInfo | null>()
  container.descendants(
    node => {
      const id = listIdOf(node)
      const info = id === null ? undefined : own(listMap, id)
      if (info !== undefined) used.set(id!, info)
    },
    { skipInlineContent: true },
  )
  return used.size === Object.keys(listMap).length ? listMap : Object.fromEntries(used)
}

abstract class ListAttrsStep extends ListMapStep {
  /** of the list */
  readonly id: string

  constructor(pos: number, id: string) {
    super(pos)
    this.id = id
  }

  protected abstract applyListAttrs(info: ListInfo | null): ListInfo | null

  protected override applyListMap(listMap: ListMap): ListMap {
    const info = this.applyListAttrs(own(listMap, this.id) ?? null)
    return Object.fromEntries([...Object.entries(listMap), [this.id, info]])
  }

  protected infoIn(container: Node): ListInfo | null {
    return own(storedListMap(container) ?? noLists, this.id) ?? null
  }
}

/** null removes an attribute. */
export class SetListInfoStep extends ListAttrsStep {
  readonly attrs: AttrValues

  constructor(pos: number, id: string, attrs: AttrValues) {
    super(pos, id)
    this.attrs = attrs
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    return new SetListInfoStep(json.pos as number, json.id as string, json.attrs as AttrValues)
  }

  protected override applyListAttrs(info: ListInfo | null): ListInfo | null {
    return AttrSpec.copyAttrs(listInfoAttrs, toAttrs(info), this.attrs)
  }

  protected override invertAtPos({ pos, self }: ResolvedPos): Step {
    const undone = AttrSpec.invertAttrs(listInfoAttrs, toAttrs(this.infoIn(self!)), this.attrs)
    return new SetListInfoStep(pos, this.id, undone ?? {})
  }
}

/** Changes of a list's levels, by level; null leaves one as it is. */
export type ListLevelChanges = readonly (AttrValues | null | undefined)[]

export class SetListConfigsStep extends ListAttrsStep {
  readonly configs: ListLevelChanges

  constructor(pos: number, id: string, configs: ListLevelChanges) {
    super(pos, id)
    this.configs = configs
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    const { pos, id, configs } = json
    return new SetListConfigsStep(pos as number, id as string, configs as ListLevelChanges)
  }

  protected override applyListAttrs(info: ListInfo | null): ListInfo {
    const configs = Array.from({ length: listMaxLevel }, (_, level): ListLevelJson | null => {
      const before = info?.configs?.[level] ?? null
      const change = this.configs[level]
      return change ? AttrSpec.copyAttrs(listConfigAttrs, before, change) : before
    })
    return { ...info, configs }
  }

  protected override invertAtPos({ pos, self }: ResolvedPos): Step {
    const before = this.infoIn(self!)?.configs
    const undone = this.configs.map((change, level) =>
      change ? AttrSpec.invertAttrs(listConfigAttrs, before?.[level], change) : null,
    )
    return new SetListConfigsStep(pos, this.id, undone)
  }
}

/** Stored lists are plain records of attributes. */
function toAttrs(info: ListInfo | null): AttrValues | null {
  return info as AttrValues | null
}

AddListMapStep.register('addListMap')
AddListMapsStep.register('addListMaps')
TrimListMapStep.register('trimListMap')
SetListInfoStep.register('setListInfo')
SetListConfigsStep.register('setListConfigs')
