import type { ComponentPublicInstance, VNode } from 'vue'
import type { ComponentInstance } from './component-instance.ts'

/** The kit runs on the framework's newer major version. Only apps ask for this. */
export const isModernFramework = true

/** The components rendered below an instance, nearest first, wherever portals have drawn them. */
export function getChildren(component: ComponentInstance): ComponentPublicInstance[] {
  return [...walkChildren(component)]
}

/** As `getChildren`, but finds each one only when it is asked for. */
export function* walkChildren({
  $: instance,
}: ComponentInstance): Generator<ComponentPublicInstance, void> {
  const nodes: VNode[] = instance.subTree ? [instance.subTree] : []
  for (const node of nodes) {
    // The loop also reaches what is added here.
    if (Array.isArray(node.children)) {
      for (const child of node.children) if (isNode(child)) nodes.push(child)
    }
    if (!node.component) continue
    if (node.component.subTree) nodes.push(node.component.subTree)
    if (node.component.proxy) yield node.component.proxy
  }
}

function isNode(child: unknown): child is VNode {
  return typeof child === 'object' && child !== null && !Array.isArray(child)
}
