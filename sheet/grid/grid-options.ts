import type { ZoomLimit } from './grid-zoom.ts'

/** How marked places look. */
export interface HighlightLook {
  readonly color: string
  readonly class: string
}

/** What a host sets. Plugins read what concerns them. */
export interface GridOptions {
  readonly zoom?: Partial<ZoomLimit>
  /** `media` is for marked pictures and charts, `default` for all else. */
  readonly highlight?: { readonly default?: HighlightLook; readonly media?: HighlightLook }
}
