import { defineStore } from 'pinia'
import { type ComputedRef, computed, shallowRef } from 'vue'
import { own } from '#common/own.ts'
import { ItemState } from '../types/item-state.ts'
import type { ItemType } from '../types/item-type.ts'
import { useConfigStore } from './config.ts'
import { useItemStore } from './item.ts'
import './pinia.ts'
import type { HighlightStyle } from './viewer-options.ts'

/** A place that the host wants marked. Each file type reads the fields it understands. */
export type HighlightRecord = Readonly<Record<string, unknown>>

/** The host's highlights. Styles go by kind: "default", "media", or a kind of the host's own. */
export const useHighlightStore = defineStore('highlight', () => {
  const config = useConfigStore()
  const item = useItemStore()
  const highlights = shallowRef<readonly HighlightRecord[] | null>(null)
  const byType = new Map<ItemType, ComputedRef<readonly HighlightRecord[] | null>>()

  const styleOf = (kind: string): HighlightStyle => {
    const style = own(config.highlight, kind)
    return typeof style === 'object' ? style : {}
  }

  /** The highlights while an item of the type is shown completely. */
  function getTypeHighlights(type: ItemType): readonly HighlightRecord[] | null {
    let typeHighlights = byType.get(type)
    if (!typeHighlights) {
      typeHighlights = computed(() =>
        item.type === type && item.state === ItemState.SUCCESS ? highlights.value : null,
      )
      byType.set(type, typeHighlights)
    }
    return typeHighlights.value
  }

  return {
    highlights,
    setHighlights(records: readonly HighlightRecord[] | null): void {
      highlights.value = records
    },
    getTypeHighlights,
    getColor: (kind: string): string | undefined => styleOf(kind).color ?? styleOf('default').color,
    /** The class that the host gave for a kind; default highlights have none. */
    getClass: (kind: string): string | undefined =>
      kind === 'default' ? undefined : styleOf(kind).class,
    /** The class for an element that marks a place. Kinds of the host's own look like "default" ones. */
    getClassForView: (kind: string): string =>
      kind === 'media' ? (styleOf(kind).class ?? 'media-highlight') : 'highlight',
  }
})
