/** Why a file has no preview. Hosts receive the value when they are asked for advice. */
export const FailureReason = {
  UNKNOWN: 'unknown',
  NO_PRIVILEGE: 'noPrivilege',
  LARGE_FILE: 'largeFile',
  TYPE_NOT_SUPPORT: 'typeNotSupport',
} as const

export type FailureReason = (typeof FailureReason)[keyof typeof FailureReason]

/**
 * Standard advice that a host names by number instead of writing a text. Those with KCP in
 * their names are about codecs for pictures. All but the last show the same text, on pictures
 * that can't be drawn (`OMFallbackMessage`).
 */
export const FallbackAdvice = {
  INSTALL_KCP: 0,
  UPDATE_KCP_CODEC: 1,
  BUY_KCP_LICENSE: 2,
  ADMIN_INSTALL_KCP: 3,
  ADMIN_UPDATE_KCP_CODEC: 4,
  ADMIN_BUY_KCP_LICENSE: 5,
  IMG_CODEC_COMMON_ADVICE: 6,
  FILE_IN_COLD_TIER: 7,
} as const

export type FallbackAdvice = (typeof FallbackAdvice)[keyof typeof FallbackAdvice]

export interface AdviceMessage {
  /** a text, which may carry links, or the number of a standard advice */
  readonly content: string | FallbackAdvice
  /** called with the link's `link-id` */
  readonly clickLink?: (linkId: string | null) => void
}

export interface AdviceButton {
  readonly display: string
  readonly fn: () => void
}

export interface AdviceRecord {
  /** replaces the standard title */
  readonly title?: string
  /** below the buttons */
  readonly message?: AdviceMessage
  /** below the file-type icon */
  readonly centerMessage?: AdviceMessage
  readonly action?: readonly AdviceButton[]
}

/** What the fallback panel shows beside the reason. A text stands for a message below the buttons. */
export type FailureAdvice = string | FallbackAdvice | AdviceRecord
