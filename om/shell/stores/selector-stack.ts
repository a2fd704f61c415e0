/*
 * Keeps a stack of selectors whose last entry is the top. Each change assigns a new array, because
 * a shallow ref doesn't notice changes made inside its value.
 */
import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import type { Selector } from '../items/selectors.ts'
import './pinia.ts'

/** The places to return to from nested lists, outermost first. */
export const useSelectorStackStore = defineStore('selectorStack', () => {
  const stack = shallowRef<readonly Selector[]>([])
  return {
    stack,
    empty: computed(() => stack.value.length === 0),
    top: computed(() => stack.value.at(-1) ?? null),
    push(selector: Selector): void {
      stack.value = [...stack.value, selector]
    },
    pop(): void {
      // An empty stack stays empty.
      stack.value = stack.value.slice(0, -1)
    },
    clear(): void {
      stack.value = []
    },
  }
})
