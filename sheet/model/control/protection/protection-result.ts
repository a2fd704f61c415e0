/** How a change meets the rules. Of several answers the highest counts. */
export const ProtectionResult = {
  NOTHING: 0,
  /** The user must confirm. */
  WARNING: 1,
  REJECT: 2,
} as const
export type ProtectionResult = (typeof ProtectionResult)[keyof typeof ProtectionResult]
