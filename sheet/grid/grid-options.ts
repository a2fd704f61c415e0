/** How marked places look. */
export interface HighlightLook {
  readonly color: string
  readonly class: string
}

/** What a host sets. Plugins read what concerns them. */
export interface GridOptions {
  readonly zoom?: { readonly min?: number; readonly max?: number }
  /** `media` is for marked pictures and charts, `default` for all else. */
  readonly highlight?: { readonly default?: HighlightLook; readonly media?: HighlightLook }
}
