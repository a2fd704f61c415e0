import type { FoundNode } from '#office/model/nodes/content-query.ts'
import { Node } from '#office/model/nodes/node.ts'
import type { MemberVisitor, ObjectGroup } from '#office/model/selection/presentation-parts.ts'
import { visitEach } from '#office/model/values/visit-each.ts'
import { boxesIn, floatingsIn } from './floatings-in.ts'

// What is in boxes, shapes and groups. All offsets count from the start of the content of the node that is
// asked; they are not-a-number when there is no such thing.

/** The text of a shape or a table. */
export class TextBlockNode extends Node {
  /** The first paragraph, however deep it is. */
  getFirstParagraphData(): FoundNode | undefined {
    // Each first child starts one position after its parent.
    let offset = 0
    let node = this.firstChild
    while (node && !node.is('Paragraph')) {
      node = node.firstChild
      offset++
    }
    return node ? { node, offset } : undefined
  }

  getFirstParagraphNode(): Node | undefined {
    return this.getFirstParagraphData()?.node
  }

  getFirstParagraphOffset(): number {
    return this.getFirstParagraphData()?.offset ?? Number.NaN
  }
}

/** Something with text in it. */
abstract class TextHolderNode extends Node {
  abstract getTextBlockData(): FoundNode | undefined

  getTextBlockNode(): TextBlockNode | undefined {
    return this.getTextBlockData()?.node as TextBlockNode | undefined
  }

  getTextBlockOffset(): number {
    return this.getTextBlockData()?.offset ?? Number.NaN
  }

  getFirstParagraphNode(): Node | undefined {
    return this.getTextBlockNode()?.getFirstParagraphNode()
  }

  getFirstParagraphOffset(): number {
    const inText = this.getTextBlockNode()?.getFirstParagraphOffset() ?? Number.NaN
    return this.getTextBlockOffset() + 1 + inText
  }
}

/** A shape, which holds nothing but its text. */
export class AbstractShapeNode extends TextHolderNode {
  override getTextBlockData(): FoundNode {
    return { node: this.child(0), offset: 0 }
  }
}

/** What the type of a box says about its content */
interface BoxFlags {
  readonly hasSvgElement: boolean
  readonly hasShape: boolean
  readonly hasTextBlock: boolean
}

export class BoxNode extends TextHolderNode {
  get #flags(): BoxFlags {
    return this.type as typeof this.type & BoxFlags
  }

  #contentIf(isThere: boolean): FoundNode | undefined {
    return isThere ? { node: this.child(0), offset: 0 } : undefined
  }

  getSvgElementData(): FoundNode | undefined {
    return this.#contentIf(this.#flags.hasSvgElement)
  }

  getSvgElementNode(): Node | undefined {
    return this.getSvgElementData()?.node
  }

  getSvgElementOffset(): number {
    return this.getSvgElementData()?.offset ?? Number.NaN
  }

  getShapeData(): FoundNode | undefined {
    return this.#contentIf(this.#flags.hasShape)
  }

  getShapeNode(): Node | undefined {
    return this.getShapeData()?.node
  }

  getShapeOffset(): number {
    return this.getShapeData()?.offset ?? Number.NaN
  }

  /** In the shape, or for a table in the box itself. */
  override getTextBlockData(): FoundNode | undefined {
    const { hasTextBlock, hasSvgElement } = this.#flags
    if (!hasTextBlock || !hasSvgElement) return this.#contentIf(hasTextBlock)
    return { node: this.child(0).child(0), offset: 1 }
  }
}

export class ObjectGroupNode extends Node implements ObjectGroup {
  forEachFloating<R>(
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    return visitEach(floatingsIn(this), visit, receiver, stopOnResult)
  }

  forEachBox<R>(
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    return visitEach(boxesIn(this), visit, receiver, stopOnResult)
  }
}
