import type { Node } from '#office/model/nodes/node.ts'
import { GlobalState } from '#office/model/state/global-state.ts'
import type { PageSize } from '#office/schema/node-state.ts'
import type { AbstractSlideNode } from '../slides/abstract-slide-node.ts'

type NodeMap = Record<string, Node>
type NodeList = readonly Node[]
/** Slides, layouts and masters. The schema makes them of that class, but the walk that sets them knows them as nodes. */
type SlideList = readonly AbstractSlideNode[]

const slot = () => GlobalState.registerIndex()

// These stay from one walk to the next.
const pageWidthSlot = slot()
const pageHeightSlot = slot()
const masterMapSlot = slot()
const layoutMapSlot = slot()
const noteWidthSlot = slot()

// All others are set where a node's update starts and emptied where it ends. Between walks they are
// absent, so that no node ever sees what another one left behind.
const masterIdSlot = slot()
const masterNodeSlot = slot()
const layoutIdSlot = slot()
const layoutNodeSlot = slot()
const slideIdSlot = slot()
const slideNodeSlot = slot()
const slideIndexSlot = slot()
const floatingNodeSlot = slot()

// "inherit" lists hold the heirs of the node being walked, "inherited" ones what it takes its look from.
const inheritSlideOnlySlot = slot()
const inheritSlideSlot = slot()
const inheritHolderSlot = slot()
const inheritHolderShapeSlot = slot()
const inheritHolderTextBlockSlot = slot()
const inheritedSlideSlot = slot()
const inheritedHolderSlot = slot()
const inheritedHolderShapeSlot = slot()
const inheritedHolderTextBlockSlot = slot()
const inheritedHolderParagraphArrSlot = slot()

/**
 * Hands masters, layouts and what placeholders inherit from down to the nodes that need them, while the
 * derived state of a presentation is worked out. All versions of a root share one.
 */
export class PresentationState extends GlobalState {
  constructor() {
    super()
    this.resetMasterMap()
    this.set(layoutMapSlot, emptyMap())
  }

  setPageWidth(width?: number): void {
    this.set(pageWidthSlot, width)
  }

  getPageWidth(): number | undefined {
    return this.get(pageWidthSlot)
  }

  setPageHeight(height?: number): void {
    this.set(pageHeightSlot, height)
  }

  getPageHeight(): number | undefined {
    return this.get(pageHeightSlot)
  }

  /** px */
  setPageSize(width: number, height: number): void {
    this.setPageWidth(width)
    this.setPageHeight(height)
  }

  getPageSize(): Partial<PageSize> {
    return { width: this.getPageWidth(), height: this.getPageHeight() }
  }

  get #masterMap(): NodeMap {
    return this.get(masterMapSlot)!
  }

  resetMasterMap(): void {
    this.set(masterMapSlot, emptyMap())
  }

  /** Of two masters with one id the later counts. */
  setMasterMapItem(id: string, master: Node): void {
    this.#masterMap[id] = master
  }

  getMasterMapItem(id: string): Node | undefined {
    return this.#masterMap[id]
  }

  get #layoutMap(): Record<string, NodeMap> {
    return this.get(layoutMapSlot)!
  }

  resetLayoutMap(masterId: string): void {
    this.#layoutMap[masterId] = emptyMap()
  }

  setLayoutMapItem(masterId: string, layoutId: string, layout: Node): void {
    const layouts = this.#layoutMap[masterId]
    if (layouts) layouts[layoutId] = layout
  }

  getLayoutMapItem(masterId: string, layoutId: string): Node | undefined {
    return this.#layoutMap[masterId]?.[layoutId]
  }

  /** Forgets the layouts of masters that are gone. */
  trimLayoutMap(): void {
    for (const masterId of Object.keys(this.#layoutMap)) {
      if (!this.getMasterMapItem(masterId)) delete this.#layoutMap[masterId]
    }
  }

  setMasterId(id?: string): void {
    this.set(masterIdSlot, id)
  }

  getMasterId(): string | undefined {
    return this.get(masterIdSlot)
  }

  setMasterNode(master?: Node): void {
    this.set(masterNodeSlot, master)
  }

  getMasterNode(): Node | undefined {
    return this.get(masterNodeSlot)
  }

  setMasterInfo(id?: string, master?: Node): void {
    this.setMasterId(id)
    this.setMasterNode(master)
  }

  setLayoutId(id?: string): void {
    this.set(layoutIdSlot, id)
  }

  getLayoutId(): string | undefined {
    return this.get(layoutIdSlot)
  }

  setLayoutNode(layout?: Node): void {
    this.set(layoutNodeSlot, layout)
  }

  getLayoutNode(): Node | undefined {
    return this.get(layoutNodeSlot)
  }

  setLayoutInfo(id?: string, layout?: Node): void {
    this.setLayoutId(id)
    this.setLayoutNode(layout)
  }

  setSlideId(id?: string): void {
    this.set(slideIdSlot, id)
  }

  getSlideId(): string | undefined {
    return this.get(slideIdSlot)
  }

  setSlideNode(slide?: Node): void {
    this.set(slideNodeSlot, slide)
  }

  getSlideNode(): AbstractSlideNode | undefined {
    return this.get(slideNodeSlot)
  }

  setSlideInfo(id?: string, slide?: Node): void {
    this.setSlideId(id)
    this.setSlideNode(slide)
  }

  /** The place of the slide being walked among all; −1 before the first. */
  setSlideIndex(index?: number): void {
    this.set(slideIndexSlot, index)
  }

  getSlideIndex(): number | undefined {
    return this.get(slideIndexSlot)
  }

  /** The innermost floating object around the node being walked. */
  setFloatingNode(floating?: Node): void {
    this.set(floatingNodeSlot, floating)
  }

  getFloatingNode(): Node | undefined {
    return this.get(floatingNodeSlot)
  }

  /** px in which notes break their lines */
  setNoteWidth(width?: number): void {
    this.set(noteWidthSlot, width)
  }

  getNoteWidth(): number | undefined {
    return this.get(noteWidthSlot)
  }

  /** The slides that take their look from the master being walked. `setInheritSlide` gets its layouts, too. */
  setInheritSlideOnly(slides?: NodeList): void {
    this.set(inheritSlideOnlySlot, slides)
  }

  getInheritSlideOnly(): NodeList | undefined {
    return this.get(inheritSlideOnlySlot)
  }

  setInheritSlide(slides?: NodeList): void {
    this.set(inheritSlideSlot, slides)
  }

  getInheritSlide(): SlideList | undefined {
    return this.get(inheritSlideSlot)
  }

  setInheritHolder(holders?: NodeList): void {
    this.set(inheritHolderSlot, holders)
  }

  getInheritHolder(): NodeList | undefined {
    return this.get(inheritHolderSlot)
  }

  setInheritHolderShape(shapes?: NodeList): void {
    this.set(inheritHolderShapeSlot, shapes)
  }

  getInheritHolderShape(): NodeList | undefined {
    return this.get(inheritHolderShapeSlot)
  }

  setInheritHolderTextBlock(textBlocks?: NodeList): void {
    this.set(inheritHolderTextBlockSlot, textBlocks)
  }

  getInheritHolderTextBlock(): NodeList | undefined {
    return this.get(inheritHolderTextBlockSlot)
  }

  /** What the slide or layout being walked takes its look from, the nearest first: a slide's layout, then its master. */
  setInheritedSlide(slides?: NodeList): void {
    this.set(inheritedSlideSlot, slides)
  }

  getInheritedSlide(): SlideList | undefined {
    return this.get(inheritedSlideSlot)
  }

  setInheritedHolder(holder?: Node): void {
    this.set(inheritedHolderSlot, holder)
  }

  getInheritedHolder(): Node | undefined {
    return this.get(inheritedHolderSlot)
  }

  setInheritedHolderShape(shape?: Node): void {
    this.set(inheritedHolderShapeSlot, shape)
  }

  getInheritedHolderShape(): Node | undefined {
    return this.get(inheritedHolderShapeSlot)
  }

  setInheritedHolderTextBlock(textBlock?: Node): void {
    this.set(inheritedHolderTextBlockSlot, textBlock)
  }

  getInheritedHolderTextBlock(): Node | undefined {
    return this.get(inheritedHolderTextBlockSlot)
  }

  setInheritedHolderParagraphArr(paragraphs?: NodeList): void {
    this.set(inheritedHolderParagraphArrSlot, paragraphs)
  }

  /** The paragraph that styles a list level; the last one styles all that have none. */
  getInheritedHolderParagraphItem(level: number): Node | undefined {
    const paragraphs = this.get<NodeList>(inheritedHolderParagraphArrSlot)
    return paragraphs?.[level] ?? paragraphs?.at(-1)
  }
}

/** Ids come from files: a record that inherits nothing may hold them all. */
function emptyMap<V>(): Record<string, V> {
  return Object.create(null)
}
