/** What the worker answers to a parse. `storage` names the file's images; a CSV file has none. */
export interface OfficeParseResult {
  readonly storage?: string
  /** JSON text in UTF-8, so that it crosses over without being copied */
  readonly payload: Uint8Array<ArrayBuffer>
}

/**
 * The calls that the page makes into the converter's worker. None of them rejects for a bad file:
 * the reason is logged in the worker, and the answer says that there is nothing.
 */
export interface OfficeWorkerApi {
  writeFile(path: string, bytes: Uint8Array): Promise<void>
  unlinkFile(path: string): Promise<void>
  /** Reads the file at `path` and deletes it. */
  parse(extension: string, path: string, password: string): Promise<OfficeParseResult | null>
  /** True when the file opens with the password; "" stands for none. */
  checkEncrypt(extension: string, path: string, password: string): Promise<boolean>
  /** A data URL, or nothing for a name without a picture. */
  getImageURL(storage: string, name: string): Promise<string | undefined>
  /** The same picture as a file, which crosses over without being copied. It isn't kept here. */
  getImage(storage: string, name: string): Promise<Blob | undefined>
  cleanImages(storage: string): Promise<void>
}
