/*
 * Text blocks get their inset from the `text_box` plugin, or none without that plugin; other node
 * types keep the base class's computation.
 */
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { Inset } from '../inset.ts'
import { DomPosPlugin } from './dom-pos-plugin.ts'

export class PresentationDomPosPlugin extends DomPosPlugin {
  override computeNodeInset(element: Element, type: NodeType): Inset | undefined {
    if (!type.is('AbstractTextBlock')) return super.computeNodeInset(element, type)
    return this.pm.getPlugin('text_box')?.getTextBoxInset(element)
  }
}
