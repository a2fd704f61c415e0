import { type App, type Component, type ComponentPublicInstance, createVNode, render } from 'vue'

export interface MountedInstance {
  readonly component: ComponentPublicInstance
  /** Unmounts the component and takes its element away, wherever that has been put. */
  readonly destroyFn: () => void
  readonly anchorEl: DocumentFragment
}

/** Renders a component outside the component tree, with all that the app offers its components. */
export function mountInstance(app: App, component: Component, props: object = {}): MountedInstance {
  const anchorEl = document.createDocumentFragment()
  // The framework only asks of its container that nodes can be put into it.
  const container = anchorEl as unknown as HTMLElement
  const node = createVNode(component, { ...props })
  node.appContext = app._context
  render(node, container)
  const instance = node.component?.proxy
  if (!instance) throw new Error('only a component with an instance can be mounted')
  return { component: instance, destroyFn: () => render(null, container), anchorEl }
}
