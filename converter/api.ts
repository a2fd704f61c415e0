import type { OfficeKind } from '#common/files/office-endings.ts'

/** What the worker answers to a parse. */
export interface OfficeParseResult {
  /** names the file's images; plain tables have none */
  readonly storage?: string
  /** Told by the content: the file's own name may lie. */
  readonly kind: OfficeKind
  /** JSON text, which crosses over without being copied */
  readonly payload: Blob
}

/**
 * Gets the part of a file that can be shown already, as JSON text like that of the whole (`OfficeParseResult`).
 *
 * Its pictures come in one of two ways. The worker reads a text document in one go and answers no calls meanwhile, so
 * the first pictures are in the JSON itself. For other files, the page asks for them by `storage` while the worker reads
 * on; a deck also hands over those that are ready at once, as `pictures` by name.
 */
export type ShowTop = (
  top: Blob,
  kind: OfficeKind,
  storage?: string,
  pictures?: ReadonlyMap<string, Blob>,
) => void

/** The places of the pages that somebody looks at, from 0. */
export interface PagesInView {
  readonly first: number
  readonly last: number
}

/**
 * The calls that the page makes into the converter's worker. None of them rejects for a bad file:
 * the reason is logged in the worker, and the answer says that there is nothing.
 */
export interface OfficeWorkerApi {
  /** Loads what reads files of that ending; "" stands for what all of them need, while there is no file yet. */
  prepare(extension: string): Promise<void>
  /**
   * Reads a small file of ours while nobody waits, and gives what the page can draw of it, as `parse` does: code that has
   * run before is faster with the first file that somebody opens.
   */
  rehearse(kind: OfficeKind): Promise<Blob | null>
  /** No two files ever have the same path. */
  writeFile(path: string, bytes: Uint8Array): Promise<void>
  /**
   * Fetches the file to `path`; calls about it wait until it is there. Gives it to the page too, or null for
   * one that can't be had.
   */
  fetchFile(path: string, url: string, cache: RequestCache): Promise<Blob | null>
  unlinkFile(path: string): Promise<void>
  /**
   * Reads the file at `path` and deletes it; one that the password doesn't open stays. Of a large workbook, a
   * long text or deck `showTop` gets the top first. While a deck is read, `showTop` is also called whenever the slides are
   * there that `readNext` has asked for: with the whole deck so far, in which "unchanged" stands for what the page has
   * already (`common/unchanged-node.ts`).
   */
  parse(
    extension: string,
    path: string,
    password: string,
    showTop?: ShowTop,
  ): Promise<OfficeParseResult | null>
  /** Has the slides in view read before the others, while `parse` reads the deck at `path`. */
  readNext(path: string, inView: PagesInView): Promise<void>
  /** True when the file opens with the password; "" stands for none. Rejects where there is no file. */
  checkEncrypt(extension: string, path: string, password: string): Promise<boolean>
  /** A data URL, or nothing for a name without a picture. */
  getImageURL(storage: string, name: string): Promise<string | undefined>
  /** A picture as a file, which crosses over without being copied. It isn't kept here. */
  getImage(storage: string, name: string): Promise<Blob | undefined>
  cleanImages(storage: string): Promise<void>
}
