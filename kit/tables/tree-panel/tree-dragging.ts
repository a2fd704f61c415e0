import { toRaw } from 'vue'
import type { DragDropTarget, DragSourceOptions } from '../drag/drag-drop-target.ts'
import type { DragZone } from '../drag/drag-zone.ts'
import { positionOf } from '../drag/pointer-position.ts'
import { isAncestor, type LandingType, type TreeFields, type TreeNode } from './tree-node.ts'

/** px from the edge of an item within which a node lands beside it */
const edge = 3
/** ms that a node is held over another until that opens */
const openingTime = 600

export interface Landing {
  readonly type: LandingType
  readonly draggingNode: TreeNode
  readonly landedNode?: TreeNode
}

/** Hooks of the owner. Over a landing, a text is the ghost's class and a boolean its validity. */
export interface TreeDragHooks {
  /** "append-only": nodes land in others, never beside them. */
  readonly type?: 'append-only' | 'full'
  readonly draggingId?: string
  readonly onDragOver?: DragHook
  readonly onDragEnter?: DragHook
  readonly onDragOut?: DragHook
  readonly onDrop?: DragHook
}

type DragHook = (
  event: Event,
  zone: DragZone | undefined,
  source: DragDropTarget,
  landing: Landing & { readonly valid?: boolean },
) => unknown

export interface DraggedTree {
  readonly fields: TreeFields
  readonly nodes: TreeNode[]
  readonly draggable: TreeDragHooks
  readonly itemClass: string
  readonly element: HTMLElement
  /** Scrolls while a node is held beyond its edges. */
  readonly scrollRoot: HTMLElement | undefined
  readonly findNode: (id: string) => TreeNode | undefined
  readonly validateDrag: (landing: Landing) => unknown
  readonly validateDrop: (landing: Landing) => unknown
  readonly setDragging: (isDragging: boolean) => void
  readonly openNode: (node: TreeNode) => void
  /** The lists have changed; parents, levels and leaves are still as before. */
  readonly reportMove: (move: Landing) => void
}

/** Moves nodes within one tree. The tree is asked for anew each time, since its properties change. */
export class TreeDragging {
  readonly #tree: () => DraggedTree
  #landing: { readonly type: LandingType; readonly node: TreeNode } | undefined
  #statusCls: string | undefined
  /** The owner's `onDrop` has refused the landing. A drag source asks it before `onValidDrop`. */
  #isRefused = false
  #openingTimer: ReturnType<typeof setTimeout> | undefined
  #indicatorTimer: ReturnType<typeof setTimeout> | undefined

  constructor(tree: () => DraggedTree) {
    this.#tree = tree
  }

  get options(): DragSourceOptions {
    return {
      onDrag: (_event, source) => {
        const { setDragging, scrollRoot } = this.#tree()
        setDragging(true)
        if (scrollRoot) source.setAutoScrollElement(scrollRoot)
        const node = this.#draggedNode(source)
        if (node) node._dragging = true
      },
      onDragEnter: (...step) => this.#callHook('onDragEnter', step),
      onDragOut: (...step) => this.#callHook('onDragOut', step),
      onDragOver: (event, zone, source) => this.#moveOver(event, zone, source),
      onDrop: (event, zone, source, result) => this.#finish(event, zone, source, result),
      onValidDrop: (event, _zone, source) => this.#move(event, source),
      // An owner that refuses the drop by `onBeforeDrop` has kept `onDrop` from being called.
      endDrag: source => this.#showNoDrag(source),
    }
  }

  #draggedNode({ el }: DragDropTarget): TreeNode | undefined {
    return this.#tree().findNode(el?.getAttribute('node-id') ?? '')
  }

  #landingAt(event: Event, source: DragDropTarget): Landing | undefined {
    const { itemClass, element, findNode, draggable } = this.#tree()
    const draggingNode = this.#draggedNode(source)
    if (!draggingNode) return undefined
    const { clientX, clientY } = positionOf(event)
    const item = document.elementFromPoint(clientX, clientY)?.closest(`.${itemClass}`)
    // An item of another tree isn't meant, even if this one has a node of the same id.
    const landedNode = element.contains(item ?? null)
      ? findNode(item?.getAttribute('node-id') ?? '')
      : undefined
    if (!item || !landedNode) return { type: 'unknown', draggingNode }
    const { top, height } = item.getBoundingClientRect()
    const distance = clientY - top
    if (draggable.type === 'append-only') return { type: 'inner', draggingNode, landedNode }
    if (distance > height - edge) return { type: 'bottom', draggingNode, landedNode }
    return { type: distance < edge ? 'top' : 'inner', draggingNode, landedNode }
  }

  /** Whether the tree would still be one afterwards */
  #canLand({ type, draggingNode, landedNode }: Landing): boolean {
    if (!landedNode || isAncestor(draggingNode, landedNode)) return false
    if (type === 'inner' && landedNode.canAppend === false) return false
    const { fields } = this.#tree()
    return fields.idOf(draggingNode) !== fields.idOf(landedNode)
  }

  #callHook(
    name: 'onDragEnter' | 'onDragOut' | 'onDragOver',
    [event, zone, source]: [Event, DragZone | undefined, DragDropTarget],
  ): unknown {
    const hook = this.#tree().draggable[name]
    const landing = hook && this.#landingAt(event, source)
    return landing && hook(event, zone, source, landing)
  }

  #moveOver(event: Event, zone: DragZone | undefined, source: DragDropTarget): string | undefined {
    const answer = this.#callHook('onDragOver', [event, zone, source])
    if (typeof answer === 'string') return answer
    if (typeof answer === 'boolean') return this.#setStatus(answer, source)
    const landing = this.#landingAt(event, source)
    if (!landing?.landedNode) return this.#statusCls
    const { type, landedNode } = landing
    const isSame = type === this.#landing?.type && toRaw(landedNode) === toRaw(this.#landing.node)
    if (isSame) return this.#statusCls
    this.#forgetLanding()
    this.#landing = { type, node: landedNode }
    const isValid = this.#tree().validateDrag(landing) !== false && this.#canLand(landing)
    if (isValid) this.#markLanding(type, landedNode)
    return this.#setStatus(isValid, source)
  }

  #setStatus(isValid: boolean, source: DragDropTarget): string {
    this.#statusCls = isValid ? source.getValidStatusCls() : source.getInvalidStatusCls()
    return this.#statusCls
  }

  #markLanding(type: LandingType, node: TreeNode): void {
    node._draggingTo = type
    if (type === 'inner') {
      this.#openingTimer = setTimeout(() => this.#tree().openNode(node), openingTime)
      return
    }
    // Taken out and put in again, so that an animation of the indicator starts anew.
    node._showIndicator = false
    this.#indicatorTimer = setTimeout(() => {
      node._showIndicator = true
    }, 0)
  }

  #forgetLanding(): void {
    clearTimeout(this.#openingTimer)
    clearTimeout(this.#indicatorTimer)
    if (this.#landing) this.#landing.node._draggingTo = undefined
    this.#landing = undefined
    this.#statusCls = undefined
  }

  #finish(
    event: Event,
    zone: DragZone | undefined,
    source: DragDropTarget,
    { valid }: { readonly valid: boolean },
  ): void {
    const landing = this.#landingAt(event, source)
    this.#showNoDrag(source)
    this.#isRefused =
      landing !== undefined &&
      this.#tree().draggable.onDrop?.(event, zone, source, { ...landing, valid }) === false
  }

  #showNoDrag(source: DragDropTarget): void {
    this.#tree().setDragging(false)
    const node = this.#draggedNode(source)
    if (node) node._dragging = false
    this.#forgetLanding()
  }

  #move(event: Event, source: DragDropTarget): void {
    const landing = this.#landingAt(event, source)
    const { fields, nodes, validateDrop, reportMove } = this.#tree()
    if (this.#isRefused || !landing?.landedNode) return
    if (!this.#canLand(landing) || validateDrop(landing) === false) return
    const { type, draggingNode, landedNode } = landing
    const siblingsOf = ({ _parentNode: parent }: TreeNode) =>
      parent ? fields.childrenOf(parent) : nodes
    const indexIn = (list: readonly TreeNode[], node: TreeNode) =>
      list.findIndex(other => toRaw(other) === toRaw(node))

    const oldSiblings = siblingsOf(draggingNode)
    oldSiblings.splice(indexIn(oldSiblings, draggingNode), 1)
    if (type === 'inner') {
      fields.addChild(landedNode, draggingNode)
      if (landedNode.isLeaf) landedNode.expanded = true
    } else {
      const siblings = siblingsOf(landedNode)
      const place = indexIn(siblings, landedNode) + (type === 'bottom' ? 1 : 0)
      siblings.splice(place, 0, draggingNode)
    }
    reportMove(landing)
  }
}
