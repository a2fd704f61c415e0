import { isDefined } from '#common/is-defined.ts'
import { own } from '#common/own.ts'
import { type FailureAdvice, FailureReason } from '../types/failure.ts'
import { extensionOfName } from '../types/file-types.ts'
import type {
  ActionRequester,
  ExternalOpener,
  ExternalRequester,
  FoundContent,
  ItemConfig,
  ItemId,
  ItemTemplate,
  Maybe,
  MaybePromise,
  Requester,
  RequesterAnswer,
} from '../types/item-config.ts'
import { ItemState } from '../types/item-state.ts'
import { ItemType } from '../types/item-type.ts'
import { customActionNames, ViewerAction } from '../types/viewer-action.ts'
import { callIfFunction } from './call-if-function.ts'
import { loadExternalResources, type ResourceUser } from './external-resources.ts'
import {
  deliverAnswer,
  fetchContent,
  type HandledAnswer,
  handleUrl,
  isUrlRequest,
} from './host-answer.ts'
import { type ItemInfo, requestInfo } from './item-info.ts'
import { openTab } from './open-tab.ts'
import { orNull } from './or-null.ts'
import { reserveAction } from './reservations.ts'
import { saveFile } from './save-file.ts'

/** Something the host gives, or a function of the item's id that gives it. */
type Asked<Answer> = Answer | ((id: ItemId) => Answer)

export interface Thumb<Item> {
  readonly item: Item
  readonly dimension: unknown
}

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
 * A file that the viewer shows: what the host's record says of it, its content, and the actions that
 * the host allows. Each content operation starts once and is shared by all who ask, until `destroy`.
 * Nothing here rejects: content that can't be had is null, an action that wasn't carried out is false.
 *
 * Types derive their items from this class and override the methods that begin with "_". What no
 * type changes stands in tables, as fields.
 */
export class BaseItem {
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

  constructor(protected readonly config: ItemConfig) {}

  // What the record says

  readonly getId = () => this.config.id
  readonly getFileName = () => this.config.name
  /** Lower case, without the dot; empty when the name has none. */
  readonly getFileExt = () => this.config.found?.extension ?? extensionOfName(this.config.name)
  /** bytes */
  readonly getFileSize = () => this.config.size
  readonly getActions = () => this.config.actions ?? null
  readonly getWatermark = () => this.config.watermark ?? null
  /** ms */
  readonly getTTL = () => this.config.timeToLive ?? null
  readonly getSuggestionInfo = () => this.config.videoSuggestionInfo ?? false
  readonly isCopyable = () => this.config.copyable !== false
  readonly allowPreviewArchivedFiles = () => this.config.allowPreviewArchivedFiles !== false
  readonly allowDownloadArchivedFiles = () => this.config.allowDownloadArchivedFiles !== false

  getDisplayName(): string {
    return this.getFileName()
  }

  // Whom the record names for each purpose: null is nobody, and false forbids

  /** Gives the file itself. */
  readonly getRequester = () =>
    this.config.requestItem ?? this.config.blob ?? this.config.requestUrl ?? null
  readonly getPreviewRequester = () => this.config.requestPreview ?? this.getRequester()
  readonly getPrintRequester = () => this.config.requestPrint ?? this.getRequester()
  readonly getDownloadRequester = () => this.config.requestDownload ?? this.getRequester()
  readonly getOpenTabRequester = () => this.config.requestOpenTab ?? this.getRequester()
  readonly getShareRequester = () => this.config.requestShare ?? null
  readonly getEditRequester = () => this.config.requestEdit ?? null
  readonly getExternalRequester = () => this.config.requestExternal ?? null
  readonly getBasicInfoRequester = () => this.config.requestBasicInfo ?? null
  readonly getDetailInfoRequester = () => this.config.requestDetailInfo ?? null

  readonly hasCustomPreview = () => isDefined(this.config.requestPreview)
  readonly hasCustomPrint = () => isDefined(this.config.requestPrint)
  readonly hasCustomDownload = () => isDefined(this.config.requestDownload)
  readonly hasCustomOpenTab = () => isDefined(this.config.requestOpenTab)
  readonly hasThumb = () => isDefined(this.config.requestThumb)

  getCustomActionRequester(name: string): ActionRequester | null {
    return own(this.config.requestCustomAction ?? {}, name) ?? null
  }

  getEnabledCustomActions(): string[] {
    const requesters = this.config.requestCustomAction ?? {}
    return customActionNames(requesters).filter(name => requesters[name] !== false)
  }

  getExternalOpener(): readonly (string | ExternalOpener)[] {
    const getOpener = this.#externalRecord()?.getOpener
    return (getOpener && callIfFunction(getOpener, this.getId())) ?? []
  }

  isExternalCenterOpenerShown(): boolean {
    return this.#externalRecord()?.enableToolbarCenterOpener ?? true
  }

  /** Null for a host that offers no openers. */
  #externalRecord(): ExternalRequester | null {
    const requester = this.getExternalRequester()
    return typeof requester === 'object' ? requester : null
  }

  getFailureAdviceRequester(): NonNullable<ItemTemplate['requestFailureAdvice']> | null {
    const { requestFailureAdvice, requestFallbackAdvice } = this.config
    // Null is an answer of its own here: no advice, whatever the older form says.
    if (requestFailureAdvice !== undefined) return requestFailureAdvice
    if (typeof requestFallbackAdvice !== 'function') return null
    return id => (this.isPreviewable() ? requestFallbackAdvice(id) : null)
  }

  // Asking the host, anew each time. Who fails has given no answer.

  readonly requestPreview = () =>
    this.requestUrlBy(this.config.found?.content ?? this.getPreviewRequester())
  readonly requestOrigin = () => this.requestUrlBy(this.getRequester())
  readonly requestPrint = () => this.requestUrlBy(this.getPrintRequester())
  readonly requestDownload = () => this.requestUrlActonBy(this.getDownloadRequester())
  readonly requestOpenTab = () => this.requestUrlActonBy(this.getOpenTabRequester())
  readonly requestShare = () => this.requestSucessBy(this.getShareRequester())
  readonly requestEdit = () => this.requestSucessBy(this.getEditRequester())
  readonly requestCustomAction = (name: string) =>
    this.requestSucessBy(this.getCustomActionRequester(name))
  readonly requestBasicInfo = () => this.requestBy(this.getBasicInfoRequester())
  readonly requestDetailInfo = () => this.requestAsyncBy(this.getDetailInfoRequester())

  async requestThumb(): Promise<Thumb<HandledAnswer> | null> {
    const answer = await this.requestAsyncBy(this.config.requestThumb ?? null)
    const item = this.handleUrl(answer?.item)
    return item && { item, dimension: answer?.dimension }
  }

  requestExternal(opener: ExternalOpener): Promise<unknown> {
    const requester = this.#externalRecord()?.requester
    if (!requester) return this.requestAsyncBy<unknown>(this.getExternalRequester())
    return this.requestAsyncBy<unknown>((id: ItemId) => requester(id, opener.id, opener))
  }

  /** The answer at once; it may be a promise. */
  requestBy<Answer>(requester: Asked<Answer> | false | null): Answer | null {
    if (requester === false) return null
    return callIfFunction<Answer | null, [ItemId]>(requester, this.getId())
  }

  requestAsyncBy<Answer>(
    requester: Asked<MaybePromise<Maybe<Answer>>> | false | null,
  ): Promise<Answer | null> {
    return orNull('Asking the host', () => this.requestBy(requester))
  }

  /** For content. */
  requestUrlBy(requester: Requester | null): Promise<HandledAnswer | null> {
    return orNull('Reading an address of the host', async () =>
      handleUrl(await this.requestAsyncBy<RequesterAnswer>(requester)),
    )
  }

  /** For downloads and new windows. */
  requestUrlActonBy(requester: Requester | null): Promise<HandledAnswer | null> {
    return this.requestUrlBy(requester)
  }

  /** For actions that the host carries out. */
  requestSucessBy(requester: ActionRequester | null): Promise<unknown> {
    return this.requestAsyncBy<unknown>(requester)
  }

  readonly handleUrl = handleUrl

  // Whether there can be a preview

  /** Why the file can't be previewed, or null when nothing is known against it. */
  getFailureReason(): FailureReason | null {
    return this.getPreviewRequester() === false ? FailureReason.NO_PRIVILEGE : null
  }

  isPreviewable(): boolean {
    return this.getFailureReason() === null
  }

  getFailureAdvice(reason: FailureReason): FailureAdvice | null {
    const requester = this.getFailureAdviceRequester()
    return (requester && callIfFunction(requester, this.getId(), reason)) ?? null
  }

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

  /** Releases the content. The next request starts anew. */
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
