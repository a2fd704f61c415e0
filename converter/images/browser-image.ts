/** A file that every browser can show. */
export interface BrowserImage {
  readonly bytes: Uint8Array
  /** its media type */
  readonly type: string
}
