/*
 * Adds lists to containers and drops those without paragraphs. `findTrimmed` works out what a trim
 * drops, for applying as well as for inverting, so both agree when given the same document. The
 * inverse of a trim is made of `AddListMapStep`s holding the dropped entries, and these leave
 * alone any list that has come since. No step here changes the size of a node, so positions found
 * once stay good while several containers are replaced.
 */
import { own } from '#common/own.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { listIdOf } from '#office/model/schema/list-block-type.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { isListContainerType, storedListMap } from '#office/schema/lists/list-container.ts'
import type { ListInfo, ListMap } from '#office/schema/lists/list-map.ts'
import { Step, type StepJson } from '../steps/step.ts'
import { UnmappedStep } from '../steps/unmapped-step.ts'
import { ListMapStep, replaceListMap } from './list-map-step.ts'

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
    // A stored null counts as present; only a missing id is added. With a map of a and infos for a
    // and b, just b is taken.
    const added = Object.entries(this.infos).filter(
      ([id, info]) => info !== undefined && own(listMap, id) === undefined,
    )
    // The same object tells `applyListMap`'s caller to keep the document as it is.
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
    // Each addition gets the root that the one before it produced.
    return this.additions.reduce((root, step) => this.relay(root, commentStore, step).doc, doc)
  }

  protected override doMap(mapping: Mappable): Step | null {
    // An addition that maps to null drops out alone. The whole step goes only when none is left.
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

  /**
   * `doc` must be the document before the trim. In the trimmed one nothing is left to find, and
   * the result would be null.
   */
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
    // undefined lets the walk go deeper. The false below ends it at a container, so one inside
    // another is never trimmed by itself.
    if (!isListContainerType(node.type)) return undefined
    const listMap = storedListMap(node)
    const used = listMap && usedLists(node, listMap)
    // `usedLists` returns the map it was given when every list is in use, so identity is enough to
    // skip the container.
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
      // A paragraph may name a list that the map lacks. `own` then gives undefined and nothing is
      // kept, while a stored null is kept.
      const info = id === null ? undefined : own(listMap, id)
      if (info !== undefined) used.set(id!, info)
    },
    { skipInlineContent: true },
  )
  // Comparing sizes is enough, as `used` holds only ids of `listMap`. A map of a and b with
  // paragraphs in a alone gives 1 against 2, and so a new map with just a.
  return used.size === Object.keys(listMap).length ? listMap : Object.fromEntries(used)
}

AddListMapStep.register('addListMap')
AddListMapsStep.register('addListMaps')
TrimListMapStep.register('trimListMap')
