import { isVNode } from 'vue'

/** Whether a cell shows elements. Sorting and tooltips need a text, and take the row's value instead. */
export function hasElements(content: unknown): boolean {
  return Array.isArray(content) ? content.some(isVNode) : isVNode(content)
}
