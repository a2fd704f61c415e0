import { isDefined } from '#common/is-defined.ts'
import { own } from '#common/own.ts'
import { useConfigStore } from '../stores/config.ts'
import { type FailureAdvice, FailureReason } from '../types/failure.ts'
import { extensionOfName } from '../types/file-types.ts'
import type {
  ActionRequester,
  ExternalOpener,
  ExternalRequester,
  InfoRequester,
  InfoTab,
  ItemConfig,
  ItemId,
  Maybe,
  MaybePromise,
  Requester,
  RequesterAnswer,
  ThumbRequester,
  UrlRequest,
  Watermark,
} from '../types/item-config.ts'
import { type ActionStates, customActionNames } from '../types/viewer-action.ts'
import { callIfFunction } from './call-if-function.ts'
import { orNull } from './or-null.ts'

/** Something the host gives, or a function of the item's id that gives it. */
type Asked<Answer> = Answer | ((id: ItemId) => Answer)

/** An answer with its URL adapted. True: the host has done what was asked. */
export type HandledAnswer = UrlRequest | Blob | true

export interface Thumb<Item> {
  readonly item: Item
  readonly dimension: unknown
}

/**
 * The record of a file and the questions that it lets the viewer put to the host. Requesters are
 * asked anew each time, false forbids, and a requester that fails counts as one without an answer.
 */
export class ItemRequesters {
  private readonly extension: string

  constructor(protected readonly config: ItemConfig) {
    this.extension = extensionOfName(config.name)
  }

  // The record

  getId(): ItemId {
    return this.config.id
  }

  getFileName(): string {
    return this.config.name
  }

  /** Lower case, without the dot; empty when the name has none. */
  getFileExt(): string {
    return this.extension
  }

  getDisplayName(): string {
    return this.getFileName()
  }

  /** bytes */
  getFileSize(): number {
    return this.config.size
  }

  getActions(): ActionStates | null {
    return this.config.actions ?? null
  }

  getWatermark(): Watermark | null {
    return this.config.watermark ?? null
  }

  /** ms */
  getTTL(): number | null {
    return this.config.timeToLive ?? null
  }

  getSuggestionInfo(): boolean | string {
    return this.config.videoSuggestionInfo ?? false
  }

  isCopyable(): boolean {
    return this.config.copyable !== false
  }

  allowPreviewArchivedFiles(): boolean {
    return this.config.allowPreviewArchivedFiles !== false
  }

  allowDownloadArchivedFiles(): boolean {
    return this.config.allowDownloadArchivedFiles !== false
  }

  // Who is asked for what

  /** Gives the file itself. */
  getRequester(): Requester | null {
    return this.config.requestItem ?? this.config.blob ?? this.config.requestUrl ?? null
  }

  hasCustomPreview(): boolean {
    return isDefined(this.config.requestPreview)
  }

  hasCustomPrint(): boolean {
    return isDefined(this.config.requestPrint)
  }

  hasCustomDownload(): boolean {
    return isDefined(this.config.requestDownload)
  }

  hasCustomOpenTab(): boolean {
    return isDefined(this.config.requestOpenTab)
  }

  hasThumb(): boolean {
    return isDefined(this.config.requestThumb)
  }

  getPreviewRequester(): Requester | null {
    return this.config.requestPreview ?? this.getRequester()
  }

  getPrintRequester(): Requester | null {
    return this.config.requestPrint ?? this.getRequester()
  }

  getDownloadRequester(): Requester | null {
    return this.config.requestDownload ?? this.getRequester()
  }

  getOpenTabRequester(): Requester | null {
    return this.config.requestOpenTab ?? this.getRequester()
  }

  getThumbRequester(): ThumbRequester | null {
    return this.config.requestThumb ?? null
  }

  getShareRequester(): ActionRequester | null {
    return this.config.requestShare ?? null
  }

  getEditRequester(): ActionRequester | null {
    return this.config.requestEdit ?? null
  }

  getCustomActionRequester(name: string): ActionRequester | null {
    return own(this.config.requestCustomAction ?? {}, name) ?? null
  }

  getEnabledCustomActions(): string[] {
    const requesters = this.config.requestCustomAction ?? {}
    return customActionNames(requesters).filter(name => requesters[name] !== false)
  }

  getExternalRequester(): ExternalRequester | ActionRequester | null {
    return this.config.requestExternal ?? null
  }

  getExternalOpener(): readonly (string | ExternalOpener)[] {
    const getOpener = this.externalRecord()?.getOpener
    return (getOpener && callIfFunction(getOpener, this.getId())) ?? []
  }

  isExternalCenterOpenerShown(): boolean {
    return this.externalRecord()?.enableToolbarCenterOpener ?? true
  }

  getBasicInfoRequester(): InfoRequester | null {
    return this.config.requestBasicInfo ?? null
  }

  getDetailInfoRequester(): InfoRequester | null {
    return this.config.requestDetailInfo ?? null
  }

  getFailureAdviceRequester():
    | ((id: ItemId, reason: FailureReason) => Maybe<FailureAdvice>)
    | null {
    const { requestFailureAdvice, requestFallbackAdvice } = this.config
    // Null is an answer of its own here: no advice, whatever the older form says.
    if (requestFailureAdvice !== undefined) return requestFailureAdvice
    if (typeof requestFallbackAdvice !== 'function') return null
    return id => (this.isPreviewable() ? requestFallbackAdvice(id) : null)
  }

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

  // Asking

  requestPreview(): Promise<HandledAnswer | null> {
    return this.requestUrlBy(this.getPreviewRequester())
  }

  requestOrigin(): Promise<HandledAnswer | null> {
    return this.requestUrlBy(this.getRequester())
  }

  requestPrint(): Promise<HandledAnswer | null> {
    return this.requestUrlBy(this.getPrintRequester())
  }

  requestDownload(): Promise<HandledAnswer | null> {
    return this.requestUrlActonBy(this.getDownloadRequester())
  }

  requestOpenTab(): Promise<HandledAnswer | null> {
    return this.requestUrlActonBy(this.getOpenTabRequester())
  }

  requestShare(): Promise<unknown> {
    return this.requestSucessBy(this.getShareRequester())
  }

  requestEdit(): Promise<unknown> {
    return this.requestSucessBy(this.getEditRequester())
  }

  requestCustomAction(name: string): Promise<unknown> {
    return this.requestSucessBy(this.getCustomActionRequester(name))
  }

  async requestThumb(): Promise<Thumb<HandledAnswer> | null> {
    const answer = await this.requestAsyncBy(this.getThumbRequester())
    const item = this.handleUrl(answer?.item)
    return item && { item, dimension: answer?.dimension }
  }

  requestExternal(opener: ExternalOpener): Promise<unknown> {
    const requester = this.externalRecord()?.requester
    if (!requester) return this.requestAsyncBy<unknown>(this.getExternalRequester())
    return this.requestAsyncBy<unknown>((id: ItemId) => requester(id, opener.id, opener))
  }

  requestBasicInfo(): MaybePromise<Maybe<readonly InfoTab[]>> {
    return this.requestBy(this.getBasicInfoRequester())
  }

  requestDetailInfo(): Promise<readonly InfoTab[] | null> {
    return this.requestAsyncBy(this.getDetailInfoRequester())
  }

  /** The answer at once; it may be a promise. */
  requestBy<Answer>(requester: Asked<Answer> | false | null): Answer | null {
    return requester === false
      ? null
      : callIfFunction<Answer | null, [ItemId]>(requester, this.getId())
  }

  requestAsyncBy<Answer>(
    requester: Asked<MaybePromise<Maybe<Answer>>> | false | null,
  ): Promise<Answer | null> {
    return orNull(() => this.requestBy(requester))
  }

  /** For content. */
  requestUrlBy(requester: Requester | null): Promise<HandledAnswer | null> {
    return orNull(async () => this.handleUrl(await this.requestAsyncBy<RequesterAnswer>(requester)))
  }

  /** For downloads and new windows. */
  requestUrlActonBy(requester: Requester | null): Promise<HandledAnswer | null> {
    return this.requestUrlBy(requester)
  }

  /** For actions that the host carries out. */
  requestSucessBy(requester: ActionRequester | null): Promise<unknown> {
    return this.requestAsyncBy<unknown>(requester)
  }

  /** Every URL of the host passes through its URL adapter before it is used. */
  handleUrl(answer: Maybe<RequesterAnswer>): HandledAnswer | null {
    // An empty address is none either: it would lead to the viewer's own page.
    if (!answer) return null
    const { urlAdapter } = useConfigStore()
    if (typeof answer === 'string') return [urlAdapter(answer)]
    return isUrlRequest(answer) ? [urlAdapter(answer[0]), answer[1]] : answer
  }

  private externalRecord(): ExternalRequester | null {
    const requester = this.getExternalRequester()
    return typeof requester === 'object' ? requester : null
  }
}

export function isUrlRequest(answer: unknown): answer is UrlRequest {
  return Array.isArray(answer)
}
