import { isList } from '#common/is-list.ts'
import type { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { CustomMap } from '#office/model/maps/custom-map.ts'
import { KeyedCustomMap } from '#office/model/maps/keyed-custom-map.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { STATE_UPDATE } from '#office/model/state/ranks.ts'
import { PathStep } from '../steps/path-step.ts'
import type { Step, StepJson, StepOutcome } from '../steps/step.ts'
import { AttrPathWalker, type IndexPath } from './attr-path-walker.ts'

export type List = readonly unknown[]

/** An index into the list, which the steps of others move. */
export interface MappedIndex {
  readonly index: number
  /** as for positions (`Mappable`) */
  readonly bias: number
  /** it goes with the entry, not with the place before it */
  readonly sticky: boolean
  readonly deleted?: boolean
}

/** Fields of a step by name, as in its JSON. */
export type StepFields = Readonly<Record<string, unknown>>

/** A class of these steps, as far as registering it and undoing its steps go. */
export type AttrPathStepClass = Pick<
  typeof AttrPathStep,
  | 'customMapName'
  | 'nodeTypeName'
  | 'namePath'
  | 'invertStepCls'
  | 'stepType'
  | 'fromJSON'
  | 'register'
>

/**
 * Changes a list that a node has as an attribute. Subclasses say which type of node (`nodeTypeName`) and which attribute
 * (`namePath`) that is. Under their `customMapName` they tell each other how the indexes of entries move.
 */
export abstract class AttrPathStep extends PathStep {
  static customMapName = ''
  static nodeTypeName = ''
  static namePath: readonly string[] = []
  /** absent: the step's own class */
  static invertStepCls: Pick<typeof Step, 'stepType' | 'fromJSON'> | undefined

  readonly path: IndexPath | null

  /** A path of a single index may be given as that. */
  constructor(from: number, to: number, path?: IndexPath | number | string | null) {
    super(from, to)
    const given = path ?? null
    this.path = given === null || isList(given) ? given : [given]
  }

  get #class(): typeof AttrPathStep {
    return this.constructor as typeof AttrPathStep
  }

  /** What takes the place of the list, or changes some of its entries by index; absent: nothing changes. */
  protected abstract changeList(list: List | undefined): List | AttrValues | null | undefined

  /** What the inverse step has beside range and path; null when there is nothing to undo. */
  protected abstract invertFields(list: List | undefined, entrySpec: AttrSpec): StepFields | null

  /** How the step moves the indexes of entries. */
  protected createIndexMap(): CustomMap | null {
    return null
  }

  /** The step's own indexes into the list. */
  protected getIndexes(): readonly MappedIndex[] {
    return []
  }

  /** The fields that hold these indexes, which are those of `getIndexes` after other steps. */
  protected mapFields(_indexes: readonly number[]): object {
    return {}
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const node = this.checkNode(doc, this.from, this.to)
    if (!node) return `No node at given position ${this.from} - ${this.to}.`
    const walker = this.#walk(node)
    if (!walker.success) {
      const names = this.#class.namePath.join(',')
      return `Failed to build attrs at index ${walker.length} of path [${names}].`
    }
    const change = this.changeList(walker.list)
    if (change === undefined) return doc
    const changed = node.copy(node.content, walker.build(change), STATE_UPDATE, { loose: true })
    return doc.replace(this.from, this.to, Slice.from(changed))
  }

  #walk({ schema, attrs }: Node): AttrPathWalker {
    const { nodeTypeName, namePath } = this.#class
    return new AttrPathWalker(
      schema.nodeType(nodeTypeName).attrs,
      attrs,
      namePath,
      this.path ?? undefined,
    )
  }

  protected override doInvert(doc: RootNode): Step | null {
    const node = this.checkNode(doc, this.from, this.to)
    const walker = node && this.#walk(node)
    const fields = walker?.entrySpec && this.invertFields(walker.list, walker.entrySpec)
    if (!fields) return null
    const Inverse = this.#class.invertStepCls ?? this.#class
    const { from, to, path } = this
    return Inverse.fromJSON(doc.schema, { stepType: Inverse.stepType, from, to, path, ...fields })
  }

  override customMap(): CustomMap | null {
    const map = this.createIndexMap()
    return map && new KeyedCustomMap({ [this.#class.customMapName]: map })
  }

  protected override doMap(mapping: Mappable): Step | null {
    const name = this.#class.customMapName
    // The steps that this one is mapped through put the moved indexes in the place of these.
    const custom = { [name]: this.getIndexes().map(index => ({ ...index })) as unknown }
    const { from, to, deleted } = this.mapRange(mapping, { map_custom: custom })
    const indexes = (custom[name] ?? []) as readonly MappedIndex[]
    if (deleted || indexes.some(index => index.deleted)) return null
    return this.with({ from, to, ...this.mapFields(indexes.map(({ index }) => index)) })
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    const { from, to, path, index, value } = json
    return this.create(from, to, path, index, value)
  }
}
