/*
 * Changes the info of one list in a container, either its own attributes or those of its levels.
 * The whole map comes in through `applyListMap`, the subclass computes the new info for `id`, and
 * the result goes back into a copy of the map. Each step inverts to one of its own kind, built
 * from the values that the container held before, with null for attributes it lacked.
 */
import { own } from '#common/own.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { type ListLevelJson, listConfigAttrs } from '#office/schema/lists/level-attrs.ts'
import { storedListMap } from '#office/schema/lists/list-container.ts'
import { type ListInfo, type ListMap, listInfoAttrs } from '#office/schema/lists/list-map.ts'
import { listMaxLevel } from '#office/schema/lists/list-max-level.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { ListMapStep, noLists } from './list-map-step.ts'

abstract class ListAttrsStep extends ListMapStep {
  /** of the list */
  readonly id: string

  constructor(pos: number, id: string) {
    super(pos)
    this.id = id
  }

  /**
   * `info` is null both for a list that the map lacks and for one stored without an info, so a
   * step must cope with starting from nothing.
   */
  protected abstract applyListAttrs(info: ListInfo | null): ListInfo | null

  protected override applyListMap(listMap: ListMap): ListMap {
    const info = this.applyListAttrs(own(listMap, this.id) ?? null)
    // The later entry wins, so a known id keeps its place and a new one comes last. The map is a
    // new object even when no value differs, so the container is replaced each time.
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
    // `self` is the container before the step. When there is nothing to undo, the empty record
    // still gives a valid step that changes no attribute.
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
    // The result has `listMaxLevel` entries however short the stored or the given list is. Levels
    // found in neither become null.
    const configs = Array.from({ length: listMaxLevel }, (_, level): ListLevelJson | null => {
      const before = info?.configs?.[level] ?? null
      const change = this.configs[level]
      return change ? AttrSpec.copyAttrs(listConfigAttrs, before, change) : before
    })
    // Spreading a null `info` adds nothing, so a list without one ends up with just its levels.
    return { ...info, configs }
  }

  protected override invertAtPos({ pos, self }: ResolvedPos): Step {
    const before = this.infoIn(self!)?.configs
    // Levels without a change stay null in the inverse. If level 2 had `start: 4` and no format,
    // the change `{ format: 'upperRoman', start: null }` is undone by `{ format: null, start: 4
    // }`.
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

SetListInfoStep.register('setListInfo')
SetListConfigsStep.register('setListConfigs')
