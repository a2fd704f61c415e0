import type { FailureAdvice, FailureReason } from './failure.ts'
import type { ItemType } from './item-type.ts'
import type { ActionStates } from './viewer-action.ts'

export type ItemId = string | number

export type Maybe<T> = T | null | undefined
export type MaybePromise<T> = T | Promise<T>

/** A URL to fetch, with the options for fetching it. */
export type UrlRequest = readonly [url: string, options?: RequestInit]

/** What a host may answer when it is asked for content. */
export type RequesterAnswer =
  | string
  | UrlRequest
  | Blob
  /** true: the host has done it itself; false: not permitted */
  | boolean

/** Where content comes from: the answer itself, or a function that is asked each time. */
export type Requester = RequesterAnswer | ((id: ItemId) => MaybePromise<Maybe<RequesterAnswer>>)

export interface ThumbAnswer {
  readonly item?: string | UrlRequest | Blob | null
  /** handed on with the thumbnail as it is */
  readonly dimension?: unknown
}

export type ThumbRequester = ThumbAnswer | ((id: ItemId) => MaybePromise<Maybe<ThumbAnswer>>)

/** Carries out an action for the viewer. An answer that counts as true means: done. */
export type ActionRequester = boolean | ((id: ItemId) => unknown)

/** One way to open a file with another application. */
export interface ExternalOpener {
  readonly id: string
  /** its label; known openers have one of their own */
  readonly text?: string
}

export interface ExternalRequester {
  /** A plain text stands for an opener with that id. */
  readonly getOpener?: (id: ItemId) => readonly (string | ExternalOpener)[]
  readonly requester?: (id: ItemId, openerId: string, opener: ExternalOpener) => unknown
  /** whether the toolbar shows the first opener as a button of its own; true unless given */
  readonly enableToolbarCenterOpener?: boolean | null
}

/** A value with links in it. */
export interface InfoLinkValue {
  readonly text: string
  readonly clickLink?: (
    linkId: string | null,
    attributes?: Readonly<Record<string, string>>,
  ) => void
  readonly tooltip?: string
}

export interface InfoItem {
  /** a key of the "info" texts, or a ready text when `translated` */
  readonly name: string
  readonly value: string | InfoLinkValue
  /** lines shown before the value is cut; 2 unless given */
  readonly lineClamp?: number
  readonly translated?: boolean
}

/** One tab of the detailed-info panel. */
export interface InfoTab {
  /** a key of the "info" texts, or a ready text when `translated` */
  readonly title: string
  readonly translated?: boolean
  readonly items: readonly InfoItem[]
}

export type InfoRequester =
  | readonly InfoTab[]
  | Promise<Maybe<readonly InfoTab[]>>
  | ((id: ItemId) => MaybePromise<Maybe<readonly InfoTab[]>>)

/** A text written across the pages of a file. */
export interface Watermark {
  readonly text: string
  /** the family that the font of `fontUrl` is registered under */
  readonly fontName?: string
  readonly fontUrl?: string
}

/** Everything about a file that a template may set for a whole type. Null stands for "not given". */
export interface ItemTemplate {
  readonly actions?: ActionStates | null
  /** The file itself. When absent, `blob` and then `requestUrl` stand in; false forbids all of them. */
  readonly requestItem?: Requester | null
  readonly blob?: Blob | null
  readonly requestUrl?: string | null
  /** These four replace the file for one purpose; false forbids that purpose. */
  readonly requestPreview?: Requester | null
  readonly requestPrint?: Requester | null
  readonly requestDownload?: Requester | null
  readonly requestOpenTab?: Requester | null
  /** a small picture shown while the preview loads */
  readonly requestThumb?: ThumbRequester | null
  readonly requestShare?: ActionRequester | null
  readonly requestEdit?: ActionRequester | null
  /** the host's own toolbar actions by name */
  readonly requestCustomAction?: Readonly<Record<string, ActionRequester | null>> | null
  readonly requestExternal?: ExternalRequester | ActionRequester | null
  readonly requestFailureAdvice?:
    | ((id: ItemId, reason: FailureReason) => Maybe<FailureAdvice>)
    | null
  /** older form, asked only when `requestFailureAdvice` is not given at all */
  readonly requestFallbackAdvice?: ((id: ItemId) => Maybe<FailureAdvice>) | null
  readonly requestBasicInfo?: InfoRequester | null
  /** fuller records that replace the basic ones when they arrive */
  readonly requestDetailInfo?: InfoRequester | null
  /** These three forbid only when they are exactly false. */
  readonly copyable?: boolean | null
  readonly allowPreviewArchivedFiles?: boolean | null
  readonly allowDownloadArchivedFiles?: boolean | null
  /** ms that the item is kept after it was built; as long as the page when absent */
  readonly timeToLive?: number | null
  readonly watermark?: Watermark | null
  /** videos only: true shows the standard playback advice, a text shows that text */
  readonly videoSuggestionInfo?: boolean | string | null
  /** decides the type before the file name does */
  readonly itemType?: ItemType | (() => MaybePromise<Maybe<ItemType>>) | null
  /** PDF only: load the file whole */
  readonly disableRangeRequest?: boolean | null
}

/** The record of one file, as the host gives it. */
export interface ItemConfig extends ItemTemplate {
  readonly id: ItemId
  readonly name: string
  /** bytes */
  readonly size: number
  readonly found?: FoundContent | undefined
}

/** What a file with a wrong name has turned out to be. */
export interface FoundContent {
  /** the ending that the content calls for */
  readonly extension: string
  /** what is to be previewed, if it is here already */
  readonly content?: Blob
}
