import { isDrawingUrl } from '#common/pictures/data-address.ts'
import type { Size } from '#common/size.ts'
import { createCanvasRenderingContext2D, pngAddress } from '#office/model/dom/canvas.ts'
import { setInlineStyle } from '#office/model/dom/css-values.ts'
import { svgNS } from '#office/model/dom/node-kinds.ts'
import type { RenderTarget } from '#office/model/rendering/render-spec.ts'
import { logger } from '../core/logger.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { CopiedPictures } from './copied-pictures.ts'
import type { ImageKind, ImageTask } from './image-loader.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly image: ImagePlugin
  }
}

export interface ImageRequestOptions {
  readonly renderTarget?: RenderTarget
  // These three are true for the clipboard when absent, else false.
  /** an address that comes later is of no use */
  readonly sync?: boolean
  /** the file itself rather than a smaller picture of it */
  readonly raw?: boolean
  /** an address that holds outside the page */
  readonly absolute?: boolean
  readonly useLoadingImage?: boolean
  readonly useFallbackImage?: boolean
}

type MaybeUrl = string | null | undefined
/** Nothing for a picture that names no file */
type MaybeFileId = string | null | undefined

/** Gives the address of a file of the document, now or later. */
export type RequestImageUrl = (
  fileId: string,
  options: ImageRequestOptions,
) => MaybeUrl | Promise<MaybeUrl>

export interface ImagePluginOptions {
  readonly requestImageUrl?: RequestImageUrl
  /** CSS colours shown in place of a picture, while it loads and when there is none */
  readonly loadingImageFill?: string
  readonly fallbackImageFill?: string
  readonly preparingIconUrl?: string
  /** px */
  readonly preparingIconSize?: Size
}

/** Characters. While the browser loads a picture from a longer one, which holds it, the page stands still for some frames. */
const longAddress = 100_000

/** Finds the pictures of a document by their file ids and shows them. */
export class ImagePlugin extends EditorPlugin<ImagePluginOptions> {
  static override readonly pluginName: string = 'image'
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'image_loader']

  readonly draw = this.pm.getPlugin('draw')!
  readonly imageLoader = this.pm.getPlugin('image_loader')!
  readonly #copied = new CopiedPictures(fileId =>
    this.renderImageUrl(fileId, { renderTarget: 'clipboard', sync: false }),
  )
  /** addresses of pictures that will be drawn soon */
  readonly #nextUrls = new Set<string>()
  #loadingImageUrl?: string
  #fallbackImageUrl?: string

  override bindEvents(): void {
    this.bindEvent(this.pm, 'beforePrint', this.onBeforePrint, this)
  }

  async onBeforePrint(): Promise<void> {
    await this.imageLoader.loadDescendant(this.pm.content)
  }

  /** A single pixel, to be stretched. Empty without a colour. */
  generatePlainFillImageUrl(fill?: string): string {
    if (!fill) return ''
    const context = createCanvasRenderingContext2D({ document: this.pm.root })
    const canvas = context?.canvas as HTMLCanvasElement | undefined
    if (!context || !canvas) return ''
    canvas.width = 1
    canvas.height = 1
    context.fillStyle = fill
    context.fillRect(0, 0, 1, 1)
    return pngAddress(canvas) ?? ''
  }

  getLoadingImageUrl(): string {
    this.#loadingImageUrl ??= this.generatePlainFillImageUrl(this.options.loadingImageFill)
    return this.#loadingImageUrl
  }

  getFallbackImageUrl(): string {
    this.#fallbackImageUrl ??= this.generatePlainFillImageUrl(this.options.fallbackImageFill)
    return this.#fallbackImageUrl
  }

  getPreparingIconUrl(): string | undefined {
    return this.options.preparingIconUrl
  }

  getPreparingIconSize(): Size {
    return this.options.preparingIconSize ?? { width: 0, height: 0 }
  }

  getImageUrl(fileId: string, options: ImageRequestOptions): MaybeUrl | Promise<MaybeUrl> {
    const warn = (error: unknown) => {
      logger.warn(`Failed to request image [${fileId}].`, error)
      return undefined
    }
    try {
      const url = this.options.requestImageUrl?.(fileId, options)
      return isPromise(url) ? url.then(undefined, warn) : url
    } catch (error) {
      return warn(error)
    }
  }

  renderImageUrl(
    fileId: MaybeFileId,
    options: ImageRequestOptions = {},
  ): MaybeUrl | Promise<MaybeUrl> {
    if (!fileId) return undefined
    const isCopied = options.renderTarget === 'clipboard'
    const { sync = isCopied } = options
    const prepared = isCopied && sync ? this.#copied.find(fileId) : undefined
    if (prepared !== undefined) return prepared
    // The converter's own small drawings come with the document.
    if (isDrawingUrl(fileId)) return fileId
    return this.getImageUrl(fileId, { raw: isCopied, absolute: isCopied, ...options, sync })
  }

  /** Has these pictures ready for the clipboard. Null if they are, or else what to wait for. */
  prepareCopies(fileIds: readonly string[]): Promise<void> | null {
    return this.#copied.prepare(fileIds)
  }

  renderImageUrlSync(fileId: MaybeFileId, options?: ImageRequestOptions): string | undefined {
    const url = this.renderImageUrl(fileId, { ...options, sync: true })
    return typeof url === 'string' ? url : undefined
  }

  async renderImageUrlAsync(fileId: MaybeFileId, options?: ImageRequestOptions): Promise<MaybeUrl> {
    return this.renderImageUrl(fileId, options)
  }

  /** False when the picture can't be had. */
  loadImageDom(
    element: Element,
    type: ImageKind,
    fileId: MaybeFileId,
    options: ImageRequestOptions = {},
  ): Promise<boolean> {
    this.#showLoadingImage(element, type, options)
    return this.imageLoader.loadImageDom(element, this.#requestTask(type, fileId, options))
  }

  /** Asks for the addresses of pictures that will be drawn soon. */
  protected askAhead(fileIds: Iterable<string>): void {
    for (const fileId of fileIds) {
      void this.renderImageUrlAsync(fileId).then(url => {
        if (url && url.length < longAddress && !isDrawingUrl(url)) this.#nextUrls.add(url)
      })
    }
  }

  /**
   * Has the browser load those whose addresses have come, so that the frame that shows their places shows them, too. Null when
   * there are none: nobody waits for a picture that takes long to read.
   */
  loadAhead(): Promise<unknown> | null {
    const urls = [...this.#nextUrls]
    this.#nextUrls.clear()
    return urls.length > 0
      ? Promise.allSettled(urls.map(url => this.imageLoader.loadImageUrl(url)))
      : null
  }

  /** Like `loadImageDom`, but the picture is asked for only once somebody loads what the element stands in. */
  postponeImageDom(
    element: Element,
    type: ImageKind,
    fileId: MaybeFileId,
    options: ImageRequestOptions = {},
  ): void {
    this.#showLoadingImage(element, type, options)
    this.imageLoader.postponeImageDom(element, () => this.#requestTask(type, fileId, options))
  }

  #showLoadingImage(
    element: Element,
    type: ImageKind,
    { useLoadingImage }: ImageRequestOptions,
  ): void {
    if (useLoadingImage) {
      this.imageLoader.setImageElementUrl(element, type, this.getLoadingImageUrl())
    }
  }

  async #requestTask(
    type: ImageKind,
    fileId: MaybeFileId,
    options: ImageRequestOptions,
  ): Promise<ImageTask> {
    const fallback = options.useFallbackImage ? this.getFallbackImageUrl() : ''
    const url = await this.renderImageUrlAsync(fileId, options)
    return { type, url: url || fallback }
  }

  // The icon on pictures that are still being prepared

  /** Whether it fits into a picture of that size, in px. */
  shouldShowPreparingIcon(width: number, height: number): boolean {
    const icon = this.getPreparingIconSize()
    return width >= icon.width && height >= icon.height
  }

  createPreparingIcon(type: ImageKind, tag: string): HTMLElement | SVGElement | undefined {
    const url = this.getPreparingIconUrl()
    if (!url) return undefined
    const { root } = this.pm
    const { width, height } = this.getPreparingIconSize()
    let icon: HTMLElement | SVGElement
    if (tag === 'image') {
      icon = root.createElementNS(svgNS, tag)
      icon.setAttribute('width', String(width))
      icon.setAttribute('height', String(height))
    } else {
      icon = root.createElement(tag)
      setInlineStyle(icon, { width: `${width}px`, height: `${height}px` })
    }
    this.imageLoader.setImageElementUrl(icon, type, url)
    return icon
  }
}

function isPromise<T>(value: T | Promise<T>): value is Promise<T> {
  return typeof (value as Promise<T> | undefined)?.then === 'function'
}
