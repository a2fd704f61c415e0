/**
 * Limits a share to 0 to 1: 1.2 becomes 1, -0.5 becomes 0.
 */
export const clampShare = (share: number) => Math.min(1, Math.max(0, share))
