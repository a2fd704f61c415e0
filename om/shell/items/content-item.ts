import type { FoundContent } from '../types/item-config.ts'
import { ItemState } from '../types/item-state.ts'
import { ItemType } from '../types/item-type.ts'
import { loadExternalResources, type ResourceUser } from './external-resources.ts'
import { fetchContent, type HandledAnswer, isUrlRequest } from './host-answer.ts'
import { orNull } from './or-null.ts'
import { RecordedItem, type Thumb } from './recorded-item.ts'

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
 * The content of a file that the viewer shows: its preview, its thumbnail and its bytes. Each operation starts once and is
 * shared by all who ask, until `destroy`. Content that can't be had is null: nothing here rejects.
 */
export class ContentItem extends RecordedItem {
  static readonly type: ItemType = ItemType.UNSUPPORT

  #state: ItemState = ItemState.IDLE
  /** The item cache has let the item go, so it may hold content only while it is shown. */
  #isDropped = false
  #content: ContentOperations = {}
  /** ends the fetches behind these */
  #contentFetches = new AbortController()
  #thumbFetch: Promise<Thumb<Blob> | null> | null = null
  #thumbHandling: Promise<unknown> | null = null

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
}

function classOf(item: ContentItem): ResourceUser {
  return item.constructor as typeof ContentItem
}
