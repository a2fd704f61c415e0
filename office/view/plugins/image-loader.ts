import { isDrawingUrl } from '#common/pictures/data-address.ts'
import { xlinkNS } from '#office/model/dom/node-kinds.ts'
import { logger } from '../core/logger.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import { toCssImageUrl } from './css-image-url.ts'
import { ImageLoadQueue } from './image-load-queue.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly image_loader: ImageLoaderPlugin
  }
}

/** Whether an element shows the picture as its CSS background, or is an image element itself. */
export type ImageKind = 'background' | 'foreground'

export interface ImageTask {
  readonly type: ImageKind
  /** empty: no picture */
  readonly url: string
}

/** What a waiting element is to show. A function is asked when somebody loads the first such element. */
export type PendingTask = ImageTask | Promise<ImageTask> | (() => Promise<ImageTask>)

export interface ImageLoaderOptions {
  readonly taskAttrName?: string
}

/**
 * Sets pictures on elements once the browser has them. An element that waits for its picture carries a
 * task id as an attribute, so that copies made meanwhile can get the same one.
 */
export class ImageLoaderPlugin extends EditorPlugin<ImageLoaderOptions> {
  static override readonly pluginName = 'image_loader'

  readonly taskAttrName = this.options.taskAttrName ?? 'data-image-loader-task'
  readonly taskQueue = new ImageLoadQueue()
  /** Failures too: nothing is asked for twice. */
  readonly urlLoadedMap = new Map<string, Promise<string>>()
  /** Kept as long as the view: a copy of an element may be loaded long after the element itself. */
  readonly taskConfigMap = new Map<string, PendingTask>()
  readonly domLoadingMap = new Map<Element, Promise<boolean>>()
  nextTaskId = 0

  override destroy(): void {
    super.destroy()
    this.taskQueue.clear()
  }

  // Addresses

  /** Whether it was asked for: also while it loads, and after that has failed. */
  isUrlLoaded(url: string): boolean {
    return this.urlLoadedMap.has(url)
  }

  loadImageUrl(url: string | undefined | Promise<string | undefined>): Promise<string> {
    if (!url) return Promise.reject(new Error('Loading empty image url.'))
    if (typeof url !== 'string') return url.then(known => this.loadImageUrl(known))
    let loaded = this.urlLoadedMap.get(url)
    if (!loaded) {
      loaded = this.taskQueue.enqueue(() => this.doLoadImageUrl(url))
      this.urlLoadedMap.set(url, loaded)
    }
    return loaded
  }

  doLoadImageUrl(url: string): Promise<string> {
    return new Promise((resolve, reject) => {
      const image = new Image()
      image.onload = () => resolve(url)
      image.onerror = reject
      image.src = url
    })
  }

  /** Fulfilled when the elements have their pictures that are loading now. Null when there are none. */
  untilLoaded(): Promise<unknown> | null {
    return this.domLoadingMap.size > 0 ? Promise.all(this.domLoadingMap.values()) : null
  }

  // Tasks

  generateTaskId(): string {
    return String(this.nextTaskId++)
  }

  createTask(task: PendingTask): string {
    const id = this.generateTaskId()
    this.taskConfigMap.set(id, task)
    return id
  }

  async getTaskConfig(id: string): Promise<ImageTask> {
    const task = this.taskConfigMap.get(id)
    if (!task) throw new Error(`Given task id is invalid: ${id}`)
    if (typeof task !== 'function') return task
    const asked = task()
    this.taskConfigMap.set(id, asked)
    return asked
  }

  // Elements

  /** Without an address, the picture goes. */
  setImageElementUrl(element: Element, type: ImageKind, url?: string): void {
    if (type === 'background') {
      ;(element as HTMLElement).style.backgroundImage = url ? toCssImageUrl(url) : ''
      return
    }
    const name = element.nodeName.toLowerCase()
    if (name === 'img') {
      if (url) element.setAttribute('src', url)
      else element.removeAttribute('src')
      return
    }
    if (name !== 'image') throw new Error(`Unknown image element: ${name}`)
    if (url) element.setAttributeNS(xlinkNS, 'xlink:href', url)
    else element.removeAttributeNS(xlinkNS, 'href')
  }

  isDomLoading(element: Element): boolean {
    return this.domLoadingMap.has(element)
  }

  isDomLoadable(element: Element): boolean {
    return Boolean(element.getAttribute(this.taskAttrName))
  }

  /** False when the picture can't be had: the element then shows what it showed before. */
  async loadImageTask(element: Element, taskId: string): Promise<boolean> {
    try {
      const { type, url } = await this.getTaskConfig(taskId)
      if (url && !isDrawingUrl(url)) await this.loadImageUrl(url)
      this.setImageElementUrl(element, type, url)
      return true
    } catch (error) {
      logger.warn('Failed to load image.', error)
      return false
    }
  }

  /** Has the element wait until somebody loads it, or what it stands in. */
  postponeImageDom(element: Element, task: PendingTask): void {
    element.setAttribute(this.taskAttrName, this.createTask(task))
  }

  /**
   * Loads what the element waits for already when no task is given. While an element gets one picture, it takes no other:
   * the promise is that of the first.
   */
  loadImageDom(element: Element, task?: ImageTask | Promise<ImageTask>): Promise<boolean> {
    const running = this.domLoadingMap.get(element)
    if (running) return running
    if (task) this.postponeImageDom(element, task)
    if (!this.isDomLoadable(element)) return Promise.resolve(false)

    const taskId = element.getAttribute(this.taskAttrName)!
    const loading = this.loadImageTask(element, taskId).finally(() => {
      element.removeAttribute(this.taskAttrName)
      this.domLoadingMap.delete(element)
    })
    this.domLoadingMap.set(element, loading)
    return loading
  }

  /** False when there were pictures to load, and none came. */
  async loadDescendant(container: Element): Promise<boolean> {
    const waiting = [...container.querySelectorAll(`[${this.taskAttrName}]`)]
    const results = await Promise.all(waiting.map(element => this.loadImageDom(element)))
    return results.length === 0 || results.includes(true)
  }
}
