/*
 * Listens to the rendering of pictures, shapes and slide backgrounds and puts in the files they
 * name. In a viewer, rendering merely postpones a request, and the slide's postponed requests are
 * carried out once `NearElements` reports it near. With other draw targets loading starts at once.
 * When rendering for the clipboard, pictures and backgrounds get an `img` whose address must be at
 * hand already, because rendering can't wait for it.
 */
import { createHTMLImageElement } from '#office/model/dom/elements.ts'
import { svgNS } from '#office/model/dom/node-kinds.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { ImagePlugin, type ImageRequestOptions } from '#office/view/plugins/image.ts'
import type { ImageKind } from '#office/view/plugins/image-loader.ts'
import { bulletPictureAttr } from '#office/view/plugins/list.ts'
import { NearElements } from '#office/view/plugins/near-elements.ts'
import { backgroundState } from '../inheritance/background.ts'
import type { SlideImageType } from '../nodes/image.ts'
import type { AbstractShapeType } from '../nodes/shapes.ts'
import { slideClass } from './slide-class.ts'

const fileIdPrefix = 'file_id:'

/**
 * The pictures of slides: those that stand by themselves, those that fill shapes, and backgrounds. A deck may
 * hold hundreds of megabytes of them, so a viewer asks for those of a slide when it comes near the view.
 */
export class SlideImagePlugin extends ImagePlugin {
  /**
   * Set for the draw target `viewer` alone. Its presence is what makes `#showPicture` postpone, so
   * it has to be there before the first slide is drawn.
   */
  #near: NearElements | undefined

  override bindEvents(): void {
    super.bindEvents()
    const { draw } = this
    // Unlike those of other events, these listeners get the element first: each may give another one to the next.
    this.bindEvent(draw, 'render', this.onImageDrawRender, this, { checker: 'Image' })
    this.bindEvent(draw, 'render', this.onShapeDrawRender, this, { checker: 'AbstractShape' })
    this.bindEvent(draw, 'render', this.onBackgroundDrawRender, this, { checker: 'Background' })
    if (draw.getDrawTarget() === 'viewer') this.#loadNearSlides()
  }

  #loadNearSlides(): void {
    const scroll = this.pm.getPlugin('scroll')
    // Without a scroll plugin, or without a scroller element, nearness is measured against the
    // body.
    const scroller = scroll?.getDefaultScrollerInfo().dom ?? this.pm.root.body
    const load = (slide: Element) => {
      // Bullets are merely marked when drawn. They are postponed first, so that the
      // `loadDescendant` that follows includes them.
      this.#askForBullets(slide)
      void this.imageLoader.loadDescendant(slide)
    }
    const near = new NearElements(scroller, load)
    this.#near = near
    this.monStopper(() => near.disconnect())
    const slides = { checker: 'Slide' }
    const watch = (_: Node, element: Element) => {
      // The first slides are in view: their pictures needn't wait until the browser says so.
      if (this.pm.flushing.isFirstView) near.watchNear(element)
      else near.watch(element)
    }
    this.bindEvent(this.draw, 'afterRender', watch, this, slides)
    // What is drawn on a slide that is near already. Its objects come one by one, and none waits for the last.
    const loadIfNear = (_: Node, element: Element) => {
      // `closest` starts at the element itself, so this works for a slide as well as for something
      // on it. What is drawn on a slide that is still far off is left until that slide comes near.
      const slide = element.closest(`.${slideClass}`)
      if (slide && near.has(slide)) load(element)
    }
    this.bindEvent(this.draw, 'afterChildRender', loadIfNear, this, slides)
    const objects = { checker: 'FloatingObject' }
    this.bindEvent(this.draw, 'afterChildRender', loadIfNear, this, objects)
  }

  #askForBullets(slide: Element): void {
    for (const bullet of slide.querySelectorAll(`[${bulletPictureAttr}]`)) {
      const fileId = bullet.getAttribute(bulletPictureAttr) ?? undefined
      // `load` can run many times for one slide, as its objects arrive. Without its mark, a bullet
      // isn't asked for again.
      bullet.removeAttribute(bulletPictureAttr)
      this.postponeImageDom(bullet, 'background', fileId)
    }
  }

  #showPicture(
    element: Element | null,
    type: ImageKind,
    fileId: string | undefined,
    options?: ImageRequestOptions,
  ): void {
    // A drawing may lack the part that would hold the picture; then there is nothing to fill.
    if (!element) return
    if (this.#near) this.postponeImageDom(element, type, fileId, options)
    else void this.loadImageDom(element, type, fileId, options)
  }

  onImageDrawRender(element: Element, picture: Node, pass: DomRenderPass): Element {
    const isPreparing = isBeingPrepared(picture)
    // While a `ref` is there, the file id is ignored even if one is set, so nothing is requested
    // for it.
    const fileId = isPreparing ? undefined : readFileId(picture.getAttrValue<string>('file_id'))
    const width = picture.getState<number>('width') ?? 0
    const height = picture.getState<number>('height') ?? 0
    // The copy gets its `img` and returns here, before any loading that would finish too late for
    // the clipboard.
    if (pass.isTarget('clipboard')) {
      this.#appendCopy(element, fileId, width, height)
      return element
    }
    this.#showPicture(this.getImageImageEl(element, picture), 'foreground', fileId, {
      useLoadingImage: true,
      useFallbackImage: true,
    })
    // Whether the icon is shown depends on the size of the picture, which counts as 0 by 0 while
    // its state has none.
    if (isPreparing && this.shouldShowPreparingIcon(width, height)) {
      const icon = this.createImagePreparingIcon(picture)
      if (icon) this.getImagePreparingIconContainerEl(element, picture)?.append(icon)
    }
    return element
  }

  getImageImageEl(element: Element, { type }: Node): Element | null {
    return (type as SlideImageType).getImageDOM(element)
  }

  getImagePreparingIconContainerEl(element: Element, { type }: Node): Element | null {
    return (type as SlideImageType).getBodyGroupDOM(element)
  }

  /** In the middle of the picture. */
  createImagePreparingIcon(picture: Node): Element | undefined {
    const icon = this.createPreparingIcon('foreground', 'image')
    if (!icon) return undefined
    const size = this.getPreparingIconSize()
    // Half of the space left over goes on each side: a picture of 200 by 100 with an icon of 40 by
    // 40 gives `translate(80 30)`. For a picture smaller than the icon the shift is negative, and
    // the icon stays centred.
    const x = ((picture.getState<number>('width') ?? 0) - size.width) / 2
    const y = ((picture.getState<number>('height') ?? 0) - size.height) / 2
    // The group needs the SVG namespace: made with `createElement`, it wouldn't be drawn inside
    // the picture's SVG.
    const group = this.pm.root.createElementNS(svgNS, 'g')
    group.setAttribute('transform', `translate(${x} ${y})`)
    group.append(icon)
    return group
  }

  onShapeDrawRender(element: Element, shape: Node, pass: DomRenderPass): Element {
    const type = shape.type as AbstractShapeType
    const fileId = type.getFileId(shape)
    // For the clipboard a shape is left as it is, without the picture that fills it.
    if (!fileId || pass.isTarget('clipboard')) return element
    this.#showPicture(type.getImageDOM(element), 'foreground', readFileId(fileId))
    return element
  }

  onBackgroundDrawRender(element: Element, background: Node, pass: DomRenderPass): Element {
    const fileId = readFileId(background.getState<string>('file_id'))
    // Unlike a picture, a background that is being prepared gets no icon, and one without a file
    // is left untouched.
    if (!fileId || isBeingPrepared(background)) return element
    if (pass.isTarget('clipboard')) {
      const { width = 0, height = 0 } = backgroundState(background)
      this.#appendCopy(element, fileId, width, height)
    } else {
      // The background's own element takes the picture, not an `image` element within it.
      this.#showPicture(element, 'background', fileId, { raw: true })
    }
    return element
  }

  override prepareCopies(fileIds: readonly string[]): Promise<void> | null {
    // Copies are prepared under the same ids that rendering uses, without prefix, and empty ids
    // drop out: `file_id:a`, an empty string and `b` become `a` and `b`.
    return super.prepareCopies(fileIds.flatMap(id => readFileId(id) ?? []))
  }

  #appendCopy(element: Element, fileId: string | undefined, width: number, height: number): void {
    // Rendering is synchronous, so the address is taken as it is at this moment. If there is none,
    // the copy goes without the picture.
    const url = this.renderImageUrlSync(fileId, { renderTarget: 'clipboard' })
    if (url) element.append(createHTMLImageElement(url, width, height))
  }
}

/** Until its file is there, a picture has a `ref`. */
function isBeingPrepared(picture: Node): boolean {
  // An empty `ref` counts as none.
  return Boolean(picture.getAttrValue('ref'))
}

/** File ids may be stored with a prefix. */
function readFileId(value: string | null | undefined): string | undefined {
  // `file_id:shown` gives `shown`, and `back` stays `back`. Null and the empty string both become
  // undefined, so callers have one case for "no file".
  return value?.startsWith(fileIdPrefix) ? value.slice(fileIdPrefix.length) : value || undefined
}
