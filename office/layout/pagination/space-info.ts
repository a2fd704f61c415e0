import type { PageBlockers } from './page-store.ts'

/** A free band of a page while it is being filled. */
export interface SpaceInfo {
  /** nothing stands on the page or floats over it */
  readonly page_empty: boolean
  /** nothing stands in the band */
  readonly subpage_empty: boolean
  /** px that are left */
  readonly space: number
  /** px that the next block stands below the last one, or below the top of the content; 0 once a block is in the band */
  readonly padding: number
}

/** The page's band with that index, as if nothing stood in it. Undefined behind the last one. */
export function emptyBand(
  { subpages, blockers }: PageBlockers,
  index: number,
): SpaceInfo | undefined {
  const band = subpages[index]
  if (!band) return undefined
  return {
    page_empty: blockers.length === 0,
    subpage_empty: true,
    space: band[1] - band[0],
    padding: band[0] - (subpages[index - 1]?.[1] ?? 0),
  }
}
