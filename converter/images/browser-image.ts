/** A file that every browser can show. */
export interface BrowserImage {
  readonly bytes: Uint8Array
  /** its media type */
  readonly type: string
}

export function toBlob({ bytes, type }: BrowserImage): Blob {
  return new Blob([bytes as Uint8Array<ArrayBuffer>], { type })
}

export async function fromBlob(blob: Blob): Promise<BrowserImage> {
  return { bytes: new Uint8Array(await blob.arrayBuffer()), type: blob.type }
}
