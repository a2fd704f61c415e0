import { CopyPlugin } from '#office/layout/viewer/copying/copy-plugin.ts'
import type { TextFlow } from '#office/layout/viewer/copying/selected-range.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'

export class SlideCopyPlugin extends CopyPlugin {
  /** Each shape and each table has a text of its own. */
  protected override getTextFlows(): readonly TextFlow[] {
    const slides = (this.pm.doc as PresentationRootNode).getSlideNodes()
    return slides
      .flatMap(slide => textBlocksIn(slide.getContentContainerNode()))
      .flatMap(block => {
        const area = block.dom && new PmElement(block.dom).childContainer()
        // One that is being drawn isn't on its slide yet.
        return area?.isConnected ? [[area]] : []
      })
  }

  /** Slides are read as they come into view: between two of them, some may still be empty. */
  protected override isAmongPages({ commonAncestorContainer }: Range): boolean {
    const slides = (this.pm.doc as PresentationRootNode).getSlideNodes()
    return slides.some(slide => slide.dom?.contains(commonAncestorContainer))
  }
}

function textBlocksIn(node: Node): readonly Node[] {
  return node.is('AbstractTextBlock') ? [node] : node.getContent().flatMap(textBlocksIn)
}
