import { isDefined } from '#common/is-defined.ts'
import { own } from '#common/own.ts'
import { type FailureAdvice, FailureReason } from '../types/failure.ts'
import { extensionOfName } from '../types/file-types.ts'
import type {
  ActionRequester,
  ExternalOpener,
  ExternalRequester,
  ItemConfig,
  ItemId,
  ItemTemplate,
  Maybe,
  MaybePromise,
  Requester,
  RequesterAnswer,
} from '../types/item-config.ts'
import { customActionNames } from '../types/viewer-action.ts'
import { callIfFunction } from './call-if-function.ts'
import { type HandledAnswer, handleUrl } from './host-answer.ts'
import { orNull } from './or-null.ts'

/** Something the host gives, or a function of the item's id that gives it. */
type Asked<Answer> = Answer | ((id: ItemId) => Answer)

export interface Thumb<Item> {
  readonly item: Item
  readonly dimension: unknown
}

/**
 * What the host's record says of a file, and requests to those whom it names. A request that fails gives null, except
 * by `requestBy`, which hands the host's answer on as it is.
 *
 * As in `BaseItem`, functions that no type overrides are written as fields.
 */
export class RecordedItem {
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

  // Asking the host, anew each time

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

  // Apps know the next two by these spellings.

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
}
