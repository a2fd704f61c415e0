import type { ExternalOpener, FoundContent } from '../types/item-config.ts'
import { ItemState } from '../types/item-state.ts'
import { ItemType } from '../types/item-type.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import { loadExternalResources, type ResourceUser } from './external-resources.ts'
import { deliverAnswer, fetchContent, type HandledAnswer, isUrlRequest } from './host-answer.ts'
import { type ItemInfo, requestInfo } from './item-info.ts'
import { openTab } from './open-tab.ts'
import { orNull } from './or-null.ts'
import { RecordedItem, type Thumb } from './recorded-item.ts'
import { reserveAction } from './reservations.ts'
import { saveFile } from './save-file.ts'

/** The operations on a file's content, each from its start on. */
interface ContentOperations {
  previewFetch?: Promise<Blob | null>
  previewHandling?: Promise<unknown>
  originFetch?: Promise<Blob | null>
  originHandling?: Promise<unknown>
  preloading?: Promise<void>
}

/** How long a download waits for bytes that the preview may already hold, in ms. */
const cachedContentWait = 1

/**
 * A file that the viewer shows: its content, and the actions that the host allows. Each content operation
 * starts once and is shared by all who ask, until `destroy`. Nothing here rejects: content that can't be had
 * is null, an action that wasn't carried out is false.
 *
 * Types derive their items from this class and override the methods that begin with "_". Functions that no type
 * overrides are written as fields.
 */
export class BaseItem extends RecordedItem {
  static readonly type: ItemType = ItemType.UNSUPPORT

  #state: ItemState = ItemState.IDLE
  /** The item cache has let the item go, so it may hold content only while it is shown. */
  #isDropped = false
  #content: ContentOperations = {}
  /** ends the fetches behind these */
  #contentFetches = new AbortController()
  #thumbFetch: Promise<Thumb<Blob> | null> | null = null
  #thumbHandling: Promise<unknown> | null = null
  #info: ItemInfo | null = null

  /** Set once the content has turned out to be something else than the name says. */
  found: FoundContent | undefined

  // Its life

  getType(): ItemType {
    return classOf(this).type
  }

  getState(): ItemState {
    return this.#state
  }

  /** Only the view handler moves an item, along the allowed transitions. */
  setState(state: ItemState): void {
    this.#state = state
    if (this.#isReleased()) this.destroy()
  }

  /** Releases the content. The next request starts anew. The thumbnail stays, which is small. */
  destroy(): void {
    this.#content = {}
    // A browser has few connections per site: one left open holds up the files that come after.
    this.#contentFetches.abort()
    this.#contentFetches = new AbortController()
  }

  /** Destroys the item now or, while it is shown, once it becomes idle. */
  safeDestroy(): void {
    this.#isDropped = true
    if (this.#isReleased()) this.destroy()
  }

  /** Such an item starts no preview: somebody who asks late would bring back a closed file. */
  #isReleased(): boolean {
    return this.#isDropped && this.#state === ItemState.IDLE
  }

  // Content

  /** The bytes to preview. */
  fetchPreview(): Promise<Blob | null> {
    if (this.#isReleased()) return Promise.resolve(null)
    this.#content.previewFetch ??= orNull('Fetching the preview', () =>
      this.isPreviewable() ? this._fetchPreview() : null,
    )
    return this.#content.previewFetch
  }

  /** What the type's view shows. */
  handlePreview(): Promise<unknown> {
    if (this.#isReleased()) return Promise.resolve(null)
    this.#content.previewHandling ??= orNull('Reading the preview', async () => {
      await loadExternalResources(classOf(this))
      return this._handlePreview()
    })
    return this.#content.previewHandling
  }

  fetchThumb(): Promise<Thumb<Blob> | null> {
    this.#thumbFetch ??= orNull('Fetching the thumbnail', () =>
      this.hasThumb() ? this._fetchThumb() : null,
    )
    return this.#thumbFetch
  }

  handleThumb(): Promise<unknown> {
    this.#thumbHandling ??= orNull('Reading the thumbnail', () => this._handleThumb())
    return this.#thumbHandling
  }

  /** The bytes of the file itself, whatever is previewed. */
  fetchOrigin(): Promise<Blob | null> {
    this.#content.originFetch ??= orNull('Fetching the file', () => this._fetchOrigin())
    return this.#content.originFetch
  }

  handleOrigin(): Promise<unknown> {
    this.#content.originHandling ??= orNull('Reading the file', () => this._handleOrigin())
    return this.#content.originHandling
  }

  /** Prepares the preview before the item is shown. */
  preload(): Promise<void> {
    this.#content.preloading ??= orNull('Preloading the file', () => this._preload()).then(
      () => undefined,
    )
    return this.#content.preloading
  }

  // What has been started, without starting it
  readonly maybeHandlePreview = () => this.#content.previewHandling ?? Promise.resolve(null)
  readonly maybeHandleOrigin = () => this.#content.originHandling ?? Promise.resolve(null)
  readonly hasOriginHandled = () => this.#content.originHandling !== undefined

  /**
   * The file's bytes if the preview has them already, else null. Where nobody has asked for the preview yet, its fetch
   * starts here, and goes on.
   */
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

  fetch(url: string, options: RequestInit = {}): Promise<Blob | null> {
    return fetchContent(url, options)
  }

  /** The content behind an answer. That the host "has done it" is no content. */
  async fetchItemUrl(answer: HandledAnswer | null): Promise<Blob | null> {
    if (answer === true) return null
    if (!isUrlRequest(answer)) return answer
    const [url, options] = answer
    return this.fetch(url, { signal: this.#contentFetches.signal, ...options })
  }

  // Actions. One operation per action runs at a time, and a second call shares it.

  // The viewer prints, downloads and opens tabs by itself, unless the host forbids it by false. All else only the host
  // can do.
  readonly isPrintable = () => this.isPreviewable() && this.getPrintRequester() !== false
  readonly isDownloadable = () => this.getDownloadRequester() !== false
  readonly isTabOpenable = () => this.getOpenTabRequester() !== false
  readonly isShareable = () => Boolean(this.getShareRequester())
  readonly isEditable = () => Boolean(this.getEditRequester())
  readonly isCustomActionable = (name: string) => Boolean(this.getCustomActionRequester(name))
  readonly isExternalOpenable = () => this.getExternalOpener().length > 0

  readonly download = () => this.#act(ViewerAction.DOWNLOAD, () => this._download())
  readonly openTab = () => this.#act(ViewerAction.OPEN_TAB, () => this._openTab())
  readonly share = () => this.#act(ViewerAction.SHARE, () => this._share())
  readonly edit = () => this.#act(ViewerAction.EDIT, () => this._edit())
  readonly execCustomAction = (name: string) => this.#act(name, () => this._execCustomAction(name))
  readonly openExternal = (opener: ExternalOpener) =>
    this.#act(ViewerAction.OPEN_EXTERNAL, () => this._openExternal(opener))

  reserveAction<Result>(name: string, start: () => Promise<Result>): Promise<Result> {
    return reserveAction(this, name, start)
  }

  #act(name: string, start: () => Promise<boolean>): Promise<boolean> {
    return this.reserveAction(
      name,
      async () => (await orNull(`The action "${name}"`, start)) ?? false,
    )
  }

  /** What there is to print: the handled preview, unless the host gives something of its own. */
  async handlePrint(): Promise<unknown> {
    if (!this.isPrintable()) return null
    if (!this.hasCustomPrint()) return this.handlePreview()
    return orNull('Preparing the file for the printer', async () =>
      this._handlePrintRequester(await this.requestPrint()),
    )
  }

  protected async _handlePrintRequester(_answer: HandledAnswer | null): Promise<unknown> {
    return null
  }

  protected async _download(): Promise<boolean> {
    if (!this.isDownloadable()) return false
    const content = this.hasCustomDownload() ? null : await this.retrieveCachedContent()
    return content ? this.downloadAs(content) : this.downloadRequester()
  }

  async downloadRequester(): Promise<boolean> {
    return deliverAnswer(await this.requestDownload(), content => this.downloadAs(content))
  }

  /** Saves a Blob, or what a URL leads to, under the file's name. */
  async downloadAs(content: Blob | string): Promise<boolean> {
    return saveFile(content, this.getFileName())
  }

  protected async _openTab(): Promise<boolean> {
    if (!this.isTabOpenable()) return false
    const content = this.hasCustomOpenTab() ? null : await this.retrieveCachedContent()
    return content ? (await this.openTabWith(content)) !== null : this.openTabRequester()
  }

  async openTabRequester(): Promise<boolean> {
    return deliverAnswer(
      await this.requestOpenTab(),
      async content => (await this.openTabWith(content)) !== null,
    )
  }

  async openTabWith(content: Blob | string): Promise<Window | null> {
    return openTab(content)
  }

  protected async _share(): Promise<boolean> {
    return this.isShareable() && Boolean(await this.requestShare())
  }

  protected async _edit(): Promise<boolean> {
    return this.isEditable() && Boolean(await this.requestEdit())
  }

  protected async _execCustomAction(name: string): Promise<boolean> {
    return this.isCustomActionable(name) && Boolean(await this.requestCustomAction(name))
  }

  protected async _openExternal(opener: ExternalOpener): Promise<boolean> {
    return Boolean(await this.requestExternal(opener))
  }

  // Info

  /** From the second call on the fuller records, once they are there. */
  handleInfo(): ItemInfo {
    if (this.#info) return this.#info
    const info = this._handleInfo()
    this.#info = info
    info.detail.then(tabs => {
      if (tabs) this.#info = { basic: Promise.resolve(tabs), detail: Promise.resolve(null) }
    })
    return info
  }

  protected _handleInfo(): ItemInfo {
    return requestInfo(this)
  }
}

function classOf(item: BaseItem): ResourceUser {
  return item.constructor as typeof BaseItem
}
