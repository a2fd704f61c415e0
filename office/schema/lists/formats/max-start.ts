/**
 * The highest number that a list may begin with, far above any that people use. Page numbers beyond it are written as
 * decimals: in some formats they would become very long.
 */
export const maxStart = 9999
