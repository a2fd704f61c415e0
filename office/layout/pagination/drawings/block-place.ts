/** Where a block is about to stand; px from the top of the page's content. */
export interface BlockPlace {
  readonly page: number
  readonly top: number
  /** where its drawings count from: a page's edge leaves out the space above its text, but moves no drawings */
  readonly drawingsTop: number
  /** The paper's edges: drawings may stand in the margins. A cell has none. */
  readonly paperTop: number
  readonly paperBottom: number
  readonly footerTop: number
  readonly textBottom: number
  /** Its drawings stand over columns that are full already. */
  readonly coversColumns?: boolean
}
