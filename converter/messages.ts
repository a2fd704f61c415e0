import type { OfficeKind } from '#common/files/office-endings.ts'
import type { OfficeWorkerApi } from './api.ts'

/** A call of the page into the worker. */
export interface OfficeRequest {
  readonly id: number
  readonly call: keyof OfficeWorkerApi
  readonly args: readonly unknown[]
}

/** The answers may come in another order than the requests. */
export interface OfficeResponse {
  readonly id: number
  readonly answer?: unknown
  /** the message of what went wrong */
  readonly error?: string
}

/** What can be shown of a file before the answer is there. */
export interface OfficeTop {
  readonly id: number
  readonly top: Blob
  readonly kind: OfficeKind
  readonly storage?: string | undefined
  readonly pictures?: ReadonlyMap<string, Blob> | undefined
}

/** While calls wait, the worker says every few seconds that it hasn't hung. */
export type OfficeMessage = OfficeResponse | OfficeTop | 'working'
