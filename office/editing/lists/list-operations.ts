/*
 * Gives `Transform` chainable methods that change lists, and refuses bad arguments with a
 * `RangeError` before any step is made. Importing the module is what installs them; the `declare
 * module` part only tells the type checker. The two methods for a single list or level hand over
 * to the broader ones, which do the remaining checks and make the step.
 */
import { own } from '#common/own.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { mixinClassMembers } from '#office/model/mixins/mixin.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { isRecord } from '#office/model/values/records.ts'
import { listConfigAttrs } from '#office/schema/lists/level-attrs.ts'
import { isListContainerType } from '#office/schema/lists/list-container.ts'
import { type ListMap, listInfoAttrs } from '#office/schema/lists/list-map.ts'
import { listMaxLevel } from '#office/schema/lists/list-max-level.ts'
import { listContainerState } from '#office/schema/node-state.ts'
import { Transform } from '../transforms/transform.ts'
import { AddListMapStep, TrimListMapStep } from './list-steps.ts'
import { type ListLevelChanges, SetListConfigsStep, SetListInfoStep } from './set-list-steps.ts'

/** Each position is that of a container of lists. */
interface ListOperations {
  trimListMap(): this
  addListMap(pos: number, infos: ListMap): this
  /** Changes the list when the container has it: then there must be an info. */
  addListInfo(pos: number, id: string, info: AttrValues | null): this
  setListInfo(pos: number, id: string, attrs: AttrValues): this
  setListConfigs(pos: number, id: string, configs: ListLevelChanges): this
  setListConfig(pos: number, id: string, level: number, config: AttrValues): this
}

declare module '../transforms/installed-operations.ts' {
  interface InstalledOperations extends ListOperations {}
}

mixinClassMembers<Transform, ListOperations>(Transform, {
  trimListMap() {
    return this.step(new TrimListMapStep())
  },
  addListMap(pos, infos) {
    requireContainer(this, pos)
    // null passes as a list without an info. undefined doesn't, since `requireInfo` wants a
    // record.
    for (const info of Object.values(infos)) if (info !== null) requireInfo(info)
    return this.step(new AddListMapStep(pos, infos))
  },
  addListInfo(pos, id, info) {
    // This asks the container's computed state, not its stored attribute. A state without a map
    // counts as having no such list.
    const lists = listContainerState(requireContainer(this, pos)).list_map
    return lists && own(lists, id)
      ? this.setListInfo(pos, id, requireInfo(info))
      : this.addListMap(pos, { [id]: info })
  },
  setListInfo(pos, id, attrs) {
    requireContainer(this, pos)
    return this.step(new SetListInfoStep(pos, id, requireInfo(attrs)))
  },
  setListConfigs(pos, id, configs) {
    requireContainer(this, pos)
    if (configs.length > listMaxLevel) {
      throw new RangeError(`Invalid list configs length ${configs.length}.`)
    }
    // `entries()` also visits the holes of a sparse array, as undefined. Both undefined and null
    // mean that the level stays as it is.
    for (const [level, config] of configs.entries()) {
      if (config == null || passes(listConfigAttrs, config)) continue
      throw new RangeError(`Invalid list config ${JSON.stringify(config)} at level ${level}.`)
    }
    return this.step(new SetListConfigsStep(pos, id, configs))
  },
  setListConfig(pos, id, level, config) {
    // Written as a negated range so that NaN, for which every comparison is false, is refused too.
    if (!(level >= 0 && level < listMaxLevel)) throw new RangeError(`Invalid list level ${level}.`)
    // Without this, a null config would pass `setListConfigs` as "leave this level", and the call
    // would quietly do nothing.
    if (!config) throw new RangeError(`Invalid list config ${JSON.stringify(config)}.`)
    // Pads the lower levels with null so that they stay. Level 2 gives `[null, null, config]`.
    return this.setListConfigs(pos, id, [...Array<null>(level).fill(null), config])
  },
})

/**
 * Returns the node that `pos` points at, not the one around it. A position inside a container is
 * therefore refused unless another container starts there.
 */
function requireContainer({ doc }: Transform, pos: number): Node {
  const { self } = doc.resolve(pos)
  if (self && isListContainerType(self.type)) return self
  throw new RangeError(`Invalid node at pos ${pos}.`)
}

function requireInfo(info: unknown): AttrValues {
  if (isRecord(info) && passes(listInfoAttrs, info)) return info
  throw new RangeError(`Invalid list info ${JSON.stringify(info)}.`)
}

function passes(attrs: AttrMap, values: unknown): boolean {
  return isRecord(values) && AttrSpec.checkAttrs(attrs, values)
}
