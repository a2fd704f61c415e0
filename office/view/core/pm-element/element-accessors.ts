import { mixinGetter } from '#office/model/mixins/mixin.ts'
import { Node } from '#office/model/nodes/node.ts'
import { PmElement } from './pm-element.ts'

declare module '#office/model/nodes/node-base.ts' {
  interface NodeBase {
    /** The shared handle of the element that shows the node, good until the next one is asked for. */
    readonly dom_node: PmElement | undefined
  }
}

declare global {
  interface Element {
    /** The shared handle of any element, good until the next one is asked for. */
    readonly $node: PmElement
  }
}

mixinGetter(Node, 'dom_node', function (this: Node) {
  return PmElement.fly(this.dom)
})

mixinGetter(Element, '$node', function (this: Element) {
  return PmElement.fly(this)
})
