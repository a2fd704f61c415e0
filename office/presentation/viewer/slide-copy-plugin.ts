import { CopyPlugin } from '#office/layout/viewer/copying/copy-plugin.ts'
import { findClone } from '#office/layout/viewer/copying/originals.ts'
import type { TextFlow } from '#office/layout/viewer/copying/selected-range.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'

export class SlideCopyPlugin extends CopyPlugin {
  protected override readonly pictureClasses = ['orli-o-slide-image-box', 'orli-o-slide-chart-box']

  /** Each shape and each table has a text of its own. */
  protected override getTextFlows(): readonly TextFlow[] {
    return this.#getObjects().flatMap(flowsOf)
  }

  /** Texts, pictures and charts, in the order in which they lie on the slides. */
  protected override getSelectedParts(range: Range): Fragment[] {
    // What slides show of their layout and master is a copy. A selection inside one is found in the text that was copied,
    // which isn't among the slides' own objects.
    if (findClone(range.startContainer)?.contains(range.endContainer)) {
      return super.getSelectedParts(range)
    }
    return this.#getObjects().flatMap(node => {
      if (!node.dom || !range.intersectsNode(node.dom)) return []
      return isText(node) ? this.getPartsOf(flowsOf(node), range) : [Fragment.from(node)]
    })
  }

  #getObjects(): readonly Node[] {
    const slides = (this.pm.doc as PresentationRootNode).getSlideNodes()
    return slides.flatMap(slide => objectsIn(slide.getContentContainerNode()))
  }

  /** Slides are read as they come into view: between two of them, some may still be empty. */
  protected override isAmongPages({ commonAncestorContainer }: Range): boolean {
    const slides = (this.pm.doc as PresentationRootNode).getSlideNodes()
    return slides.some(slide => slide.dom?.contains(commonAncestorContainer))
  }
}

function objectsIn(node: Node): readonly Node[] {
  return isText(node) || node.is('AbstractImage') ? [node] : node.getContent().flatMap(objectsIn)
}

const isText = (node: Node): boolean => node.is('AbstractTextBlock')

function flowsOf(node: Node): readonly TextFlow[] {
  const area = isText(node) && node.dom ? new PmElement(node.dom).childContainer() : null
  // One that is being drawn isn't on its slide yet.
  return area?.isConnected ? [[area]] : []
}
