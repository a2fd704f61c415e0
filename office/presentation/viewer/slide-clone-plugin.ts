import { rememberOriginal } from '#office/layout/viewer/copying/originals.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import type { AbstractSlideNode } from '../slides/abstract-slide-node.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { SlideCloneBase } from './slide-clone-base.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly slide_clone: SlideClonePlugin
  }
}

type Id = string | null | undefined

export interface SlideCloneOptions {
  /** of what is drawn now, not after the next flush */
  readonly immediate?: boolean
  /** without placeholders: only what shows behind every slide */
  readonly onlyBackgroundFloatings?: boolean
  /** for copies of layouts and slides: with what shows behind them */
  readonly includingBackgroundFloatings?: boolean
  readonly applyLinkHref?: boolean
  /** gives the copy the slide's id */
  readonly applySlideId?: boolean
  /** how many paragraphs placeholders keep */
  readonly limitHolderParagraphCount?: number
}

const immediately = { immediate: true }

/**
 * Copies slides, layouts and masters, or the objects on them. The copies are plain elements that don't follow
 * later changes. Without the id of a master or layout, the first one is copied. What can't be found gives nothing.
 */
export class SlideClonePlugin extends SlideCloneBase {
  static override readonly pluginName = 'slide_clone'
  static override readonly pluginDependency: readonly PluginName[] = [
    'image_loader',
    'image',
    'draw',
  ]

  // The objects of a master, a layout or a slide

  async cloneMasterFloatings(masterId?: Id, options: SlideCloneOptions = {}) {
    await this.waitReady(options)
    return this.#cloneFloatingsOf(this.#root.getMasterNode(masterId), options)
  }

  async cloneLayoutFloatings(masterId?: Id, layoutId?: Id, options: SlideCloneOptions = {}) {
    await this.waitReady(options)
    return this.#cloneFloatingsOf(this.#findLayout(masterId, layoutId), options)
  }

  async cloneSlideFloatings(index: number, options: SlideCloneOptions = {}) {
    await this.waitReady(options)
    return this.#cloneFloatingsOf(this.#root.getSlideNode(index), options)
  }

  /** The master's come first, because they lie further behind. */
  async cloneMasterLayoutFloatings(
    masterId?: Id,
    layoutId?: Id,
    options: SlideCloneOptions = {},
  ): Promise<DocumentFragment | undefined> {
    await this.waitReady(options)
    const now = { ...options, ...immediately }
    const [master, layout] = await Promise.all([
      this.cloneMasterFloatings(this.#findMasterId(masterId, layoutId), now),
      this.cloneLayoutFloatings(masterId, layoutId, now),
    ])
    return this.#join(master, layout)
  }

  /** What shows behind a slide. */
  async cloneMasterLayoutFloatingsAt(
    index: number,
    options: SlideCloneOptions = {},
  ): Promise<DocumentFragment | undefined> {
    await this.waitReady(options)
    const slide = this.#root.getSlideNode(index)
    const now = { ...options, ...immediately }
    return slide && this.cloneMasterLayoutFloatings(...baseIdsOf(slide), now)
  }

  /** The objects that show behind a slide, the furthest first. */
  listBehindSlide(index: number): readonly Node[] {
    const slide = this.#root.getSlideNode(index)
    if (!slide) return []
    const [masterId, layoutId] = baseIdsOf(slide)
    const objects: Node[] = []
    for (const page of [this.#root.getMasterNode(masterId), this.#findLayout(masterId, layoutId)]) {
      page?.forEachTopFloating(object => {
        if (!object.is('MasterModeHolder')) objects.push(object)
      })
    }
    return objects
  }

  async cloneFloatings(
    slide: AbstractSlideNode,
    options: SlideCloneOptions = {},
  ): Promise<DocumentFragment> {
    const isWanted = options.onlyBackgroundFloatings
      ? (object: Node) => !object.is('MasterModeHolder')
      : () => true
    return this.doCloneFloatings(slide, isWanted, options)
  }

  doCloneFloatings(
    slide: AbstractSlideNode,
    isWanted: (object: Node) => boolean,
    options: SlideCloneOptions,
  ): DocumentFragment {
    const fragment = this.pm.root.createDocumentFragment()
    slide.forEachTopFloating(object => {
      const copy = isWanted(object) && this.cloneFloating(object, options)
      if (copy) fragment.append(copy)
    })
    return fragment
  }

  /** A viewer draws no placeholders of masters and layouts before somebody wants a copy. */
  #drawnWhole(object: Node, element: Element): Element {
    const draw = this.pm.getPlugin('draw')!
    const isLeftOut = draw.getDrawTarget() === 'viewer' && object.is('MasterModeHolder')
    return isLeftOut ? draw.renderNode(object) : element
  }

  /** Undefined for one that isn't drawn. */
  cloneFloating(object: Node, options: SlideCloneOptions = {}): Element | undefined {
    if (!object.dom) return undefined
    const element = this.#drawnWhole(object, object.dom)
    const copy = element.cloneNode(true) as Element
    rememberOriginal(copy, element)
    const { limitHolderParagraphCount: limit, applyLinkHref } = options
    if (limit !== undefined && object.is('MasterModeHolder')) limitParagraphs(copy, limit)
    if (object.is('VideoBox')) removeVideoButtons(object, copy)
    this.renewIds(copy)
    this.loadImage(copy)
    if (applyLinkHref) this.applyLinkHref(copy)
    return copy
  }

  // Whole masters, layouts and slides

  async cloneMaster(masterId?: Id, options: SlideCloneOptions = {}) {
    await this.waitReady(options)
    return this.#cloneWhole(this.#root.getMasterNode(masterId), options)
  }

  async cloneLayout(masterId?: Id, layoutId?: Id, options: SlideCloneOptions = {}) {
    await this.waitReady(options)
    return this.#cloneWhole(this.#findLayout(masterId, layoutId), options, behind =>
      this.cloneMasterFloatings(this.#findMasterId(masterId, layoutId), behind),
    )
  }

  async cloneSlide(index: number, options: SlideCloneOptions = {}) {
    await this.waitReady(options)
    return this.#cloneWhole(this.#root.getSlideNode(index), options, behind =>
      this.cloneMasterLayoutFloatingsAt(index, behind),
    )
  }

  async #cloneWhole(
    slide: AbstractSlideNode | undefined,
    options: SlideCloneOptions,
    cloneBackground?: (options: SlideCloneOptions) => Promise<DocumentFragment | undefined>,
  ): Promise<HTMLElement | undefined> {
    if (!slide) return undefined
    const now = { ...options, ...immediately }
    const [copy, behind, own] = await Promise.all([
      this.cloneBaseSlide(slide, now),
      options.includingBackgroundFloatings
        ? cloneBackground?.({ ...now, onlyBackgroundFloatings: true })
        : undefined,
      this.cloneFloatings(slide, now),
    ])
    return this.combineSlideAndFloatings(copy, this.#join(behind, own))
  }

  /** Copies the slide with its background, but without its objects. */
  async cloneBaseSlide(
    slide: AbstractSlideNode,
    { applySlideId }: SlideCloneOptions = {},
  ): Promise<HTMLElement> {
    const copy = this.getNodeDom(slide).cloneNode() as HTMLElement
    const id = slide.getAttrValue<string>('id')
    copy.removeAttribute('id')
    if (applySlideId && id) copy.id = id
    copy.append(this.cloneSlideBackground(slide), this.cloneSlideContentContainer(slide))
    return copy
  }

  cloneSlideBackground(slide: AbstractSlideNode): HTMLElement {
    const copy = this.getNodeDom(slide.getBackgroundNode()).cloneNode(true) as HTMLElement
    clearTransform(copy)
    this.loadImage(copy)
    return copy
  }

  cloneSlideContentContainer(slide: AbstractSlideNode): HTMLElement {
    const container = this.getNodeDom(slide.getContentContainerNode())
    const copy = container.cloneNode() as HTMLElement
    clearTransform(copy)
    const inner = container.firstElementChild?.cloneNode() as HTMLElement | undefined
    if (inner) {
      inner.style.overflow = 'hidden'
      copy.append(inner)
    }
    return copy
  }

  /** The objects go into the copy of the content container, the last part of a copied slide. */
  combineSlideAndFloatings(copy: HTMLElement, floatings?: DocumentFragment): HTMLElement {
    if (floatings) copy.lastElementChild?.firstElementChild?.append(floatings)
    return copy
  }

  /** Waits until all changes are drawn, so that the copy has them. */
  async waitReady({ immediate }: SlideCloneOptions): Promise<void> {
    if (!immediate) await this.pm.nextTick()
  }

  get #root(): PresentationRootNode {
    return this.pm.doc as PresentationRootNode
  }

  #findLayout(masterId: Id, layoutId: Id): AbstractSlideNode | undefined {
    return this.#root.getLayoutNode(masterId, layoutId) as AbstractSlideNode | undefined
  }

  /** Where only a layout is named, its master needn't be the first one. */
  #findMasterId(masterId: Id, layoutId: Id): Id {
    return masterId ?? this.#findLayout(masterId, layoutId)?.getState<string>('master_id')
  }

  async #cloneFloatingsOf(
    slide: AbstractSlideNode | undefined,
    options: SlideCloneOptions,
  ): Promise<DocumentFragment | undefined> {
    return slide && this.cloneFloatings(slide, options)
  }

  #join(...fragments: readonly (DocumentFragment | undefined)[]): DocumentFragment | undefined {
    const present = fragments.filter(fragment => fragment !== undefined)
    const [first, ...others] = present
    first?.append(...others)
    return first
  }
}

/** The ids of the master and layout that the slide is drawn with. */
function baseIdsOf(slide: AbstractSlideNode): [masterId: Id, layoutId: Id] {
  return [slide.getState<string>('master_id'), slide.getState<string>('layout_id')]
}

function clearTransform({ style }: HTMLElement): void {
  style.transform = ''
  style.transformOrigin = ''
}

/** Each paragraph is wrapped by itself, so it goes with its wrapper. */
function limitParagraphs(copy: Element, limit: number): void {
  const first = copy.querySelector('.orli-o-doc-pm-holder-paragraph')
  const list = first?.parentElement?.parentElement
  if (!list || limit < 0) return
  for (const wrapper of [...list.children].slice(limit)) wrapper.remove()
}

function removeVideoButtons(box: Node, copy: Element): void {
  const video = box.firstChild
  if (!video?.is('Video')) return
  for (const element of copy.querySelectorAll('.orli-o-slide-video')) {
    video.type.getActionButtonGroupDOM(element)?.replaceChildren()
  }
}
