import type { FunctionalComponent } from 'vue'

/** Draws nothing: an icon that only keeps its place. */
export const voidElement: FunctionalComponent = () => null
