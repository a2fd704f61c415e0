/*
 * Mixes the list settings of the schema into a type class as getters. The ready-made levels are
 * presets laid over an empty level, and that one is built from the level attributes. These steps
 * go through `this`, so a subclass that overrides `listConfigAttrs` changes the defaults built on
 * it as well.
 */
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { TypeClass } from '../type-class.ts'
import {
  emptyListLevel,
  type ListLevel,
  listConfigAttrs,
  listConfigAttrsList,
} from './level-attrs.ts'
import { listMaxLevel } from './list-max-level.ts'
import { bulletListPresets, type ListPreset, orderedListPresets } from './presets.ts'

/** Adds what types of paragraphs, containers and list elements all know of lists. */
export function mixinListType<B extends TypeClass>(Base: B) {
  return class ListType extends Base {
    get isListType(): boolean {
      return true
    }

    get listMaxLevel(): number {
      return listMaxLevel
    }

    get listConfigAttrs(): AttrMap {
      return listConfigAttrs
    }

    get listConfigAttrsList(): readonly (keyof ListLevel)[] {
      return listConfigAttrsList
    }

    get defaultListConfigAttrs(): ListLevel {
      return emptyListLevel(this.listConfigAttrs)
    }

    get defaultOrderedListConfigs(): readonly ListLevel[] {
      return completeLevels(orderedListPresets, this.defaultListConfigAttrs)
    }

    get defaultBulletListConfigs(): readonly ListLevel[] {
      return completeLevels(bulletListPresets, this.defaultListConfigAttrs)
    }

    override getFreezeList(): string[] {
      // The names from `Base` are spread in after these; without them the override would drop what
      // the base class lists.
      return [
        'listConfigAttrs',
        'defaultListConfigAttrs',
        'defaultOrderedListConfigs',
        'defaultBulletListConfigs',
        ...super.getFreezeList(),
      ]
    }
  }
}

function completeLevels(
  presets: ReadonlyMap<string, ListPreset>,
  empty: ListLevel,
): readonly ListLevel[] {
  // Values of the preset win over the empty level's. The spread makes new objects, so the shared
  // presets stay as they are.
  return presets.get('default')!.map(level => ({ ...empty, ...level }))
}
