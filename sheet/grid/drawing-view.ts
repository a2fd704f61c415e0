/** A picture or chart that stands over the grid. */
export interface DrawingView {
  readonly id: string
}
