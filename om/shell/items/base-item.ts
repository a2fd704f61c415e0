import type { ExternalOpener, InfoTab, ItemConfig, UrlRequest } from '../types/item-config.ts'
import { ItemState } from '../types/item-state.ts'
import { ItemType } from '../types/item-type.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import { type ExternalResources, loadExternalResources } from './external-resources.ts'
import { openTab } from './open-tab.ts'
import { orNull } from './or-null.ts'
import { type HandledAnswer, ItemRequesters, isUrlRequest, type Thumb } from './requesters.ts'
import { reserveAction } from './reservations.ts'
import { saveFile } from './save-file.ts'

/** What the shell needs of the class of an item. */
export interface ItemClass {
  new (config: ItemConfig): BaseItem
  /** the type whose view handler shows the items of this class */
  readonly type: ItemType
  getExternalResources?(): Promise<ExternalResources>
  /** Whether items of the class have a preview of such a file. */
  canPreview?(extension: string, size: number): boolean
  /** Has the worker start that reads such files. "" while no file is known. */
  prepare?(extension: string): void
}

export interface ItemInfo {
  readonly basic: Promise<readonly InfoTab[]>
  /** fuller records to show in place of the basic ones, or null */
  readonly detail: Promise<readonly InfoTab[] | null>
}

/** How long a download waits for bytes that the preview may already hold, in ms. */
const cachedContentWait = 1

/**
 * A file that the viewer shows. Each content operation starts once and is shared by all who ask,
 * until `destroy`. Nothing here rejects: content that can't be had is null, an action that wasn't
 * carried out is false.
 *
 * Types derive their items from this class and override the methods that begin with "_".
 */
export class BaseItem extends ItemRequesters {
  static readonly type: ItemType = ItemType.UNSUPPORT

  private state: ItemState = ItemState.IDLE
  /** The item cache has let the item go, so it may hold content only while it is shown. */
  private isDropped = false

  private previewFetch: Promise<Blob | null> | null = null
  private previewHandling: Promise<unknown> | null = null
  private thumbFetch: Promise<Thumb<Blob> | null> | null = null
  private thumbHandling: Promise<unknown> | null = null
  private originFetch: Promise<Blob | null> | null = null
  private originHandling: Promise<unknown> | null = null
  private preloading: Promise<void> | null = null
  private info: ItemInfo | null = null
  /** ends the fetches behind all of these */
  private contentFetches = new AbortController()

  getType(): ItemType {
    return classOf(this).type
  }

  getState(): ItemState {
    return this.state
  }

  /** Only the view handler moves an item, along the allowed transitions. */
  setState(state: ItemState): void {
    this.state = state
    if (this.isReleased()) this.destroy()
  }

  /** Releases the content. The next request starts anew. */
  destroy(): void {
    this.previewFetch = null
    this.previewHandling = null
    this.originFetch = null
    this.originHandling = null
    this.preloading = null
    // A browser has few connections per site: one left open holds up the files that come after.
    this.contentFetches.abort()
    this.contentFetches = new AbortController()
  }

  /** Destroys the item now or, while it is shown, once it becomes idle. */
  safeDestroy(): void {
    this.isDropped = true
    if (this.isReleased()) this.destroy()
  }

  /** Such an item starts no preview: somebody who asks late would bring back a closed file. */
  private isReleased(): boolean {
    return this.isDropped && this.state === ItemState.IDLE
  }

  // Content

  /** The bytes to preview. */
  fetchPreview(): Promise<Blob | null> {
    if (this.isReleased()) return Promise.resolve(null)
    this.previewFetch ??= orNull(async () => (this.isPreviewable() ? this._fetchPreview() : null))
    return this.previewFetch
  }

  /** What the type's view shows. */
  handlePreview(): Promise<unknown> {
    if (this.isReleased()) return Promise.resolve(null)
    this.previewHandling ??= orNull(async () => {
      await loadExternalResources(classOf(this))
      return this._handlePreview()
    })
    return this.previewHandling
  }

  /** As `handlePreview`, but never the one to start it. */
  maybeHandlePreview(): Promise<unknown> {
    return this.previewHandling ?? Promise.resolve(null)
  }

  fetchThumb(): Promise<Thumb<Blob> | null> {
    this.thumbFetch ??= orNull(async () => (this.hasThumb() ? this._fetchThumb() : null))
    return this.thumbFetch
  }

  handleThumb(): Promise<unknown> {
    this.thumbHandling ??= orNull(() => this._handleThumb())
    return this.thumbHandling
  }

  /** The bytes of the file itself, whatever is previewed. */
  fetchOrigin(): Promise<Blob | null> {
    this.originFetch ??= orNull(() => this._fetchOrigin())
    return this.originFetch
  }

  handleOrigin(): Promise<unknown> {
    this.originHandling ??= orNull(() => this._handleOrigin())
    return this.originHandling
  }

  hasOriginHandled(): boolean {
    return this.originHandling !== null
  }

  maybeHandleOrigin(): Promise<unknown> {
    return this.originHandling ?? Promise.resolve(null)
  }

  /** Prepares the preview before the item is shown. */
  preload(): Promise<void> {
    this.preloading ??= orNull(() => this._preload()).then(() => undefined)
    return this.preloading
  }

  /** The file's bytes if the preview holds them by now. */
  async retrieveCachedContent(): Promise<Blob | null> {
    if (this.hasCustomPreview()) return null
    const tooLate = new Promise<null>(resolve => setTimeout(resolve, cachedContentWait, null))
    return Promise.race([this.fetchPreview(), tooLate])
  }

  protected async _fetchPreview(): Promise<Blob | null> {
    return this.fetchItemUrl(await this.requestPreview())
  }

  protected async _handlePreview(): Promise<unknown> {
    return null
  }

  protected async _fetchThumb(): Promise<Thumb<Blob> | null> {
    const thumb = await this.requestThumb()
    const item = thumb && (await this.fetchItemUrl(thumb.item))
    return item && { item, dimension: thumb.dimension }
  }

  protected async _handleThumb(): Promise<unknown> {
    return null
  }

  protected async _fetchOrigin(): Promise<Blob | null> {
    return this.fetchItemUrl(await this.requestOrigin())
  }

  protected async _handleOrigin(): Promise<unknown> {
    return null
  }

  protected async _preload(): Promise<void> {
    await Promise.all([this.fetchPreview(), this.handlePreview()])
  }

  /** The body of an OK response; null for everything else. */
  async fetch(url: string, options: RequestInit = {}): Promise<Blob | null> {
    if (!url) return null
    try {
      const response = await fetch(url, { ...options, cache: options.cache ?? 'no-cache' })
      return response.ok ? await response.blob() : null
    } catch {
      return null
    }
  }

  /** The content behind an answer. That the host "has done it" is no content. */
  async fetchItemUrl(answer: HandledAnswer | null): Promise<Blob | null> {
    if (answer === true) return null
    if (!isUrlRequest(answer)) return answer
    const [url, options] = answer
    return this.fetch(url, { signal: this.contentFetches.signal, ...options })
  }

  // Actions

  /** Runs one operation per action at a time; a second call shares the running one. */
  reserveAction<Result>(name: string, start: () => Promise<Result>): Promise<Result> {
    return reserveAction(this, name, start)
  }

  isPrintable(): boolean {
    return this.isPreviewable() && this.getPrintRequester() !== false
  }

  /** What there is to print: the handled preview, unless the host gives something of its own. */
  async handlePrint(): Promise<unknown> {
    if (!this.isPrintable()) return null
    if (!this.hasCustomPrint()) return this.handlePreview()
    return orNull(async () => this._handlePrintRequester(await this.requestPrint()))
  }

  protected async _handlePrintRequester(_answer: HandledAnswer | null): Promise<unknown> {
    return null
  }

  isDownloadable(): boolean {
    return this.getDownloadRequester() !== false
  }

  download(): Promise<boolean> {
    return this.act(ViewerAction.DOWNLOAD, () => this._download())
  }

  protected async _download(): Promise<boolean> {
    if (!this.isDownloadable()) return false
    const content = this.hasCustomDownload() ? null : await this.retrieveCachedContent()
    return content ? this.downloadAs(content) : this.downloadRequester()
  }

  async downloadRequester(): Promise<boolean> {
    const answer = await this.requestDownload()
    return answer === null || answer === true ? answer === true : this.downloadAs(sourceOf(answer))
  }

  /** Saves a Blob, or what a URL leads to, under the file's name. */
  async downloadAs(content: Blob | string): Promise<boolean> {
    return saveFile(content, this.getFileName())
  }

  isTabOpenable(): boolean {
    return this.getOpenTabRequester() !== false
  }

  openTab(): Promise<boolean> {
    return this.act(ViewerAction.OPEN_TAB, () => this._openTab())
  }

  protected async _openTab(): Promise<boolean> {
    if (!this.isTabOpenable()) return false
    const content = this.hasCustomOpenTab() ? null : await this.retrieveCachedContent()
    return content ? (await this.openTabWith(content)) !== null : this.openTabRequester()
  }

  async openTabRequester(): Promise<boolean> {
    const answer = await this.requestOpenTab()
    if (answer === null || answer === true) return answer === true
    return (await this.openTabWith(sourceOf(answer))) !== null
  }

  async openTabWith(content: Blob | string): Promise<Window | null> {
    return openTab(content)
  }

  isShareable(): boolean {
    return Boolean(this.getShareRequester())
  }

  share(): Promise<boolean> {
    return this.act(ViewerAction.SHARE, () => this._share())
  }

  protected async _share(): Promise<boolean> {
    return this.isShareable() && Boolean(await this.requestShare())
  }

  isEditable(): boolean {
    return Boolean(this.getEditRequester())
  }

  edit(): Promise<boolean> {
    return this.act(ViewerAction.EDIT, () => this._edit())
  }

  protected async _edit(): Promise<boolean> {
    return this.isEditable() && Boolean(await this.requestEdit())
  }

  isCustomActionable(name: string): boolean {
    return Boolean(this.getCustomActionRequester(name))
  }

  execCustomAction(name: string): Promise<boolean> {
    return this.act(name, () => this._execCustomAction(name))
  }

  protected async _execCustomAction(name: string): Promise<boolean> {
    return this.isCustomActionable(name) && Boolean(await this.requestCustomAction(name))
  }

  isExternalOpenable(): boolean {
    return this.getExternalOpener().length > 0
  }

  openExternal(opener: ExternalOpener): Promise<boolean> {
    return this.act(ViewerAction.OPEN_EXTERNAL, () => this._openExternal(opener))
  }

  protected async _openExternal(opener: ExternalOpener): Promise<boolean> {
    return Boolean(await this.requestExternal(opener))
  }

  // Info

  /** Records for the detailed-info panel: some to show soon, and fuller ones if there are any. */
  handleInfo(): ItemInfo {
    if (this.info) return this.info
    const info = this._handleInfo()
    this.info = info
    info.detail.then(tabs => {
      if (tabs) this.info = { basic: Promise.resolve(tabs), detail: Promise.resolve(null) }
    })
    return info
  }

  protected _handleInfo(): ItemInfo {
    // Started first and resolved in one step less, so a list given at once always wins the race.
    const basicAnswer = Promise.resolve(this.requestBasicInfo()).then(
      tabs => tabs ?? [],
      () => [],
    )
    const detailAnswer = this.requestDetailInfo()
    const basic = Promise.race([basicAnswer, detailAnswer]).then(first => first ?? basicAnswer)
    const detail = Promise.all([basic, detailAnswer]).then(([shown, full]) =>
      full === shown ? null : full,
    )
    return { basic, detail }
  }

  private act(name: string, start: () => Promise<boolean>): Promise<boolean> {
    return this.reserveAction(name, async () => {
      try {
        return await start()
      } catch {
        return false
      }
    })
  }
}

function classOf(item: BaseItem): ItemClass {
  return item.constructor as typeof BaseItem
}

/** The URL or the Blob of an answer; fetch options play no part outside `fetch`. */
function sourceOf(answer: UrlRequest | Blob): string | Blob {
  return isUrlRequest(answer) ? answer[0] : answer
}
