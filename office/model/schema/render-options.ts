import type { RenderTarget } from '../rendering/render-spec.ts'

/**
 * One record for a whole rendering, handed unchanged to every type. Types may read keys of their own
 * from it.
 */
export interface RenderOptions {
  /** set to "general" by the renderer where it is absent */
  target?: RenderTarget
  /** creates the elements; the page's own when absent */
  readonly document?: Document
  /** keeps the marks of comments and tracked changes on the clipboard */
  readonly preserveTrackings?: boolean
  readonly [key: string]: unknown
}
